import type { Anexo, Imagem } from './imagem.model';

/**
 * Where each kind of record keeps its pictures and attachments, for a server that has to know. The app writes a
 * reference without an address; once the file is stored, the address belongs into the field that `atualizarUrlRegistros`
 * names. Nothing here asks for it: the local back end finds references wherever they are.
 */
type Registro = Record<string, unknown>;
type Arquivo = Pick<Imagem, 'doc' | 'id' | 'url'>;
/** A reference with the path of its field. */
type Campo = [caminho: string, referencia: Imagem];

interface TipoRegistro {
  caminho: RegExp;
  campos: (registro: Registro) => Campo[];
}

const comFoto = (caminho: string): TipoRegistro => ({
  caminho: formato(caminho),
  campos: (registro) => emCampos(registro, 'foto'),
});
const comImagens = (caminho: string, ...outros: string[]): TipoRegistro => ({
  caminho: formato(caminho),
  campos: (registro) => [...emCampos(registro, ...outros), ...emMapa(registro, 'imagens')],
});
const comComprovante = (caminho: string): TipoRegistro => ({
  caminho: formato(caminho),
  campos: (registro) => emCampos(registro, 'pgto.comprovante.arquivo'),
});

const E = '/estabelecimentos/*';
const CARDAPIO = `${E}/restaurante/cardapio`;

const TIPOS = {
  Estabelecimento: {
    caminho: formato(E),
    campos: (registro) => emCampos(registro, 'icone', 'logomarca', 'papelParede'),
  },
  Agenda: comFoto(`${E}/agenda/*`),
  Profissional: comFoto(`${E}/profissionais/*`),
  Cliente: comFoto(`${E}/clientes/*`),
  Pet: comFoto(`${E}/pets/*`),
  Recibo: {
    caminho: formato(`${E}/config/reciboPagamentoClientes`),
    campos: (registro) => emCampos(registro, 'icone'),
  },
  Usuario: comFoto('/usuarios/*'),
  CardapioCategoria: comFoto(`${CARDAPIO}/categorias/*`),
  CardapioItem: comImagens(`${CARDAPIO}/itens/*`, 'foto'),
  CardapioCombo: comFoto(`${CARDAPIO}/combos/*`),
  CardapioSabor: comFoto(`${CARDAPIO}/sabores/*`),
  Sobre: {
    caminho: formato(`${E}/sobre/principal`),
    campos: ({ conteudo }) =>
      Object.entries((conteudo ?? {}) as Record<string, Registro | null>)
        .filter(([, bloco]) => bloco?.['tipo'] === 'imagem')
        .flatMap(([chave, bloco]) =>
          emCampos(bloco!, 'imagem').map(([, imagem]): Campo => [
            `conteudo.${chave}.imagem`,
            imagem,
          ]),
        ),
  },
  Agendamentos: comComprovante(`${E}/agendamentos/*`),
  Lancamentos: comComprovante(`${E}/lancamentos/*`),
  Pedidos: comComprovante(`${E}/restaurante/pedidos/realizados/*`),
  Prontuarios: comImagens(`${E}/prontuariosAtendimento/*`),
  Avaliacoes: comImagens(`${E}/clientes/*/avaliacoes/*`),
  SiteCategorias: {
    caminho: formato('/site/tarvo/categorias/*'),
    campos: (registro) =>
      emCampos(
        registro,
        'imagem',
        'areas.cabecalho.imagem',
        'areas.app.imagem',
        'areas.parceiro.imagem',
      ),
  },
  SiteDepoimentos: comFoto('/site/tarvo/depoimentos/*'),
} satisfies Record<string, TipoRegistro>;

export type TipoRegistroImagem = keyof typeof TIPOS;

/** Their files go to the establishment's own Amazon S3 bucket. */
export const TiposAmazonS3: TipoRegistroImagem[] = [
  'Agendamentos',
  'Lancamentos',
  'Pedidos',
  'Prontuarios',
  'Avaliacoes',
];

export function docPossuiCamposImagem(doc: string): TipoRegistroImagem | null {
  const tipos = Object.keys(TIPOS) as TipoRegistroImagem[];
  return tipos.find((tipo) => TIPOS[tipo].caminho.test(doc)) ?? null;
}

export function obterImagensRegistro(doc: string, registro: Registro): Imagem[] {
  const tipo = docPossuiCamposImagem(doc);
  // A receipt's icon is the establishment's own.
  if (!tipo || tipo === 'Recibo') return [];
  return TIPOS[tipo].campos(registro).map(([, imagem]) => imagem);
}

/** The update that gives the owner the file's address. */
export function atualizarUrlRegistros(
  { doc, id, url }: Arquivo,
  registro: Registro,
): Record<string, Arquivo['url']> | null {
  const tipo = docPossuiCamposImagem(doc);
  if (!tipo) return null;
  // A payment has a single proof, whose reference may still hold the id that it had on the device.
  const unico = TIPOS_COMPROVANTE.includes(tipo);
  const campo = TIPOS[tipo].campos(registro).find(([, imagem]) => unico || imagem.id === id);
  return campo ? { [`${campo[0]}.url`]: url } : null;
}

const TIPOS_COMPROVANTE: TipoRegistroImagem[] = ['Agendamentos', 'Lancamentos', 'Pedidos'];

const COM_ANEXO = formato('/notificacoes/info/configuracoes/*');

export const AnexosRegistros = {
  docPossuiCamposAnexo: (doc: string) => (COM_ANEXO.test(doc) ? 'Notificacoes' : null),

  atualizarUrlRegistros({ id, url }: Arquivo, registro: Registro) {
    const anexo = registro['anexo'] as Anexo | null | undefined;
    return anexo && anexo.id === id ? { 'anexo.url': url } : null;
  },

  obterAnexosRegistro(doc: string, registro: Registro): Anexo[] {
    const anexo = registro['anexo'] as Anexo | null | undefined;
    return COM_ANEXO.test(doc) && anexo ? [anexo] : [];
  },
};

/** Each `*` stands for one part of a path. */
function formato(caminho: string): RegExp {
  return new RegExp(`^${caminho.replaceAll('*', '[^/]+')}$`);
}

function emCampos(registro: Registro, ...caminhos: string[]): Campo[] {
  return caminhos.flatMap((caminho): Campo[] => {
    const valor = caminho
      .split('.')
      .reduce<unknown>((dono, campo) => (dono as Registro | null | undefined)?.[campo], registro);
    return valor ? [[caminho, valor as Imagem]] : [];
  });
}

function emMapa(registro: Registro, campo: string): Campo[] {
  return Object.entries((registro[campo] ?? {}) as Record<string, Imagem | null>).flatMap(
    ([chave, imagem]): Campo[] => (imagem ? [[`${campo}.${chave}`, imagem]] : []),
  );
}
