/*
 * Keeps one form control per chosen service in step with the services, the client's package and
 * the permissions, and counts loyalty points from the amounts. Effects react to signals of the
 * client, the services and the form, and write to the form inside untracked, so that what they
 * read there does not run them again. A change of amounts comes back through valueChanges, which
 * renews the totals and the points. Two plain fields remember the last package and the last
 * amounts counted.
 */
import { computed, effect, inject, Injectable, untracked } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { FormControl } from '@angular/forms';
import { map, merge, startWith } from 'rxjs';
import { PermissoesProfissional } from '../../core/enums/profissional';
import { ProfissionaisService } from '../../core/establishment/profissionais.service';
import { diffObjetos } from '../../core/utils/diff-objetos';
import { FidelizacaoService } from '../../finance/fidelizacao.service';
import type { OpcaoPacote } from '../../finance/lancamento.model';
import { custaSessao } from '../../finance/pacotes.rules';
import {
  linhasServicos,
  valorAposPontos,
} from '../../finance/modal-pagamento/valores-pagamento.rules';
import {
  pontosDosValores,
  valoresPorServico,
  valorPadrao,
} from '../../scheduling/valores-agendamento.rules';
import { ClienteAgendamento } from './cliente-agendamento';
import { FormularioAgendamento } from './formulario-agendamento';
import { totalDosValores } from './montar-agendamento.rules';
import { ServicosAgendamento } from './servicos-agendamento';

/** One amount for each service, and the loyalty points that follow from them. */
@Injectable()
export class ValoresAgendamento {
  private readonly cliente = inject(ClienteAgendamento);
  private readonly servicos = inject(ServicosAgendamento);
  private readonly form = inject(FormularioAgendamento);
  private readonly campos = this.form.campos;

  /** Null while the establishment has no loyalty programme. */
  readonly pontuacao = toSignal(inject(FidelizacaoService).pontuarCliente());
  private readonly podeAtualizar = toSignal(
    inject(ProfissionaisService).possuiPermissao(
      PermissoesProfissional.agendaPodeAtualizarValoresAgendamento,
    ),
  );

  /**
   * Rows are kept only for services that are chosen; their ids decide which controls exist.
   */
  readonly linhas = computed(() => {
    const escolhidos = this.servicos.escolhidos();
    const opcoes = Object.fromEntries(escolhidos.map((servico) => [servico.valor, servico]));
    const registro = {
      servicos: Object.keys(opcoes),
      agendas: this.servicos.ocupadas(),
      etapas: this.servicos.etapas()?.length ? this.servicos.etapas() : null,
    };
    return linhasServicos(
      registro,
      opcoes as Parameters<typeof linhasServicos>[1],
      this.servicos.todasAgendas(),
    ).filter(({ id }) => opcoes[id]);
  });

  /**
   * Read with getRawValue because the value of a group leaves out disabled controls. The startWith
   * gives the immediate first value that requireSync demands.
   */
  private readonly atuais = toSignal(
    merge(this.campos.valores.valueChanges, this.campos.fidelizacao.valueChanges).pipe(
      startWith(null),
      map(() => ({
        valores: this.campos.valores.getRawValue(),
        fidelizacao: this.campos.fidelizacao.getRawValue(),
      })),
    ),
    { requireSync: true },
  );
  readonly total = computed(() => totalDosValores(this.atuais().valores));
  /** After the points or the cashback that the client spends. */
  readonly restante = computed(() =>
    valorAposPontos({
      ...this.atuais(),
      valor: this.total() ?? 0,
    } as Parameters<typeof valorAposPontos>[0]),
  );

  /**
   * The package seen by the last run of acompanharPacote, needed to tell one that came from one
   * that went.
   */
  private pacote: OpcaoPacote | null = null;
  /** What the points were last counted from. */
  private contados: Record<string, number | null> | null = null;

  constructor() {
    effect(() => this.acompanharServicos());
    effect(() => this.acompanharPacote());
    effect(() => {
      if (this.cliente.trocas()) untracked(() => this.devolverPontos());
    });
    // Locked until both permissions are known. Reading linhas makes this run again when services
    // change, since a new control starts out enabled. Without events, locking does not count as a
    // change of amounts.
    effect(() => {
      const pode = this.podeAtualizar() && this.form.podeAlterar();
      this.linhas();
      untracked(() => {
        for (const campo of [this.campos.valores, this.campos.fidelizacao]) {
          if (pode) campo.enable({ emitEvent: false });
          else campo.disable({ emitEvent: false });
        }
      });
    });
    this.campos.valores.valueChanges.pipe(takeUntilDestroyed()).subscribe(() => this.pontuar());
    // The programme may arrive after the amounts, whose events pontuar has then let pass without
    // counting.
    effect(() => {
      if (this.pontuacao()) untracked(() => this.pontuar());
    });
  }

