/*
 * Connects the fields of the entry form, so that a change in one fills or clears others through
 * aoMudar. Most reactions stop when a stored entry is being edited, so that its saved values are
 * not replaced by suggestions. Values written here can set off further reactions: the amount
 * suggested by the categories also feeds the price per session.
 */
import { computed, type Signal } from '@angular/core';
import type { Editado } from '../../core/data/record-service';
import { SituacoesPagamento, TipoLancamento } from '../../core/enums/financeiro';
import type { OpcaoServico } from '../../core/establishment/servico.model';
import { aoMudar } from '../../forms/ao-mudar';
import type { Lancamento, OpcaoCategoria } from '../lancamento.model';
import { type camposLancamento, exigirCampos, type ValoresLancamento } from './campos-lancamento';
import {
  descricaoPacote,
  sugestaoDasCategorias,
  valorPorSessao,
} from './formulario-lancamento.rules';

interface Opcoes {
  categorias: OpcaoCategoria[] | null;
  servicos: OpcaoServico[] | null;
}

interface Tela {
  formulario: ReturnType<typeof camposLancamento>;
  valores: ValoresLancamento;
  opcoes: Signal<Opcoes | undefined>;
  /** The stored entry; null for a new one. */
  guardado: Signal<Lancamento | null>;
  /** What a new one began with. */
  inicial: Signal<Editado<Lancamento>>;
  /** Whether somebody has changed the form. */
  mudanca: () => boolean;
  /**
   * Called when a payment situation is chosen, so the date is that moment and not the one when the
   * form opened.
   */
  agora: () => Date;
}

/** What somebody chooses in one field of an entry fills others. */
export function ligarCampos(tela: Tela): void {
  const { formulario, valores, opcoes, guardado, inicial } = tela;
  const campos = formulario.controls;

  aoMudar(valores.tipo, (tipo, anterior) => {
    // Stands before the guard because stored entries and a first kind need it too; only the
    // clearing below is limited to a changed kind on a new entry.
    exigirCampos(campos, tipo, () => guardado()?.pacote);
    if (!anterior || guardado()) return;
    // What the form no longer shows would be stored unseen.
    campos.categorias.setValue(null);
    if (tipo !== TipoLancamento.Entrada && tipo !== TipoLancamento.Pacote) {
      campos.cliente.setValue(null);
    }
  });

  aoMudar(valores.categorias, (ids) => {
    // Filtering the options, not the ids, puts the labels in list order and drops ids without an
    // option.
    const escolhidas = (opcoes()?.categorias ?? []).filter(({ valor }) => ids?.includes(valor));
    // Removing the last category leaves the earlier amount and description in place.
    if (guardado() || !escolhidas.length) return;
    // For an extra item the initial description is the name of a client without a file, so it is
    // kept as prefix: "Zé - Pomada & Pente".
    const { itemExtra, descricao } = inicial();
    formulario.patchValue(sugestaoDasCategorias(escolhidas, itemExtra ? descricao : null));
  });

  // Joining both values in one string lets a single reaction follow either field.
  const pacote = computed(() => `${valores.servico()} ${valores.sessoes()}`);
  aoMudar(pacote, () => {
    const sessoes = valores.sessoes();
    if (guardado() || !sessoes) return;
    const descricao = descricaoPacote(valores.servico(), sessoes, opcoes()?.servicos ?? []);
    campos.descricao.setValue(descricao);
  });

  const preco = computed(() => `${valores.valor()} ${valores.sessoes()}`);
  aoMudar(preco, () => {
    const [valor, sessoes] = [valores.valor(), valores.sessoes()];
    // Stored entries are not excluded here: a new price must update them too. Waiting for a change
    // by somebody keeps the saved price per session when the form merely opens.
    if (!valor || !sessoes || !tela.mudanca()) return;
    campos.pacote.controls.valorSessao.setValue(valorPorSessao(valor, sessoes));
  });

  aoMudar(valores.situacao, (situacao) => {
    const pendente = SituacoesPagamento.Pendente;
    const { situacaoPagamento } = guardado() ?? inicial();
    // Only an entry that began as pending gets a new date; one already paid keeps its own.
    if (situacaoPagamento !== pendente || !situacao || situacao === pendente) return;
    campos.dataSituacaoPagamento.setValue(tela.agora());
  });
}
