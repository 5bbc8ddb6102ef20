import {
  FICAR_ABERTO,
  type ModaisService,
  type ResultadoModal,
} from '../core/dialogs/modais.service';
import { prepararIcones } from '../core/display/preparar-icones';
import { SituacoesAgendamentoIcones } from '../core/enums/agendamento';
import { SituacoesPagamentoIcones } from '../core/enums/financeiro';
import type { Opcao } from '../core/utils/opcao.model';
import { carregarOpcoes } from '../forms/form-campo-marcar-modal/carregar-opcoes';
import type { Agendamento, ExcecaoAgenda } from '../scheduling/agendamento.model';
import type { HorarioAgenda } from '../scheduling/horario.model';
import type { ProntuarioEscrito } from './modal-prontuario/prontuario.rules';
import type { ReceitaAgendamento } from './receita-agendamento.model';

/** A stored booking, or what is known of a new one. */
export type AgendamentoInicial = Partial<Agendamento> & Pick<Agendamento, 'estabelecimento'>;

const carregarAgendamento = () =>
  import('./modal-agendamento/modal-agendamento.component').then(
    (m) => m.ModalAgendamentoComponent,
  );

const carregarExcecao = () =>
  import('./modal-excecao/modal-excecao.component').then((m) => m.ModalExcecaoComponent);
const carregarProntuario = () =>
  import('./modal-prontuario/modal-prontuario.component').then((m) => m.ModalProntuarioComponent);
const carregarRegistro = () =>
  import('./modal-registro-agendamento/modal-registro-agendamento.component').then(
    (m) => m.ModalRegistroAgendamentoComponent,
  );
const carregarSituacoes = () =>
  import('./popover-situacao/popover-situacao.component').then((m) => m.PopoverSituacaoComponent);

/** What the fields of these dialogs open. */
const carregarCampos = [
  carregarOpcoes,
  () => import('../forms/form-campo-autocomplete/form-campo-autocomplete-modal.component'),
  () => import('../core/format/search'),
  () => import('../forms/form-campo-data/form-campo-data-modal.component'),
  () => import('../scheduling/widgets/campo-informativos-agendamento/campo-resposta.component'),
];

/** For the screens on which somebody waits at the desk. */
export function prepararDialogos(modais: ModaisService): Promise<void> {
  prepararIcones(SituacoesAgendamentoIcones, SituacoesPagamentoIcones);
  return modais.preparar(
    carregarAgendamento,
    carregarExcecao,
    carregarProntuario,
    carregarRegistro,
    carregarSituacoes,
    ...carregarCampos,
  );
}

/**
 * Makes, changes or deletes a booking. Role "replicar" asks for its repetition, which is a screen.
 *
 * @param lido the stored one, when `agendamento` has changes to it that could not be saved
 */
export function abrirAgendamento(
  modais: ModaisService,
  agendamento: AgendamentoInicial,
  lido?: AgendamentoInicial,
): Promise<ResultadoModal<never>> {
  return modais.abrirModal<never>(carregarAgendamento, { agendamento, lido }, FICAR_ABERTO);
}

/** Edits what bookings are made from in bulk. Nothing is written: role "receita" hands it back. */
export function abrirReceitaAgendamento(
  modais: ModaisService,
  agendamento: ReceitaAgendamento,
): Promise<ResultadoModal<ReceitaAgendamento>> {
  return modais.abrirModal<ReceitaAgendamento>(
    carregarAgendamento,
    { agendamento, receita: true },
    FICAR_ABERTO,
  );
}

export interface EntradasExcecao {
  /** The establishment. */
  e: string;
  agenda: string;
  /** "yyyy-MM-dd" */
  data: string;
  /** True to open more hours, false to block some. */
  disponivel: boolean;
  /** The one to be changed. */
  excecao?: ExcecaoAgenda;
  /** The free time from which a new one starts. */
  horario?: HorarioAgenda;
}

/** Opens or blocks hours of an agenda on one day, or on several. */
export function abrirExcecao(
  modais: ModaisService,
  entradas: EntradasExcecao,
): Promise<ResultadoModal<never>> {
  return modais.abrirModal<never>(carregarExcecao, { ...entradas }, FICAR_ABERTO);
}

/**
 * The clinical record of a booking.
 *
 * @param escrito what was entered before, and could not be saved
 */
export function abrirProntuario(
  modais: ModaisService,
  agendamento: string,
  escrito?: ProntuarioEscrito,
): Promise<ResultadoModal<never>> {
  return modais.abrirModal<never>(carregarProntuario, { id: agendamento, escrito }, FICAR_ABERTO);
}

/** One booking by itself, with all that can be done from its row. */
export function abrirRegistroAgendamento(
  modais: ModaisService,
  agendamento: string,
  ficarAberto = false,
): Promise<ResultadoModal<never>> {
  return modais.abrirModal<never>(
    carregarRegistro,
    { agendamento },
    ficarAberto ? FICAR_ABERTO : {},
  );
}

/** Entries of the cash book by their ids, such as those that pay a booking. */
export function abrirLancamentos(
  modais: ModaisService,
  lancamentos: string[],
  aviso?: string,
): Promise<ResultadoModal<never>> {
  return modais.abrirModal<never>(
    () =>
      import('./modal-registro-entrada-saida/modal-registro-entrada-saida.component').then(
        (m) => m.ModalRegistroEntradaSaidaComponent,
      ),
    { lancamentos, ...(aviso && { aviso }) },
  );
}

export interface EntradasSituacao<V> {
  /** The present one. */
  situacao: string | null | undefined;
  situacoes: readonly Opcao<V>[];
  /** Those that the client is charged for. */
  situacoesCobranca?: readonly string[] | null;
}

/** A small list beside the button that was pressed; null when nothing was chosen. */
export async function escolherSituacao<V>(
  modais: ModaisService,
  evento: Event,
  entradas: EntradasSituacao<V>,
): Promise<V | null> {
  const resultado = await modais.abrirPopover<V>(evento, carregarSituacoes, {
    ...entradas,
  });
  return resultado?.role === 'situacao' ? (resultado.data ?? null) : null;
}
