import { RegraTotalizadores } from '../core/enums/agendamento';
import { CoresTiposLancamento, TipoLancamento } from '../core/enums/financeiro';
import type { OpcaoAgenda } from '../core/establishment/agenda.model';
import { somarReais } from '../core/format/money';
import type {
  DetalhamentoValor,
  Figura,
  Figuras,
  TotalizadorAgenda,
  TotalizadorAgendamentos,
  TotalizadorDiario,
} from './totalizador-diario.model';

type Regra = RegraTotalizadores | null | undefined;

export const TOTAL = 'total';

export const COLUNAS: { campo: Figura; nome: string }[] = [
  { campo: 'vlTotal', nome: 'Previsão' },
  { campo: 'vlPago', nome: 'Pago' },
  { campo: 'vlPacote', nome: 'Pacotes' },
  { campo: 'vlCaixa', nome: 'Caixa' },
];

/** What the establishment's rule counts. Only null, not a missing forecast, means that there is nothing to count. */
export function calcularTotalizador(
  regra: Regra,
  linha: Partial<Figuras> | null | undefined,
): number | null {
  if (!linha || linha.vlTotal === null) return null;
  return somarReais([
    linha.vlPacote,
    regra === RegraTotalizadores.Caixa ? linha.vlCaixa : linha.vlTotal,
  ]);
}

export interface ComissaoAgenda {
  label: string;
  icone: string;
  valor: number;
}

/** The same of the agenda's part. */
export function calcularComissao(
  regra: Regra,
  linha: Partial<TotalizadorAgendamentos> | null | undefined,
): ComissaoAgenda | null {
  const valor = calcularTotalizador(regra, linha && parte(linha, 'Agenda'));
  if (!linha || valor === null) return null;
  return {
    label: linha.nmAgenda ?? '',
    icone: linha.agenda === TOTAL ? 'people-outline' : 'person-outline',
    valor,
  };
}

/** How many words of the agenda's name tell it from all others: two women doctors are not both "Dra.". */
export function palavrasDoNome(consulta: TotalizadorDiario | null, agenda: string): number {
  const nome = (id: string) => consulta?.agendas[id]?.Agendamentos?.nmAgenda?.split(' ') ?? [];
  const proprio = nome(agenda);
  const emComum = Object.keys(consulta?.agendas ?? {})
    .filter((outra) => outra !== agenda && outra !== TOTAL)
    .map((outra) => {
      const diferente = proprio.findIndex((palavra, i) => palavra !== nome(outra)[i]);
      return diferente < 0 ? proprio.length : diferente;
    });
  return 1 + Math.max(0, ...emComum);
}

/** A row for each agenda that the person may work on and that the server told of, in their order. */
export function totaisPorAgenda(
  consulta: TotalizadorDiario | null,
  agendas: readonly OpcaoAgenda[],
  regra: Regra,
) {
  return agendas.flatMap(({ valor }) => {
    const linha = typeof valor === 'string' && consulta?.agendas[valor]?.Agendamentos;
    if (!linha) return [];
    const vlTotalizador = calcularTotalizador(regra, linha);
    const palavras = palavrasDoNome(consulta, valor);
    return [{ ...linha, palavras, vlTotalizador, comissao: calcularComissao(regra, linha) }];
  });
}

export interface LinhaTotalizador {
  rotulo?: string;
  figuras: Partial<Figuras>;
  cor?: string;
  /** Sums up the rows above it. */
  soma?: boolean;
}

/**
 * The rows of the panel, of one agenda or of all.
 *
 * @param palavras so many of the agenda's name are shown
 */
export function linhasTotalizador(
  totalizador: TotalizadorAgenda,
  relMensais: boolean,
  palavras = 1,
): LinhaTotalizador[] {
  const { Agendamentos, Pagamentos, RestoComissao, Entradas, Receita, Saidas, Resultado } =
    totalizador;
  const linhas: LinhaTotalizador[] = [];
  const somar = (figuras?: Figuras | false) => {
    const anterior = linhas.at(-1);
    const repetida =
      anterior?.soma &&
      figuras &&
      COLUNAS.every(({ campo }) => anterior.figuras[campo] === figuras[campo]);
    if (figuras && !repetida) linhas.push({ figuras, soma: true });
  };

  if (Agendamentos && relMensais) {
    linhas.push({ rotulo: 'Estab.', figuras: parte(Agendamentos, 'Estabelecimento') });
  }
  if (Agendamentos && Agendamentos.vlTotalAgenda !== null) {
    const rotulo = (Agendamentos.nmAgenda ?? '').split(' ').slice(0, palavras).join(' ');
    linhas.push({ rotulo, figuras: parte(Agendamentos, 'Agenda') });
    somar(relMensais && Agendamentos);
  }
  if (Pagamentos) {
    const cor = CoresTiposLancamento[TipoLancamento.Pagamento];
    linhas.push({ rotulo: 'Pagamentos', figuras: Pagamentos, cor });
    somar(RestoComissao);
  }
  if (!relMensais) return linhas;

  if (Entradas) {
    const cor = CoresTiposLancamento[TipoLancamento.Entrada];
    linhas.push({ rotulo: 'Entradas', figuras: Entradas, cor });
    somar(!!Agendamentos && Receita);
  }
  if (Saidas) {
    const cor = CoresTiposLancamento[TipoLancamento.Saida];
    linhas.push({ rotulo: 'Saídas', figuras: Saidas, cor });
  }
  somar(Resultado);
  return linhas;
}

export type ValorDetalhado = DetalhamentoValor & { label: string; valor: number };

/** The records behind a column, with what each adds to it. */
export function detalhar(
  registros: readonly DetalhamentoValor[],
  agenda: string | true,
  campo: Figura,
): ValorDetalhado[] {
  return registros.flatMap((registro) => {
    const valor = registro[campo];
    if (!valor || (agenda !== true && registro.agenda !== agenda)) return [];
    const { nmCliente, nmAgenda, nmServico } = registro;
    const label = [nmCliente, nmAgenda, nmServico].filter(Boolean).join(' - ');
    return [{ ...registro, label, valor }];
  });
}

const parte = (
  linha: Partial<TotalizadorAgendamentos>,
  de: 'Agenda' | 'Estabelecimento',
): Partial<Figuras> =>
  Object.fromEntries(COLUNAS.map(({ campo }) => [campo, linha[`${campo}${de}`]]));
