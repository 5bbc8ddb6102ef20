/*
 * Holds the dialog's reactive form and derives the summary from it. Listeners set up in the
 * constructor switch required fields on and off and suggest a package name, a price and months,
 * writing back into the same form. Signals then recompute the plain values and the summary from
 * the form and the establishment's lists, with the arithmetic left to geracao.rules. The class
 * must be created in an injection context, because its initialisers and constructor use inject,
 * toSignal and takeUntilDestroyed.
 */
import { computed, inject, Injectable } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import {
  type AbstractControl,
  FormControl,
  FormGroup,
  type ValidatorFn,
  Validators,
} from '@angular/forms';
import { combineLatest, map, merge, type Observable, startWith, switchMap } from 'rxjs';
import type { ReceitaAgendamento } from '../../agenda/receita-agendamento.model';
import { ClientesService } from '../../clients/clientes.service';
import { FormaReplicacao, OpcoesFormaReplicacao } from '../../core/enums/agendamento';
import { RegraValorMensal, TipoLancamento, TipoPacote } from '../../core/enums/financeiro';
import { AgendasService } from '../../core/establishment/agendas.service';
import { EstabelecimentosService } from '../../core/establishment/estabelecimentos.service';
import { somarReais } from '../../core/format/money';
import { PermissoesService } from '../../core/identity/permissoes.service';
import { HojeService } from '../../core/time/hoje.service';
import { mudanca } from '../../core/utils/mudanca';
import { CategoriasLancamentosService } from '../../finance/categorias-lancamentos.service';
import { escolha, valoresGravados } from '../../forms/escolha';
import {
  type CadastrosGeracao,
  type DadosGeracao,
  montarResumo,
  sugerirPacote,
} from './geracao.rules';

/** How templates become bookings and packages, with what follows from each choice. */
@Injectable()
export class FormularioGeracao {
  /**
   * Has to stand before cadastros: toSignal subscribes at once, and the callbacks in lerCadastros
   * may read this field during that subscription.
   */
  private readonly estabelecimentos = inject(EstabelecimentosService);

  readonly pacote = new FormGroup({
    gerar: escolha<boolean>(false),
    tipo: escolha<TipoPacote>(TipoPacote.Sessoes),
    regraValorMensal: escolha<RegraValorMensal>(RegraValorMensal.ValorProporcional),
    sessoes: new FormControl<number | null>(null),
    limitePacotes: new FormControl<number | null>(null),
    categorias: escolha<string[]>(),
    descricao: new FormControl<string | null>(null),
    valor: new FormControl<number | null>(null),
  });
  readonly replicar = new FormGroup({
    forma: escolha<FormaReplicacao>(FormaReplicacao.Mensal, Validators.required),
    meses: escolha<string[]>(),
  });
  readonly servicos = new FormControl<ReceitaAgendamento[] | null>(null, Validators.required);
  readonly formulario = new FormGroup({
    servicos: this.servicos,
    pacote: this.pacote,
    replicar: this.replicar,
  });

  readonly categorias = toSignal(
    inject(CategoriasLancamentosService).obterOpcoesCategorias(TipoLancamento.Pacote),
  );
  private readonly cadastros = toSignal(this.lerCadastros());
  private readonly mudou = toSignal(mudanca(this.formulario, true));
  /** Choices as plain values. */
  readonly dados = computed(() => {
    // Read just as a trigger: form values are no signals, so without this line the computed value
    // would never be refreshed.
    this.mudou();
    return this.valores();
  });
  readonly comPacote = computed(() => !!this.dados().pacote.gerar);
  readonly porSessoes = computed(() => this.dados().pacote.tipo === TipoPacote.Sessoes);
  readonly mensal = computed(() => this.dados().replicar.forma === FormaReplicacao.Mensal);
  /** A package belongs to months, or is counted through them. */
  readonly formas = computed(() =>
    OpcoesFormaReplicacao.filter(
      ({ valor }) => !this.comPacote() || valor === FormaReplicacao.Mensal,
    ),
  );
  /** Null while something is missing. */
  readonly resumo = computed(() => {
    // The form's validity is no signal either; it is read again because dados is recomputed when
    // the form changes. While cadastros has no first value, the summary stays null even for a
    // valid form.
    const [dados, cadastros] = [this.dados(), this.cadastros()];
    return cadastros && this.formulario.valid ? montarResumo(dados, cadastros) : null;
  });

  constructor() {
    const { gerar, tipo, sessoes, categorias } = this.pacote.controls;
    // A change of meses gets here too, since the whole replicar group is observed; exigirCampos
    // then finds nothing left to switch.
    this.aoMudar(merge(gerar.valueChanges, tipo.valueChanges, this.replicar.valueChanges), () =>
      this.exigirCampos(),
    );
    const receitas$ = this.servicos.valueChanges;
    this.aoMudar(merge(receitas$, sessoes.valueChanges, tipo.valueChanges), () =>
      this.setarDescricaoPacote(),
    );
    this.aoMudar(categorias.valueChanges, () => this.setarDescricaoValor());
    this.aoMudar(receitas$, () => this.sugerirMeses());
    // valueChanges says nothing about initial values, so the rules are applied once by hand. As
    // the form starts with Mensal, meses is required from the beginning.
    this.exigirCampos();
  }