  private acompanharServicos(): void {
    const linhas = this.linhas();
    // Until the services are loaded, no control is removed, so amounts already entered are not
    // lost.
    if (this.servicos.carregando()) return;
    untracked(() => {
      const { valores } = this.campos;
      const ids = linhas.map(({ id }) => id);
      const escolhidos = Object.fromEntries(
        this.servicos.escolhidos().map((servico) => [servico.valor, servico]),
      );
      const guardados = valoresPorServico(this.form.inicial() ?? {}, escolhidos);
      for (const id of Object.keys(valores.controls)) {
        if (!ids.includes(id)) valores.removeControl(id, { emitEvent: false });
      }
      for (const id of ids) {
        // An amount that is there stays. Going from services A and B to B and C drops A, leaves B
        // as typed and gives C its default.
        if (id in valores.controls) continue;
        const valor = valorPadrao(escolhidos[id], guardados, this.cliente.pacote()?.extras);
        valores.addControl(id, new FormControl<number | null>(valor), { emitEvent: false });
      }
      // The one event for all the silent changes above, so the points are not counted from a
      // half-built set.
      valores.updateValueAndValidity();
    });
  }

  /**
   * The price of its sessions goes with a package, unless somebody has agreed on another one. That of the stored booking
   * comes back with its package.
   */
  private acompanharPacote(): void {
    const anterior = this.pacote;
    const atual = (this.pacote = this.cliente.pacote() ?? null);
    const { servico, ...sessoes } = (atual ?? anterior)?.extras ?? {};
    // Goes on only when a package comes where none was, or goes without a successor; one replacing
    // another leaves the amount alone.
    if ((atual && anterior) || !servico) return;
    untracked(() => {
      const { pacote, valores } = this.form.inicial() ?? {};
      if (atual && atual.valor !== pacote) return;
      const campo = this.campos.valores.controls[servico];
      const escolhido = this.servicos.escolhidos().find(({ valor }) => valor === servico);
      const preco = escolhido?.extras?.valor ?? 0;
      const valor = campo?.value;
      const para = atual ? valores?.[servico] : preco;
      // Say the stored session costs 40 and the service 60: without the package 40 becomes 60, and
      // with it again 60 becomes 40. A typed 50 counts as agreed and stays both times.
      const combinado = atual ? valor !== preco : !custaSessao(valor, sessoes);
      if (!campo || combinado || typeof para !== 'number' || para === valor) return;
      campo.setValue(para);
      // Has to follow setValue, whose event makes pontuar overwrite the points; this puts back
      // those that the stored booking spends.
      if (atual) this.devolverPontos();
    });
  }

  /** What one client spends, the next one may not have. Who had spent it in the stored booking does so again. */
  private devolverPontos(): void {
    const { pontos } = this.campos.fidelizacao.controls;
    const { usuario, fidelizacao } = this.form.inicial() ?? {};
    // Spent points are negative. If the stored client spent 50, another client loses the -50 and
    // gets a new count; when the first one returns, -50 is set again.
    const gastos = this.cliente.id() === usuario ? (fidelizacao?.pontos ?? 0) : 0;
    if (gastos < 0) return pontos.setValue(gastos);
    if ((pontos.value ?? 0) >= 0) return;
    pontos.reset();
    // Empty rather than null: pontuar then no longer takes the amounts for those of an untouched
    // stored booking, and counts.
    this.contados = {};
    this.pontuar();
  }

  /** A stored booking keeps its points until its services or their amounts change. */
  private pontuar(): void {
    const regra = this.pontuacao();
    const valores = this.campos.valores.getRawValue();
    if (!regra || regra.apenasCliente) return;
    // Until each service has its amount.
    if (Object.keys(valores).length !== this.form.servicos.length) return;
    const { id, fidelizacao } = this.form.inicial() ?? {};
    // True only on the first pass for a booking that has an id or points: its amounts are noted as
    // the starting point and its points left alone.
    const guardados = !this.contados && !!(id || fidelizacao);
    if (!diffObjetos(valores, this.contados)) return;
    this.contados = valores;
    if (guardados) return;
    const pontos = pontosDosValores(this.servicos.escolhidos(), valores, regra.percentual);
    // Replaces whatever stood there, spent points included. It writes outside the amounts, so it
    // does not call pontuar again.
    this.campos.fidelizacao.setValue({ pontos });
  }
}
