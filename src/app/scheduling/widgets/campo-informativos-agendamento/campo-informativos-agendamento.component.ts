import {
  ChangeDetectionStrategy,
  Component,
  effect,
  ElementRef,
  inject,
  input,
  signal,
  untracked,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormControl, FormRecord, ReactiveFormsModule, Validators } from '@angular/forms';
import { debounceTime, delay, EMPTY, merge, Subject } from 'rxjs';
import type {
  InformativoServico,
  RespostaInformativo,
} from '../../../core/establishment/servico.model';
import { diffObjetos, iguais } from '../../../core/utils/diff-objetos';
import { formatObjToMsg } from '../../../forms/error-messages';
import { focar } from '../../../forms/focus';
import { FormFormularioDirective } from '../../../forms/form-formulario.directive';
import { FormLinhaComponent } from '../../../forms/form-linha/form-linha.component';
import { ValueControl } from '../../../forms/value-control';
import { ExibirTextoLinksComponent } from '../../../media/content/exibir-texto-links/exibir-texto-links.component';
import {
  exigeResposta,
  informativosUnicos,
  respondeAoTipo,
  responderInformativo,
} from '../../informativos.rules';
import { CampoRespostaComponent } from './campo-resposta.component';
import { type TipoCampo, tipoCampo } from './tipos-campo';

interface Campo {
  id: string;
  rotulo: string;
  descricao?: string | null;
  /** Null for a notice, which asks nothing. */
  tipo: TipoCampo | null;
}

/** A default answer comes with the question. */
type Informativo = InformativoServico & { valor?: unknown };

const PAUSA = 750;
/** After the text field has handed over what was typed last, and before the form is checked. */
const ESPERA_SUBMIT = 400;

/**
 * What an establishment tells about its services, and what it asks. The answers reach the form together, without those
 * that are wrong or missing.
 *
 * Guard its control with `validarInformativosObrigatorios` of the same questions.
 */
@Component({
  selector: 'app-campo-informativos-agendamento',
  imports: [
    CampoRespostaComponent,
    ExibirTextoLinksComponent,
    FormLinhaComponent,
    ReactiveFormsModule,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './campo-informativos-agendamento.component.html',
  styles: `
    :host {
      display: block;
    }
    .aviso {
      margin-bottom: var(--espaco);
    }
    .lugar {
      min-height: 48px;
    }
    p {
      margin: 0 0 6px;
      color: var(--ion-color-medium);
      font-size: 0.875rem;
    }
  `,
})
export class CampoInformativosAgendamentoComponent extends ValueControl<RespostaInformativo[]> {
  readonly informativos = input<readonly InformativoServico[] | null>();
  /** Off: only the fields, without notices and descriptions. */
  readonly conteudoCompleto = input(true);
  /** For the screen around it. */
  readonly labelCampo = input('Mais Informações');

  /** An answer for each question, under its id. */
  protected readonly formulario = new FormRecord<FormControl<unknown>>({});
  protected readonly campos = signal<Campo[]>([]);

  private definicoes: Informativo[] = [];
  private readonly host =
    inject<ElementRef<HTMLElement & { setFocus?: () => Promise<void> }>>(ElementRef).nativeElement;

  constructor() {
    super();
    const mudou$ = new Subject<void>();
    effect(() => {
      const definicoes = informativosUnicos(this.informativos());
      untracked(() => this.mostrar(definicoes));
      mudou$.next();
    });
    // The form around it leads here when an answer is missing.
    this.host.setFocus = () => this.focarPrimeiroErro();

    const envio$ = inject(FormFormularioDirective, { optional: true })?.onSubmit$ ?? EMPTY;
    merge(
      merge(mudou$, this.formulario.valueChanges).pipe(debounceTime(PAUSA)),
      envio$.pipe(delay(ESPERA_SUBMIT)),
    )
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.atualizarValor());
  }

  override writeValue(valor: unknown): void {
    super.writeValue(valor);
    for (const [id, controle] of Object.entries(this.formulario.controls)) {
      controle.reset(this.respostaEscrita(id));
    }
  }

  override setDisabledState(desabilitado: boolean): void {
    super.setDisabledState(desabilitado);
    if (desabilitado) this.formulario.disable();
    else this.formulario.enable();
  }

  /** A wrong answer is left out, and where it may be missing, whoever has typed it would lose it. */
  override avisoDigitado(): string | null {
    const errado = this.definicoes
      .map(({ id }) => this.formulario.controls[id])
      .find(({ dirty, errors }) => dirty && errors && !errors['required']);
    return errado ? formatObjToMsg(errado.errors!) : null;
  }

  /** Questions that stay, or come back, keep their answers, also those that are not complete yet. */
  private mostrar(definicoes: Informativo[]): void {
    this.definicoes = definicoes;
    for (const definicao of definicoes) {
      const { id } = definicao;
      const disabled = this.desabilitado();
      const controle =
        this.formulario.controls[id] ??
        new FormControl<unknown>({ value: this.respostaEscrita(id), disabled });
      controle.setValidators(validadores(definicao));
      controle.updateValueAndValidity();
      this.formulario.registerControl(id, controle);
    }
    this.campos.set(definicoes.map(criarCampo));
  }

  private respostaEscrita(id: string): unknown {
    const resposta = this.valor()?.find((uma) => uma.id === id);
    const pergunta = this.definicoes.find((uma) => uma.id === id);
    // A field of another kind cannot show it.
    if (resposta && pergunta && !respondeAoTipo(resposta, pergunta)) return null;
    return resposta?.valor ?? null;
  }

  private atualizarValor(): void {
    if (!this.definicoes.length) return;
    const respostas = this.definicoes.flatMap((definicao) => {
      const controle = this.formulario.controls[definicao.id];
      const dada = this.valor()?.find(({ id }) => id === definicao.id);
      if (dada?.valor && intacta(dada, definicao, controle)) return [dada];
      const valor = controle.value || definicao.valor || null;
      if (!iguais(valor, controle.value)) controle.setValue(valor);
      return controle.invalid ? [] : [responderInformativo(definicao, valor)];
    });
    if (!diffObjetos(respostas, this.valor())) return;
    this.valor.set(respostas);
    this.propagarMudanca(respostas);
    // What the control reports by itself must not show errors yet.
    if (this.formulario.dirty) this.componenteTocado();
  }

  private async focarPrimeiroErro(): Promise<void> {
    const campo = this.host.querySelector<HTMLElement>('[formCampoFormulario].ng-invalid');
    if (campo) await focar(campo);
  }
}

/** What nobody touched stays as it was given, also when its question has become another one since. */
function intacta(
  dada: RespostaInformativo,
  definicao: InformativoServico,
  { value, valid }: FormControl<unknown>,
): boolean {
  const igual = iguais(dada.valor, value);
  return respondeAoTipo(dada, definicao) ? igual && valid : igual || !value;
}

function validadores(definicao: InformativoServico) {
  if (!definicao.campoPreenchimento) return null;
  const { validador } = tipoCampo(definicao.tipo);
  return [
    ...(exigeResposta(definicao) ? [Validators.required] : []),
    ...(validador ? [validador] : []),
  ];
}

function criarCampo(definicao: InformativoServico): Campo {
  const { id, titulo, descricao, campoPreenchimento, obrigatorio, tipo } = definicao;
  return campoPreenchimento
    ? {
        id,
        descricao,
        tipo: tipoCampo(tipo),
        rotulo: `${titulo} (${obrigatorio ? 'Obrigatório' : 'Opcional'})`,
      }
    : { id, descricao, tipo: null, rotulo: titulo };
}