  /** As they stand at this moment, also while a burst of changes is still gathered. */
  valores(): DadosGeracao {
    return valoresGravados(this.formulario) as unknown as DadosGeracao;
  }

  /**
   * Pairs each conditional field with whether it is required now, then changes the validators of
   * those whose state differs. Turning gerar on with tipo Sessoes makes descricao, valor and
   * sessoes required; turning it off clears all three.
   */
  private exigirCampos(): void {
    const { pacote, replicar } = this.valores();
    const { sessoes, descricao, valor } = this.pacote.controls;
    // Validators.min accepts an empty field, so required has to go with it. Zero passes both.
    const quantia = [Validators.required, Validators.min(0)];
    const regras: [AbstractControl, boolean, ValidatorFn[]?][] = [
      [descricao, !!pacote.gerar],
      [valor, !!pacote.gerar, quantia],
      [sessoes, !!pacote.gerar && pacote.tipo === TipoPacote.Sessoes, quantia],
      [this.replicar.controls.meses, replicar.forma === FormaReplicacao.Mensal],
    ];
    for (const [campo, obrigatorio, validadores = [Validators.required]] of regras) {
      // Ends the recursion: updateValueAndValidity on meses emits through replicar.valueChanges
      // and calls this method again. The check works by reference, so Validators.required itself
      // must be in whatever list is set.
      if (campo.hasValidator(Validators.required) === obrigatorio) continue;
      // Replaces the whole set, so a validator given to one of these fields elsewhere would be
      // lost here.
      campo.setValidators(obrigatorio ? validadores : null);
      campo.updateValueAndValidity();
    }
  }

  private setarDescricaoPacote(): void {
    const { servicos, pacote } = this.valores();
    const sugestao = sugerirPacote(servicos, pacote, this.cadastros()?.servicos ?? {});
    // Overwrites name and price, including what was typed; for a monthly package the suggested
    // price is null and empties the field. Neither field is observed in the constructor, so the
    // patch starts no loop.
    if (sugestao) this.pacote.patchValue(sugestao);
  }

  private setarDescricaoValor(): void {
    const { categorias } = this.valores().pacote;
    // Filtering the options keeps their own order in the name, whatever the order in which they
    // were chosen.
    const escolhidas = (this.categorias() ?? []).filter(({ valor }) => categorias?.includes(valor));
    // Clearing the categories leaves the last name and price in place.
    if (!escolhidas.length) return;
    this.pacote.patchValue({
      descricao: escolhidas.map(({ label }) => label).join(' & '),
      valor: somarReais(escolhidas.map(({ extras }) => extras?.valor)),
    });
  }

  private sugerirMeses(): void {
    const { servicos, replicar } = this.valores();
    // Months already chosen are kept, so the suggestion fills an empty choice and does not follow
    // later changes of the templates.
    if (!servicos?.length || replicar.meses?.length) return;
    // Templates on 2024-04-10, 2024-03-06 and 2024-03-20 give 2024-03 and 2024-04: the Set drops
    // the repeated month, and text order is date order.
    const meses = new Set(servicos.map(({ data }) => data!.slice(0, 7)));
    this.replicar.patchValue({ meses: [...meses].sort() });
  }

  /**
   * takeUntilDestroyed without an argument needs an injection context, so this can be called from
   * the constructor but not from a later event handler.
   */
  private aoMudar(mudancas$: Observable<unknown>, reagir: () => void): void {
    mudancas$.pipe(takeUntilDestroyed()).subscribe(reagir);
  }

  private lerCadastros(): Observable<CadastrosGeracao> {
    const { estabelecimento$ } = inject(PermissoesService);
    // switchMap drops the read for the previous establishment as soon as another one is current.
    const doAtual = <T>(ler: (e: string | null) => Observable<T>) =>
      estabelecimento$.pipe(switchMap(ler));
    // combineLatest emits nothing until each source has emitted once, which is why the client list
    // begins empty and the summary waits for the others.
    return combineLatest([
      // The other lists say enough for a summary while this one, which is long, is on its way.
      inject(ClientesService).obterOpcoesCliente().pipe(startWith([])),
      doAtual((e) => this.estabelecimentos.obterObjetoTodasOpcoesServicos(e)),
      inject(AgendasService).obterAgendas(),
      doAtual((e) => this.estabelecimentos.obterFeriados(e)),
      inject(HojeService).hoje$,
    ]).pipe(
      map(([clientes, servicos, agendas, feriados, hoje]) => ({
        clientes: Object.fromEntries(clientes.map((opcao) => [opcao.valor, opcao])),
        servicos,
        agendas: Object.fromEntries(agendas.map((agenda) => [agenda.id, agenda])),
        feriados: Object.fromEntries(feriados.map((feriado) => [feriado.data, feriado])),
        hoje,
      })),
    );
  }
}
