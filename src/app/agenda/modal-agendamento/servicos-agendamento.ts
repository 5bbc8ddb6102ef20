/*
 * Turns the services of a booking into choices on the form and derives from them who is busy and
 * which questions must be answered. The opening booking leads to its establishment, whose options
 * are matched with the stored ids and written into the services control; from there the signals
 * follow the control. Two effects then keep the validators and the answers in step with the
 * questions and the client. Until the stored services are resolved, `carregando` stays true and
 * the first effect leaves the stored answers alone.
 */
import { computed, effect, inject, Injectable, signal, untracked } from '@angular/core';
import { takeUntilDestroyed, toObservable, toSignal } from '@angular/core/rxjs-interop';
import { combineLatest, filter, first, map, of, startWith, switchMap, take } from 'rxjs';
import { ClientesService } from '../../clients/clientes.service';
import { PermissoesProfissional } from '../../core/enums/profissional';
import type { OpcaoAgenda } from '../../core/establishment/agenda.model';
import { AgendasService } from '../../core/establishment/agendas.service';
import { EstabelecimentosService } from '../../core/establishment/estabelecimentos.service';
import { ProfissionaisService } from '../../core/establishment/profissionais.service';
import type {
  OpcaoServico,
  RespostaInformativo,
  Servico,
} from '../../core/establishment/servico.model';
import { diffObjetos, iguais } from '../../core/utils/diff-objetos';
import { mudanca } from '../../core/utils/mudanca';
import { obterTodasOpcoes } from '../../core/utils/opcoes';
import type { ServicoEscolhido } from '../../scheduling/horario.model';
import {
  comRespostasGuardadas,
  informativosDosServicos,
  juntarRespostas,
  respostasDoCliente,
  semRespostasDaPessoa,
  validarInformativosObrigatorios,
} from '../../scheduling/informativos.rules';
import { ClienteAgendamento } from './cliente-agendamento';
import { FormularioAgendamento } from './formulario-agendamento';
import { agendasOcupadas, servicosDasEtapas, servicosGravados } from './servicos-etapas.rules';

/** What is done and by whom, and what the services ask for. */
@Injectable()
export class ServicosAgendamento {
  private readonly agendas = inject(AgendasService);
  private readonly estabelecimentos = inject(EstabelecimentosService);
  private readonly profissionais = inject(ProfissionaisService);
  private readonly clientes = inject(ClientesService);
  private readonly cliente = inject(ClienteAgendamento);
  private readonly form = inject(FormularioAgendamento);
  private readonly campos = this.form.campos;

  /**
   * Held back until there is an opening booking, so the streams built on it can read its fields
   * without a check.
   */
  private readonly inicial$ = toObservable(this.form.inicial).pipe(filter((inicial) => !!inicial));
  private readonly estabelecimento$ = this.inicial$.pipe(map((inicial) => inicial.estabelecimento));

  /**
   * With switchMap, a late reply for an earlier establishment cannot replace that of the current
   * one.
   */
  readonly estabelecimento = toSignal(
    this.estabelecimento$.pipe(switchMap((e) => this.estabelecimentos.obterEstabelecimento(e))),
  );
  /** Also what only the staff books. */
  readonly opcoes = toSignal(
    this.estabelecimento$.pipe(
      switchMap((e) => this.estabelecimentos.obterOpcoesServicos(e, null, true)),
    ),
  );
  /**
   * Starts as an empty list, which `lerServicosGravados` takes as not loaded yet.
   */
  readonly todasAgendas = toSignal(this.agendas.obterOpcoesAgenda(true), {
    initialValue: [] as OpcaoAgenda[],
  });
  /** Those for which the person may book. */
  readonly opcoesAgendas = toSignal(this.agendasPermitidas());

  /**
   * A control without services holds null; it becomes an empty list here so that everything below
   * can map over it.
   */
  private readonly escolhidos$ = mudanca<ServicoEscolhido[] | null>(
    this.campos.servicos,
    true,
    false,
    false,
  ).pipe(map((servicos) => servicos ?? []));
  readonly escolhidos = toSignal(this.escolhidos$, { initialValue: [] as ServicoEscolhido[] });
  /**
   * Starts at null and follows changes only, since valueChanges does not emit the value already
   * present.
   */
  readonly etapas = toSignal(this.campos.etapas.valueChanges, { initialValue: null });
  /** Kept busy by the booking. */
  readonly ocupadas = computed(() => agendasOcupadas(this.escolhidos(), this.etapas()));

