import type { ConsultaFaturas } from './faturas.model';
import type { BoletoPlataforma } from '../core/establishment/config-pagamento.model';

/** Writes a day "yyyy-MM-dd" in a pattern. */
type Formatar = (dia: string, padrao: string) => string;

export interface AvisoVencimento {
  titulo: string;
  descricao: string;
  /** It may go for today. */
  podeOcultar: boolean;
}

interface Momento {
  /** "yyyy-MM-dd" */
  hoje: string;
  /** The day on which somebody hid the notice on this device. */
  ocultadoEm: string | null;
}

/** What the staff's start screens say about open invoices; null when there is nothing to say today. */
export function avisoFaturas(
  consulta: Partial<ConsultaFaturas> | null,
  { hoje, ocultadoEm }: Momento,
  formatar: Formatar,
): AvisoVencimento | null {
  const { vencimento, vencidas = 0, abertas = 0 } = consulta?.emAberto ?? {};
  if (!vencimento || (vencimento > hoje && ocultadoEm === hoje)) return null;
  // What is due today stays.
  const podeOcultar = consulta?.ocultar === true && vencimento > hoje;
  if (vencidas > 0) {
    return {
      titulo: `Você possui ${vencidas} Fatura(s) VENCIDA(S)!`,
      descricao: 'Precione o botão VISUALIZAR e realize o pagamento assim que possível!',
      podeOcultar,
    };
  }
  if (abertas > 0) {
    const dia = formatar(vencimento, 'dd / MMMM / yy');
    return {
      titulo: `Você possui ${abertas} Fatura(s) EM ABERTO!`,
      descricao: `Com vencimento para o dia ${dia}, Precione o botão VISUALIZAR para mais detalhes!`,
      podeOcultar,
    };
  }
  return { titulo: '', descricao: '', podeOcultar };
}

export interface AvisoBoleto extends AvisoVencimento {
  /** Offers the boleto itself. */
  boleto: boolean;
  /** Offers the platform's Pix key instead. */
  pix: boolean;
}

/**
 * The same about a boleto that the platform's administrators entered by hand.
 *
 * @param podeOcultar false where it always shows: on the establishment's administration page
 */
export function avisoBoleto(
  boleto: BoletoPlataforma | null | undefined,
  { hoje, ocultadoEm }: Momento,
  podeOcultar: boolean,
  formatar: Formatar,
  formatarValor: (valor: number | null | undefined) => string,
): AvisoBoleto | null {
  const { vencimento, descricao, url } = boleto ?? {};
  if (!vencimento || (podeOcultar && ocultadoEm === hoje)) return null;
  const vencido = vencimento < hoje;
  if (boleto?.exibirMensagemCobranca === false && podeOcultar && !vencido) return null;
  if (vencido) {
    const valor = formatarValor(boleto?.valor);
    const pix = `Você pode realizar o pagamento via Pix${valor && `, valor R$ ${valor}`}!`;
    return {
      titulo: 'Seu boleto VENCEU!',
      descricao: [descricao, pix].filter(Boolean).join('\n'),
      podeOcultar: false,
      boleto: false,
      pix: true,
    };
  }
  const venceHoje = vencimento === hoje;
  const dia = formatar(vencimento, "dd 'de' MMMM 'de' yyyy");
  return {
    titulo: venceHoje ? 'Seu boleto vence HOJE!' : `Seu boleto vence no dia ${dia}!`,
    descricao: descricao ?? '',
    podeOcultar: podeOcultar && !venceHoje,
    boleto: !!url,
    pix: false,
  };
}
