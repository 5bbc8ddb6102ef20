import type {
  DocumentoImpressao,
  FonteImpressao,
  ItemImpressao,
  LinhaImpressa,
} from './documento-impressao.model';

const LARGURA_IMAGEM = 300;

const COM_ACENTO = 'çáãàâéêíóõôú';
const SEM_ACENTO = 'caaaaeeiooou';
/** Receipt printers know no accents. What is not listed is printed as it is. */
const LETRAS_SIMPLES = new Map(
  [...COM_ACENTO].flatMap((letra, i) => [
    [letra, SEM_ACENTO[i]],
    [letra.toUpperCase(), SEM_ACENTO[i].toUpperCase()],
  ]),
);

/** Plain letters and single blanks. What is not a text is given back unchanged. */
export function removerCaracteresEspeciais<T>(texto: T): T;
export function removerCaracteresEspeciais(texto: unknown): unknown {
  if (typeof texto !== 'string') return texto;
  return texto
    .replace(/[À-ú]/g, (letra) => LETRAS_SIMPLES.get(letra) ?? letra)
    .replace(/\t/g, ' ')
    .replace(/^ +| +$/g, '')
    .replace(/ +/g, ' ');
}

/** The lines of a document on paper of this width in millimetres: 80, or anything else for the narrow one. */
export function comporImpressao(
  documento: DocumentoImpressao,
  papel: number | null,
): LinhaImpressa[] {
  const [titulo, texto]: FonteImpressao[] =
    papel === 80 ? ['grande', 'media'] : ['media', 'pequena'];

  const compor = ({ tipo, valor, label }: ItemImpressao): LinhaImpressa[] => {
    const linha = (
      conteudo: unknown,
      alinhamento: 'esquerda' | 'centro',
      fonte: FonteImpressao,
    ): LinhaImpressa[] => {
      const texto = removerCaracteresEspeciais(String(conteudo ?? ''));
      return [texto ? { tipo: 'texto', texto, alinhamento, fonte } : { tipo: 'vazia' }];
    };
    switch (tipo) {
      case 'titulo':
        return linha(valor, 'centro', titulo);
      case 'cabecalho':
        return linha(valor, 'centro', texto);
      case 'info':
        return valor ? linha(label ? `${label}: ${valor}` : valor, 'esquerda', texto) : [];
      case 'imagem':
        return valor
          ? [
              {
                tipo: 'imagem',
                imagem: String(valor),
                alinhamento: 'centro',
                largura: LARGURA_IMAGEM,
              },
            ]
          : [];
      case 'linha':
        return [{ tipo: 'separador' }];
      default:
        return [];
    }
  };

  return documento.flatMap((secao, i) => [
    ...(i ? [{ tipo: 'vazia' } as const] : []),
    ...secao.flatMap(compor),
  ]);
}