  /**
   * The comparison by content keeps the previous object when another choice of services asks the
   * same questions, so the effects that read it do not run again.
   */
  readonly informativos = computed(() => informativosDosServicos(this.escolhidos()), {
    equal: iguais,
  });
  /** What the stored booking was asked stays with its services, though they may ask nothing any more. */
  private readonly outrosServicos = computed(() => {
    const ids = this.escolhidos().map(({ valor }) => valor);
    const guardados = this.form.inicial()?.servicos ?? [];
    // True once a stored service is no longer chosen, or when nothing was stored. With 'corte' and
    // 'cor' stored, choosing only 'corte' gives true, while adding 'barba' to both gives false.
    // With no choice at all it is false, so an empty selection does not discard answers.
    return ids.length > 0 && (!guardados.length || guardados.some((id) => !ids.includes(id)));
  });
  /**
   * The null that comes first pairs a new id with no record at once, so the record of the previous
   * client is never read under the new id.
   */
  private readonly ficha = toSignal(
    toObservable(this.cliente.id).pipe(
      switchMap((id) =>
        this.clientes.obterCliente(id).pipe(
          startWith(null),
          map((cliente) => ({ id, cliente })),
        ),
      ),
    ),
  );
  /** Whose answers the questions hold. */
  private respondente: string | null = null;

  /** A stored booking whose services are still being looked up cannot be read yet. */
  readonly carregando = signal(true);

  /**
   * The calls below use toObservable, takeUntilDestroyed and effect, which need the injection
   * context that exists during construction.
   */
  constructor() {
    this.lerServicosGravados();
    this.campos.servicos.valueChanges.pipe(takeUntilDestroyed()).subscribe((servicos) => {
      // Stages cannot outlive their services. The check of the current value avoids a needless
      // change event when there are none.
      if (!servicos?.length && this.campos.etapas.value) this.campos.etapas.setValue(null);
    });
    effect(() => {
      const definicoes = this.informativos();
      const { informativos } = this.campos;
      const guardadas = this.form.inicial()?.informativos;
      // Setting validators does not check the value again, hence the explicit update further down.
      // Without questions the validator is removed.
      informativos.setValidators(
        definicoes && validarInformativosObrigatorios(definicoes, guardadas),
      );
      // While loading, no questions may only mean no services yet. Reading the signal here also
      // makes the effect run again when loading ends.
      if (this.carregando()) return;
      // Read outside `untracked`, so that a change of services alone triggers the effect too.
      const esquecer = !definicoes && this.outrosServicos();
      untracked(() => {
        if (esquecer) informativos.setValue(null);
        else informativos.updateValueAndValidity();
      });
    });
    effect(() => this.responderPeloCliente());
  }

  /** At this moment; `ocupadas` follows a little later. */
  agendasOcupadas(): string[] {
    // Reads the controls directly, so it is right even straight after a setValue, before the
    // signals have caught up.
    return agendasOcupadas(this.form.servicos, this.campos.etapas.value);
  }

  /** What the client answered stays with his booking and its services, also when they don't ask for it any more. */
  respostas(): RespostaInformativo[] | null {
    const { informativos, usuario } = this.form.valores();
    const inicial = this.form.inicial();
    // Stored answers are handed on only for the same client and while every stored service is
    // still chosen; otherwise null goes in their place.
    const mesmos = iguais(usuario, inicial?.usuario ?? null) && !this.outrosServicos();
    return comRespostasGuardadas(
      informativos,
      mesmos ? inicial?.informativos : null,
      this.informativos(),
    );
  }

  /** Somebody changed who does a stage: its service follows. True when that makes another choice of services. */
  seguirEtapas(): boolean {
    const { servicos } = this.form;
    const novos = servicosDasEtapas(servicos, this.campos.etapas.value, this.todasAgendas());
    // Leaving an unchanged choice alone avoids a change event and tells the caller that nothing
    // has to be recalculated on account of it.
    if (!diffObjetos(novos, servicos)) return false;
    this.campos.servicos.setValue(novos);
    return true;
  }

