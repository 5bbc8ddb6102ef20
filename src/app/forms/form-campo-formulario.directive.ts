/*
 * Connects one control with its form: it registers the field, moves the focus on Enter and decides
 * when an error is visible. Once the final input element is known, leaving, entering, status
 * changes and submits run through one stream, which compares the control's errors with the focus
 * and then shows or clears the message. The message goes to a div near the field and to the form's
 * own list. A control bound without `formControlName` gets the registration and the Enter handling
 * alone.
 */
import {
  type AfterViewInit,
  DestroyRef,
  Directive,
  ElementRef,
  inject,
  input,
  numberAttribute,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import {
  type AbstractControl,
  FormControlName,
  NgControl,
  type ValidationErrors,
} from '@angular/forms';
import { IonItem } from '@ionic/angular/ion-item';
import {
  debounceTime,
  filter,
  from,
  fromEvent,
  map,
  merge,
  of,
  take,
  takeUntil,
  tap,
  timer,
} from 'rxjs';
import { isNull } from '../core/utils/opcoes';
import { entradaVizinha, focoEmDialogoAcima, temFoco } from './focus';
import { FormCampoOcultarComponent } from './form-campo-ocultar/form-campo-ocultar.component';
import { type CampoElemento, FormFormularioDirective } from './form-formulario.directive';
import { LINHA_FORMULARIO } from './form-linha/linha-formulario';
import { formatObjToMsg, OBRIGATORIO } from './error-messages';
import { ValueControl } from './value-control';

/**
 * Milliseconds between the registration of a field and the moment its errors are followed, so
 * status changes while the form is being set up show nothing.
 */
const ESPERA_ERROS = 500;
const PAUSA_TECLA = 100;
/**
 * Milliseconds after the focus has left before the field is judged, which gives it time to come
 * back.
 */
const PAUSA_SAIDA = 700;
/** What is typed is no value yet. */
const ERRO_DIGITADO = 'digitado';
const COM_ERRO = 'form-campo-formulario-erro';

/**
 * Shared by all fields, so that no two error divs get the same id for `aria-describedby`.
 */
let ultimoId = 0;

/** On every field of a form: its error text, its place in the form's order, and Enter leading to the next field. */
@Directive({
  selector: '[formCampoFormulario]',
  host: {
    '[attr.aria-labelledby]': 'linha?.idRotulo',
    '[attr.role]': 'grupo ? "group" : null',
  },
})
export class FormCampoFormularioDirective implements AfterViewInit {
  /**
   * NaN stands for no index given; `iniciar` then leaves the element's own tab order alone.
   */
  readonly formTabIndex = input<number, unknown>(NaN, { transform: numberAttribute });

  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly ngControl = inject(NgControl);
  private readonly formulario = inject(FormFormularioDirective);
  private readonly item = inject(IonItem, { optional: true });
  private readonly ocultar = inject(FormCampoOcultarComponent, { optional: true });
  private readonly destroyRef = inject(DestroyRef);
  protected readonly linha = inject(LINHA_FORMULARIO, { optional: true });
  /** Our own controls are groups of inputs and buttons, which the row's label names together. */
  protected readonly grupo = !!this.linha && this.host.localName.includes('-campo-');

  /**
   * The element that is registered, focused and listened to. It starts as the host and may become
   * the native input inside. It has to be final before the registration, because the removal looks
   * the field up by the same reference.
   */
  private campo: CampoElemento = this.host;
  private divErro?: HTMLElement;

  ngAfterViewInit(): void {
    this.destroyRef.onDestroy(() => {
      this.formulario.removerCampo(this.campo);
      this.divErro?.remove();
      // Nobody could correct it any more.
      const { control } = this.ngControl;
      // Running the validators again replaces the errors, which drops the one set by hand and lets
      // the parent form become valid without this field.
      if (control?.hasError(ERRO_DIGITADO)) control.updateValueAndValidity({ emitEvent: false });
    });
    if (this.host.localName === 'form-campo-numerico') {
      this.campo = this.host.querySelector<HTMLElement>('ion-input') ?? this.host;
    }
    // Stands before the check below, so Enter also works for controls bound without a name.
    this.ouvirEnter();
    if (!(this.ngControl instanceof FormControlName)) {
      this.formulario.registrarCampo(this.campo);
      return;
    }
    this.mostrarCampoOculto();
    // The div has to exist before `iniciar`, which already calls `marcarErro`.
    this.criarDivErro();
    if (this.campo.localName === 'ion-input') this.aguardarInput();
    else this.iniciar();
  }

  /** The component builds its native input a moment after it stands on the page. */
  private aguardarInput(): void {
    // The input arrives through a promise, and a field destroyed meanwhile must not be registered
    // after all.
    from((this.campo as HTMLIonInputElement).getInputElement())
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe((input) => {
        this.campo = input;
        this.iniciar();
      });
  }

  /** Enter leads on, from the last field it sends the form; from the others it must not send a half-filled one. */
  private ouvirEnter(): void {
    // An Enter that the control has handled itself arrives with its default prevented and is left
    // alone. A search input keeps its Enter from sending the form, but the focus does not move on.
    fromEvent<KeyboardEvent>(this.host, 'keydown')
      .pipe(
        filter(({ key, target, defaultPrevented }) => {
          return key === 'Enter' && !defaultPrevented && (target as Element).localName === 'input';
        }),
        map((evento) => {
          const atual = evento.target as HTMLInputElement;
          // The default can be prevented only while the event is being dispatched, so this is
          // decided before the debounce. Within a code of six inputs the first Enter finds a
          // neighbour and is stopped; on the sixth, if the code is the form's last field, nothing
          // is prevented and the browser submits.
          const vizinha = entradaVizinha(this.host, atual, evento.shiftKey);
          const procura = atual.type === 'search';
          const ultimo = this.formulario.campos.at(-1) === this.campo;
          if (vizinha || procura || !ultimo) evento.preventDefault();
          return { vizinha, procura, voltar: evento.shiftKey };
        }),
        filter(({ procura }) => !procura),
        debounceTime(PAUSA_TECLA),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe(({ vizinha, voltar }) => {
        if (vizinha) vizinha.focus();
        else this.formulario.irParaProximoCampo(this.campo, voltar);
      });
  }

  private iniciar(): void {
    const indice = this.formTabIndex();
    if (!isNaN(indice)) {
      this.campo.formTabIndex = indice;
      this.campo.tabIndex = indice;
    }
    this.formulario.registrarCampo(this.campo);
    this.atualizarItem();
    // With no error yet, this still links the field to the hint of its row.
    this.marcarErro(null);
    timer(ESPERA_ERROS)
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe(() => this.acompanharErros());
  }

  /**
   * Angular sets the control before the view is initialised, so this may be read from
   * `ngAfterViewInit` on, but not in the constructor.
   */
  private get controle(): AbstractControl {
    return this.ngControl.control!;
  }

  /** A folded row opens for a value of its own, however late it is loaded; not once somebody uses the form. */
  private mostrarCampoOculto(): void {
    const { controle, ocultar } = this;
    const form = this.host.closest('form');
    if (!ocultar || ocultar.fechado() || !form) return;
    // The `of(null)` checks the value that is there already, `valueChanges` the ones that load
    // later. A value equal to the row's default does not open it.
    merge(of(null), controle.valueChanges)
      .pipe(
        takeUntil(merge(fromEvent(form, 'pointerdown'), fromEvent(form, 'keydown'))),
        filter(() => !isNull(controle.value) && controle.value !== ocultar.valorPadrao()),
        take(1),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe(() => ocultar.atualizarVisibilidade(false));
  }

  /**
   * Each source says whether the field counts as left or sent: true after the pause that follows a
   * `focusout` and on submit, false on `focusin` and on a status change. With false, the error
   * needs a touched control or a field the form points at. Focus that went into a dialog above is
   * not taken as leaving.
   */
  private acompanharErros(): void {
    merge(
      fromEvent(this.campo, 'focusout').pipe(
        debounceTime(PAUSA_SAIDA),
        filter(() => !focoEmDialogoAcima(this.campo)),
        map(() => true),
      ),
      fromEvent(this.campo, 'focusin').pipe(map(() => false)),
      this.controle.statusChanges.pipe(
        tap(() => this.formulario.corrigir(this.campo)),
        map(() => false),
      ),
      this.formulario.onSubmit$.pipe(map(() => true)),
    )
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe((saiuOuEnviou) => {
        this.atualizarItem();
        // Has to run before the errors are read, because it may add or remove one.
        this.conferirDigitado();
        const { errors, touched } = this.controle;
        // The field the form points at keeps its error even with the focus in it; any other field
        // with focus has its error cleared.
        const apontado = this.formulario.campoApontado === this.campo;
        const deixado = (touched || saiuOuEnviou) && !temFoco(this.campo);
        if (errors && (apontado || deixado)) this.mostrarErro(errors);
        else this.removerErro();
      });
  }

  /** An optional field has no error of its own for it. */
  private conferirDigitado(): void {
    // The typed text counts only while the control is valid otherwise, since `setErrors` would
    // overwrite what the validators found. Both calls emit no event, as a status change would lead
    // straight back here.
    const { controle } = this;
    const aviso = this.avisoDigitado();
    if (aviso && controle.valid) {
      controle.setErrors({ [ERRO_DIGITADO]: aviso }, { emitEvent: false });
    } else if (!aviso && controle.hasError(ERRO_DIGITADO)) {
      controle.updateValueAndValidity({ emitEvent: false });
    }
  }

  private avisoDigitado(): string | null {
    return this.controleProprio?.avisoDigitado() ?? null;
  }

  private get controleProprio(): ValueControl<unknown> | null {
    const controle = this.ngControl.valueAccessor;
    return controle instanceof ValueControl ? controle : null;
  }

  /**
   * Disabling a control emits a status change, so the item follows later changes as well.
   */
  private atualizarItem(): void {
    if (this.item) this.item.disabled = this.controle.disabled;
  }

  /**
   * The div is made by hand, outside the template, and so has to be removed by hand on destroy.
   */
  private criarDivErro(): void {
    const div = document.createElement('div');
    div.setAttribute('formCampoFormularioErro', '');
    div.id = `form-campo-erro-${++ultimoId}`;
    div.setAttribute('aria-live', 'polite');
    div.hidden = true;
    this.host.parentElement?.append(div);
    this.divErro = div;
  }

  /**
   * Half a phone number in a required field has both a required error and a warning of its own.
   * The form's list then gets the warning, and the div stays empty.
   */
  mostrarErro(erros: ValidationErrors): void {
    const doControle = this.avisoDigitado();
    const texto = formatObjToMsg(erros);
    // In a folded row nobody would find it.
    this.ocultar?.atualizarVisibilidade(false);
    // What the control says itself stands there already.
    this.marcarErro(doControle ? null : texto);
    this.formulario.adicionarErro(this.campo, doControle ?? this.comNome(texto));
  }

  /** Away from its field, "Campo Obrigatório!" says nothing. */
  private comNome(texto: string): string {
    // A row labelled "Nome" gives "Nome: Campo Obrigatório!". Without a row, or for another
    // message, the text stays as it is.
    const rotulo = this.divErro?.closest('form-linha')?.querySelector('.rotulo > span');
    return rotulo && texto === OBRIGATORIO ? `${rotulo.textContent}: ${texto}` : texto;
  }

  removerErro(): void {
    this.marcarErro(null);
    this.formulario.removerErro(this.campo);
  }

  /**
   * Null clears the mark. A control may name another element to hold the error; the div moves
   * there with its first text and stays.
   */
  private marcarErro(texto: string | null): void {
    const div = this.divErro;
    if (!div) return;
    const linha = texto && this.controleProprio?.linhaErro();
    if (linha && linha !== div.parentElement) {
      // The class has to leave the old parent before the move, because the toggle below reaches
      // just the current one.
      div.parentElement?.classList.remove(COM_ERRO);
      linha.append(div);
    }
    div.textContent = texto;
    div.hidden = !texto;
    this.host.style.marginBottom = texto ? '0' : '';
    div.parentElement?.classList.toggle(COM_ERRO, !!texto);
    this.campo.ariaInvalid = texto ? 'true' : null;
    // The error's id comes before the hint's; with neither, the attribute is removed instead of
    // being left empty.
    const descricao = [texto && div.id, this.linha?.idDica].filter(Boolean).join(' ');
    if (descricao) this.campo.setAttribute('aria-describedby', descricao);
    else this.campo.removeAttribute('aria-describedby');
  }
}
