import {
  DestroyRef,
  Directive,
  ElementRef,
  inject,
  input,
  type OnInit,
  output,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { type AbstractControl, FormArray, FormGroup, Validators } from '@angular/forms';
import {
  BehaviorSubject,
  debounceTime,
  delay,
  filter,
  first,
  fromEvent,
  merge,
  of,
  ReplaySubject,
  share,
  Subject,
  switchMap,
  take,
  takeUntil,
  tap,
  timer,
} from 'rxjs';
import { ModaisService } from '../core/dialogs/modais.service';
import { JanelaToques } from '../core/display/janela-toques';
import { traduzirNomes } from '../core/display/traduzir-nomes';
import { desativado, desfocar, focar } from './focus';

const ESPERA_INICIO = 300;
const PAUSA_SUBMIT = 500;
const JANELA_SUBMIT = 3_000;
/** The longest that a field takes until it can show an error. */
const PREPARO_CAMPO = 1_500;
const PAUSA_ORDEM = 300;
const TEMPO_FOCO_ERRO = 500;
const DURACAO_AVISO = 3_000;

/** For what is required while the form shows no field for it. */
const SEM_CAMPO =
  'Ainda faltam informações que não foram carregadas, aguarde alguns instantes e tente novamente!';

/** From here down, as a part of the screen, a field may lie below the notice. */
const ALTURA_AVISO = 0.7;

/** A field as the form knows it; a fixed place in the order is optional. */
export type CampoElemento = HTMLElement & { formTabIndex?: number };

/**
 * Every form of the app. It leads to the first wrong field or emits `formSubmit`, at most once in 3 s
 * unless a question was answered meanwhile.
 *
 *     <form formFormulario [formGroup]="formulario" (formSubmit)="salvar()">
 */
@Directive({ selector: '[formFormulario]', exportAs: 'formFormulario' })
export class FormFormularioDirective implements OnInit {
  /** The form that started last: the one that a leave question saves. */
  static formAtual: FormFormularioDirective | null = null;

  readonly formGroup = input.required<FormGroup>();
  readonly formSubmit = output<void>();

  private readonly elemento = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly modais = inject(ModaisService);
  private readonly destroyRef = inject(DestroyRef);

  private readonly inicio = Date.now();
  private readonly janela = new JanelaToques();

  /**
   * Submits from the first moments are left over from the screen before, unless something was already entered here. A
   * later one also reaches the fields that are still being set up.
   */
  readonly onSubmit$ = fromEvent(this.elemento, 'submit').pipe(
    filter(() => this.formGroup().dirty || Date.now() - this.inicio >= ESPERA_INICIO),
    tap(() => this.concluirDigitacao()),
    tap(() => apararBrancos(this.formGroup())),
    share({ connector: () => new ReplaySubject(1, PREPARO_CAMPO) }),
  );

  /** The fields in tab order, and the texts of those that show an error. */
  campos: CampoElemento[] = [];
  private readonly erros = new Map<CampoElemento, string>();
  private readonly novoErro = new Subject<void>();
  /** The wrong field that a refused submit has led to: its error stays there, also with the focus, until it is edited. */
  campoApontado: CampoElemento | null = null;
  private aviso?: HTMLIonToastElement;
  private readonly reordenar = new Subject<void>();
  private readonly trabalhos = new BehaviorSubject(0);

  ngOnInit(): void {
    FormFormularioDirective.formAtual = this;
    this.destroyRef.onDestroy(() => (FormFormularioDirective.formAtual = null));

    traduzirNomes(this.elemento);

    this.reordenar
      .pipe(debounceTime(PAUSA_ORDEM), takeUntilDestroyed(this.destroyRef))
      .subscribe(() => this.ordenarCampos());

    this.onSubmit$
      .pipe(
        debounceTime(PAUSA_SUBMIT),
        switchMap(() => this.trabalhos.pipe(first((emCurso) => !emCurso))),
        // Not "valid": a group whose fields are all disabled is neither, and may be sent.
        filter(() => !this.formGroup().invalid || this.recusar()),
        filter(() => this.janela.primeiro(JANELA_SUBMIT)),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe(() => {
        // Else the error that was just corrected would stand beside the success.
        void this.aviso?.dismiss();
        this.formSubmit.emit();
      });
  }

  registrarCampo(campo: CampoElemento): void {
    this.campos.push(campo);
    this.reordenar.next();
  }

  removerCampo(campo: CampoElemento): void {
    this.campos = this.campos.filter((outro) => outro !== campo);
    this.erros.delete(campo);
    this.reordenar.next();
  }

  /** A submit waits for it: a file that a field is still reading belongs to what is saved. */
  async aguardar(trabalho: Promise<unknown>): Promise<void> {
    this.trabalhos.next(this.trabalhos.value + 1);
    await trabalho.catch(() => undefined);
    this.trabalhos.next(this.trabalhos.value - 1);
  }

  /**
   * By the fixed places where there are any, else as the fields stand on the screen. The Tab key keeps the browser's own
   * order, which also leads to the buttons between the fields.
   */
  ordenarCampos(): void {
    const fixos = this.campos.some((campo) => typeof campo.formTabIndex === 'number');
    const lugar = (campo: CampoElemento) =>
      fixos ? (campo.formTabIndex ?? Infinity) : (campo.getClientRects()[0]?.top ?? 0);
    const lugares = new Map(this.campos.map((campo) => [campo, lugar(campo)]));
    this.campos.sort((a, b) => {
      const [lugarA, lugarB] = [lugares.get(a)!, lugares.get(b)!];
      return lugarA === lugarB ? 0 : lugarA - lugarB;
    });
  }

  irParaProximoCampo(campo: CampoElemento, voltar = false): void {
    const passo = voltar ? -1 : 1;
    let lugar = this.campos.indexOf(campo) + passo;
    while (this.campos[lugar] && desativado(this.campos[lugar])) lugar += passo;
    const proximo = this.campos[lugar];
    if (proximo) void focar(proximo);
    else desfocar(campo);
  }

  adicionarErro(campo: CampoElemento, msg: string): void {
    this.erros.set(campo, msg);
    this.novoErro.next();
  }

  removerErro(campo: CampoElemento): void {
    this.erros.delete(campo);
  }

  /** Somebody has changed the field. */
  corrigir(campo: CampoElemento): void {
    if (this.campoApontado === campo) this.campoApontado = null;
  }

  /** Leads to the first field that shows an error, and says it in a toast too. */
  async mostrarErro(): Promise<void> {
    const campo = this.campos.find((candidato) => this.erros.has(candidato));
    if (!campo) {
      if (this.formGroup().invalid) await this.mostrarAviso(SEM_CAMPO, 'bottom');
      return;
    }
    const message = this.erros.get(campo);
    const { bottom } = campo.getBoundingClientRect();
    this.campoApontado = campo;
    // Below it there may be others, which the toast must not cover; the last one of a page cannot rise above the toast.
    await focar(campo, 'center');
    // Who has begun to correct it stays in the field, also who comes back to it.
    timer(TEMPO_FOCO_ERRO)
      .pipe(takeUntil(merge(fromEvent(campo, 'input'), fromEvent(document, 'focusin'))))
      .subscribe(() => desfocar(campo));
    await this.mostrarAviso(message, bottom > innerHeight * ALTURA_AVISO ? 'top' : 'bottom');
  }

  private async mostrarAviso(
    message: string | undefined,
    position: 'top' | 'bottom',
  ): Promise<void> {
    this.aviso = await this.modais.mostrarToast({
      message,
      duration: DURACAO_AVISO,
      position,
      color: 'danger',
      buttons: ['Ok'],
    });
  }

  /** Submits like the user's own press: for a save button outside the form, a dialog, the leave question. */
  triggerSubmit(): void {
    this.elemento.dispatchEvent(new Event('submit', { bubbles: true, cancelable: true }));
  }

  /** Names the wrong controls in the console; never their values. */
  exibirErrosFormGroup(grupo: FormGroup | FormArray, caminho = ''): void {
    for (const [nome, controle] of Object.entries<AbstractControl>(grupo.controls)) {
      const nomeCompleto = caminho + nome;
      if (controle.errors) console.warn(nomeCompleto, Object.keys(controle.errors));
      if (controle instanceof FormGroup || controle instanceof FormArray) {
        this.exibirErrosFormGroup(controle, `${nomeCompleto}.`);
      }
    }
  }

  /** Some fields take over what was typed only when they are left, and a tap on a button leaves none on some phones. */
  private concluirDigitacao(): void {
    const campo = document.activeElement;
    if (campo?.matches('input, textarea')) desfocar(this.elemento);
  }

  private recusar(): false {
    // Fields still being set up show their errors when they are ready, those that started together one by one.
    const erro$ = this.erros.size
      ? of(undefined)
      : merge(this.novoErro, timer(PREPARO_CAMPO)).pipe(take(1), delay(0));
    erro$
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe(() => this.mostrarErro().catch(() => undefined));
    this.exibirErrosFormGroup(this.formGroup());
    console.warn('formSubmit invalid');
    return false;
  }
}

/**
 * Blanks alone fill in nothing: a required field that holds only some is empty. Around a name they would put it into the
 * wrong place of every list.
 */
function apararBrancos(controle: AbstractControl, campo = ''): void {
  if (controle instanceof FormGroup || controle instanceof FormArray) {
    const internos = Object.entries<AbstractControl>(controle.controls);
    return internos.forEach(([nome, interno]) => apararBrancos(interno, nome));
  }
  const { value } = controle;
  if (typeof value !== 'string') return;
  const texto = value.trim();
  const sobram = campo.startsWith('nome') || (!texto && controle.hasValidator(Validators.required));
  if (sobram && texto !== value) controle.setValue(texto);
}