  /**
   * Runs twice for a change from client A to B: first with B's id and no record, when A's personal
   * answers are removed, then with the record, when B's known answers are joined to what is there.
   */
  private responderPeloCliente(): void {
    const definicoes = this.informativos();
    const { id = null, cliente } = this.ficha() ?? {};
    const conhecidas = respostasDoCliente(definicoes, cliente);
    // Going from no client to the first one does not count as a change of person, so answers
    // already given are kept.
    const outro = !!this.respondente && this.respondente !== id;
    // Stored before the early return, or the next run would compare with an outdated client. It is
    // a plain field, so writing it does not trigger the effect.
    this.respondente = id;
    if (!conhecidas.length && !outro) return;
    const { informativos } = this.campos;
    untracked(() => {
      const dadas = informativos.value;
      const respostas = outro ? semRespostasDaPessoa(definicoes, dadas) : dadas;
      informativos.setValue(juntarRespostas(conhecidas, respostas));
    });
  }

  /**
   * Fills the services control once. Because of take(1), option or agenda lists that arrive again
   * later do not overwrite what has been chosen since. It must be called during construction.
   */
  private lerServicosGravados(): void {
    const agendas$ = toObservable(this.todasAgendas).pipe(filter((agendas) => agendas.length > 0));
    this.inicial$
      .pipe(
        switchMap((inicial) => {
          const { estabelecimento, servicos } = inicial;
          // A booking without services has nothing to look up; the null still travels on and ends
          // the loading.
          if (!servicos?.length) return of(null);
          const opcoes$ = this.estabelecimentos
            .obterOpcoesServicos(estabelecimento, null, true)
            .pipe(
              filter((opcoes) => opcoes.length > 0),
              map((opcoes) => obterTodasOpcoes(opcoes)),
              switchMap((opcoes) => this.comForaDeUso(estabelecimento, servicos, opcoes)),
            );
          // Waits for both lists, as a service found without its agenda would be chosen without a
          // name for who does it.
          return combineLatest([opcoes$, agendas$]).pipe(
            map(([opcoes, agendas]) => servicosGravados(inicial, opcoes, agendas)),
          );
        }),
        take(1),
        switchMap((servicos) => {
          // Also reached when none of the stored ids could be resolved. Waiting for a choice would
          // then never end.
          if (!servicos?.length) return of(null);
          this.campos.servicos.setValue(servicos);
          // They follow a little later, and without them nothing seems to be asked.
          return this.escolhidos$.pipe(first((escolhidos) => escolhidos.length > 0));
        }),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.carregando.set(false));
  }

  /** A service that is no longer offered stays in the bookings that have it. */
  private comForaDeUso(estabelecimento: string, ids: string[], opcoes: OpcaoServico[]) {
    const faltam = ids.filter((id) => !opcoes.some(({ valor }) => valor === id));
    // Needed because combineLatest completes without a value for an empty list, and loading would
    // never finish.
    if (!faltam.length) return of(opcoes);
    // Emits only after each missing service has been answered; those that come back empty are left
    // out, and their ids then find no option.
    return combineLatest(
      faltam.map((id) => this.estabelecimentos.obterServico(estabelecimento, id)),
    ).pipe(
      map((servicos) => [
        ...opcoes,
        ...servicos.filter((servico) => !!servico).map(opcaoForaDeUso),
      ]),
    );
  }

  /**
   * Without the permission for one's own agenda the list is empty, even if the one for other
   * agendas is granted. Both together give the full list, the first alone the narrower one from
   * the professionals service.
   */
  private agendasPermitidas() {
    const { agendaPodeAgendarHorarios, agendaPodeAgendarHorariosOutrasAgendas } =
      PermissoesProfissional;
    return combineLatest([
      this.profissionais.possuiPermissao(agendaPodeAgendarHorarios),
      this.profissionais.possuiPermissao(agendaPodeAgendarHorariosOutrasAgendas),
    ]).pipe(
      switchMap(([proprias, outras]) => {
        if (!proprias) return of([]);
        return outras
          ? this.agendas.obterOpcoesAgenda(true)
          : this.profissionais.obterOpcoesAgenda(false, false);
      }),
    );
  }
}

/**
 * Gives a withdrawn service the shape of an offered option, so that it is found by `valor` like
 * the others. Without a duration for the client, the service's own duration takes its place.
 */
function opcaoForaDeUso(servico: Servico): OpcaoServico {
  const { id, nome, nomeCompleto, duracao, duracaoCliente, valor, agendas, agendaAmbiente } =
    servico;
  return {
    valor: id,
    label: nomeCompleto || nome,
    extras: {
      duracao,
      duracaoCliente: duracaoCliente || duracao,
      valor,
      agendas,
      agendaAmbiente,
    },
  };
}
