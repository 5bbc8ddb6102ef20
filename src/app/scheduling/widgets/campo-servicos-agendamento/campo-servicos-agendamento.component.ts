import {
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  computed,
  DestroyRef,
  effect,
  ElementRef,
  inject,
  input,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { FormControl, ReactiveFormsModule, type ValidatorFn, Validators } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { add, close, pencilOutline, person, trashOutline } from 'ionicons/icons';
import { combineLatest, debounceTime, distinctUntilChanged, filter, map, startWith } from 'rxjs';
import { BotaoIconeDirective } from '../../../core/display/botao-icone.directive';
import { UtilsClickDirective } from '../../../core/display/utils-click.directive';
import { UtilsFormatarValorPipe } from '../../../core/display/utils-formatar-valor.pipe';
import type { OpcaoAgenda } from '../../../core/establishment/agenda.model';
import type { OpcaoServico } from '../../../core/establishment/servico.model';
import { filtrarOpcoesServicos } from '../../../core/establishment/servico.rules';
import { diffObjetos } from '../../../core/utils/diff-objetos';
import type { Opcao } from '../../../core/utils/opcao.model';
import { converterOptionValor, obterTodasOpcoes } from '../../../core/utils/opcoes';
import { FormCampoMarcarComponent } from '../../../forms/form-campo-marcar/form-campo-marcar.component';
import { FormLinhaComponent } from '../../../forms/form-linha/form-linha.component';
import { FormOpcaoAvatarComponent } from '../../../forms/form-opcao/form-opcao-avatar.component';
import { ValueControl } from '../../../forms/value-control';
import type { ServicoEscolhido } from '../../horario.model';
import { comServico, criarEscolha, detalhesEscolha } from '../../servicos-escolhidos.rules';

/** So that the choice is seen before its fields close. */
const PAUSA_ADICIONAR = 550;
/** The choice fields take a new list of options a moment later, and drop what it does not offer. */
const ESPERA_OPCOES = 100;

/** The services of a booking, each with the agenda that does it. A service and an agenda together are added at once. */
@Component({
  selector: 'app-campo-servicos-agendamento',
  imports: [
    BotaoIconeDirective,
    FormCampoMarcarComponent,
    FormLinhaComponent,
    FormOpcaoAvatarComponent,
    IonButton,
    IonIcon,
    ReactiveFormsModule,
    UtilsClickDirective,
    UtilsFormatarValorPipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './campo-servicos-agendamento.component.html',
  styleUrl: './campo-servicos-agendamento.component.css',
})
export class CampoServicosAgendamentoComponent extends ValueControl<ServicoEscolhido[]> {
  readonly servicos = input<OpcaoServico[] | null>();
  readonly agendas = input<OpcaoAgenda[] | null>();
  /** Chosen from the start: an option or an id, as `servico`. */
  readonly agenda = input<OpcaoAgenda | string | null>();
  readonly servico = input<OpcaoServico | string | null>();
  /** Services shown before the button for more. */
  readonly quantidadeOpcoesServicos = input<number | null>(null);
  /** All services go to the agenda of the first. */
  readonly agendarSomenteComUmaAgenda = input<boolean | null>(false);
  /** Their price, where it may be shown. */
  readonly valorServicos = input<number | null>();
  readonly small = input(false, { transform: booleanAttribute });

  private readonly linhaServico = viewChild.required<unknown, ElementRef<HTMLElement>>(
    'linhaServico',
    { read: ElementRef },
  );
  private readonly linhaAgenda = viewChild.required<unknown, ElementRef<HTMLElement>>(
    'linhaAgenda',
    { read: ElementRef },
  );

  protected readonly detalhes = detalhesEscolha;
  readonly mostrarCampos = signal(true);
  readonly itemEdicao = signal<ServicoEscolhido | null>(null);

  protected readonly servicoAtual = new FormControl<OpcaoServico | string | null>(null);
  protected readonly agendaAtual = new FormControl<OpcaoAgenda | string | null>(null);
  private readonly idServico$ = idEscolhido(this.servicoAtual);
  private readonly idAgenda$ = idEscolhido(this.agendaAtual);
  protected readonly servicoEscolhido = toSignal(this.idServico$);
  protected readonly agendaEscolhida = toSignal(this.idAgenda$);

  protected readonly agendaTravada = computed(
    () => !!this.agendarSomenteComUmaAgenda() && !!this.valor()?.length,
  );
  protected readonly opcoesServicos = computed(() => {
    const agenda = this.agendaEscolhida();
    const servicos = this.servicos() ?? null;
    // A chosen service does not lose its neighbours while its agenda is being chosen.
    const filtrar = this.agendarSomenteComUmaAgenda() || !untracked(this.servicoEscolhido);
    return agenda && servicos && filtrar ? this.filtrarServicos(agenda, servicos) : servicos;
  });
  protected readonly opcoesAgendas = computed(() => {
    const { agendas } = acharOpcao(this.servicos(), this.servicoEscolhido())?.extras ?? {};
    const todas = this.agendas() ?? null;
    return agendas && todas ? todas.filter(({ valor }) => agendas.includes(String(valor))) : todas;
  });

  /**
   * What a choice that was begun still needs. Of one more service: sent like this, the booking would lack it. Of the
   * first: that something is missing says the form, but not which of the two fields.
   */
  private readonly falta = computed(() => {
    const servico = this.servicoEscolhido();
    const agenda = this.agendaEscolhida();
    const escolhidos = this.valor();
    if (!this.mostrarCampos() || !!servico === !!agenda) return null;
    if (!servico) return escolhidos ? null : 'Selecione o serviço!';
    if (escolhidos?.some(({ valor }) => valor === servico)) return null;
    const opcao = acharOpcao(this.servicos(), servico);
    return opcao && `Selecione a agenda para: ${opcao.label}`;
  });

  constructor() {
    super();
    addIcons({ add, close, pencilOutline, person, trashOutline });
    this.exigirEscolhaCompleta();
    effect(() => {
      const agenda = this.agenda();
      if (agenda) untracked(() => this.agendaAtual.setValue(agenda));
    });
    effect((aoMudar) => {
      const servico = this.servico();
      if (!servico) return;
      untracked(() => this.soltarAgendaSem(servico));
      const espera = setTimeout(() => this.servicoAtual.setValue(servico), ESPERA_OPCOES);
      aoMudar(() => clearTimeout(espera));
    });
    effect((aoMudar) => aoMudar(this.escolherUnica(this.agendaAtual, this.opcoesAgendas())));
    effect((aoMudar) => aoMudar(this.escolherUnica(this.servicoAtual, this.opcoesServicos())));
    combineLatest([this.idServico$, this.idAgenda$])
      .pipe(
        debounceTime(PAUSA_ADICIONAR),
        filter(([servico, agenda]) => !!servico && !!agenda),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.adicionarServico());
  }

  override writeValue(valor: unknown): void {
    super.writeValue(valor);
    if (this.valor()) this.cancelarEdicao();
    else this.mostrarCampos.set(true);
  }

  override linhaErro(): HTMLElement {
    return (this.servicoEscolhido() ? this.linhaAgenda() : this.linhaServico()).nativeElement;
  }

  adicionarServico(): void {
    const servico = acharOpcao(this.servicos(), converterOptionValor(this.servicoAtual.value));
    const agenda = acharOpcao(this.agendas(), converterOptionValor(this.agendaAtual.value));
    if (!servico || !agenda || !this.mostrarCampos()) return;

    const novo = criarEscolha(servico, agenda);
    const editado = this.itemEdicao();
    if (editado && !diffObjetos(novo, editado)) return;
    const lista = comServico(this.valor(), novo, editado);
    if (diffObjetos(lista, this.valor())) this.mudar(lista);
    this.cancelarEdicao();
  }

  editarServico(escolhido: ServicoEscolhido): void {
    this.itemEdicao.set(escolhido);
    this.mostrarCampos.set(true);
    // Without a choice everything is offered again, also what this entry holds.
    this.servicoAtual.reset();
    this.agendaAtual.reset();
    setTimeout(() => {
      if (this.itemEdicao() !== escolhido) return;
      // What somebody has pressed by now stays.
      if (!this.servicoAtual.value) {
        this.servicoAtual.setValue(acharOpcao(this.servicos(), escolhido.valor));
      }
      if (!this.agendaAtual.value) {
        this.agendaAtual.setValue(acharOpcao(this.agendas(), escolhido.extras?.agenda));
      }
    }, ESPERA_OPCOES);
  }

  removerServico(escolhido: ServicoEscolhido): void {
    const restantes = this.valor()?.filter((um) => um !== escolhido);
    this.mudar(restantes?.length ? restantes : null);
    if (this.itemEdicao() === escolhido) this.cancelarEdicao();
    if (!this.valor()) this.mostrarCampos.set(true);
  }

  /** Closes the choice fields and empties them; an agenda that all services share stays. */
  cancelarEdicao(): void {
    this.itemEdicao.set(null);
    this.mostrarCampos.set(false);
    this.servicoAtual.reset();
    if (this.agendaTravada()) this.agendaAtual.setValue(this.valor()![0].extras?.agenda ?? null);
    else this.agendaAtual.reset();
  }

  filtrarServicos(agenda: string, servicos: OpcaoServico[]): OpcaoServico[] {
    return filtrarOpcoesServicos(servicos, { agendas: [agenda], todos: true });
  }

  protected override converter(valor: unknown): ServicoEscolhido[] | null {
    return Array.isArray(valor) && valor.length ? valor : null;
  }

  private exigirEscolhaCompleta(): void {
    const completo: ValidatorFn = (controle) => {
      const falta = this.falta();
      const exigido = !!this.valor() || controle.hasValidator(Validators.required);
      return falta && exigido ? { customizado: { mensagem: falta } } : null;
    };
    const campo = () => this.ngControl?.control;
    effect(() => {
      this.falta();
      untracked(() => {
        campo()?.addValidators(completo);
        // The value stays: nobody is to hear of another one.
        campo()?.setErrors(campo()?.validator?.(campo()!) ?? null);
      });
    });
    inject(DestroyRef).onDestroy(() => {
      campo()?.removeValidators(completo);
      campo()?.updateValueAndValidity({ emitEvent: false });
    });
  }

  /** An agenda that does not do the service would not offer it. */
  private soltarAgendaSem(servico: OpcaoServico | string): void {
    const { agendas } = acharOpcao(this.servicos(), converterOptionValor(servico))?.extras ?? {};
    const atual = this.agendaEscolhida();
    if (atual && agendas && !agendas.includes(atual) && !this.agendaTravada()) {
      this.agendaAtual.reset();
    }
  }

  /**
   * What is the only possible choice is made, but none that leads to others.
   *
   * @returns lets go of it while the field may still have to take it
   */
  private escolherUnica<T extends Opcao>(
    controle: FormControl<T | string | null>,
    opcoes: T[] | null,
  ): () => void {
    const [opcao, outra] = opcoes ?? [];
    if (!opcao || outra || opcao.filhos?.length) return () => undefined;
    const escolher = () => this.mostrarCampos() && controle.setValue(opcao);
    untracked(escolher);
    // A field that has just offered others has dropped it.
    const espera = setTimeout(() => !controle.value && escolher(), ESPERA_OPCOES);
    return () => clearTimeout(espera);
  }
}

function idEscolhido(controle: FormControl<Opcao | string | null>) {
  return controle.valueChanges.pipe(
    startWith(null),
    map(() => converterOptionValor(controle.value) as string | null),
    distinctUntilChanged(),
  );
}

function acharOpcao<V, E extends object>(
  opcoes: Opcao<V, E>[] | null | undefined,
  id: unknown,
): Opcao<V, E> | null {
  return obterTodasOpcoes(opcoes).find(({ valor }) => valor === id) ?? null;
}
