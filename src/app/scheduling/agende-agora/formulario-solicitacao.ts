/*
 * Builds the booking form and changes its shape and its rules while it is in use. criarFormulario
 * makes the fixed fields; the other functions add or remove fields, or swap validators, as
 * features and choices require. acompanhar is how the streams of the booking read a field.
 */
import { type AbstractControl, FormControl, FormGroup, Validators } from '@angular/forms';
import { debounceTime, defer, map, startWith, type Observable } from 'rxjs';
import type { InformativoServico } from '../../core/establishment/servico.model';
import { distintos } from '../../core/utils/fluxos';
import { validarInformativosObrigatorios } from '../informativos.rules';
import type { FormularioSolicitacao } from './solicitacao-agendamento.model';

/**
 * Changes that follow one another within 50 ms are reported as one, with the last value.
 */
const PAUSA_CAMPO = 50;

/** The fields that every booking has; the functions below add those that only some have. */
export function criarFormulario(): FormularioSolicitacao {
  // Functions and not shared controls, because a control belongs to one parent and holds one
  // value.
  const opcional = () => new FormControl(null);
  const obrigatorio = () => new FormControl(null, Validators.required);
  return new FormGroup({
    estabelecimento: obrigatorio(),
    cidade: opcional(),
    agendas: opcional(),
    servicos: obrigatorio(),
    etapas: opcional(),
    informativos: opcional(),
    data: obrigatorio(),
    horario: obrigatorio(),
    duracao: obrigatorio(),
    duracaoCliente: obrigatorio(),
    mostrarValor: opcional(),
    mostrarAgendas: opcional(),
    valor: opcional(),
    valorPago: opcional(),
    termino: opcional(),
    pacote: opcional(),
    extras: new FormGroup({}),
  }) as FormularioSolicitacao;
}

/** The value of a field now, and after each change. */
export function acompanhar<T>(campo: AbstractControl<T>): Observable<T> {
  // The pause stands before startWith, so the current value comes at once and only later changes
  // wait. The value is read from the field when the pause ends, not taken from the event.
  return defer(() =>
    campo.valueChanges.pipe(
      debounceTime(PAUSA_CAMPO),
      startWith(null),
      map(() => campo.value),
      distintos(),
    ),
  );
}

/**
 * New validators take effect only when the field is checked again, hence the second call. Without
 * an event, a change of the rule is not mistaken for a new choice of city.
 */
export function exigirCidade({ controls: { cidade } }: FormularioSolicitacao, sim: boolean): void {
  cidade.setValidators(sim ? Validators.required : null);
  cidade.updateValueAndValidity({ emitEvent: false });
}

/**
 * Calling it again keeps the field together with the pet already chosen.
 */
export function adicionarCampoMeusPets(formulario: FormularioSolicitacao): void {
  if (formulario.contains('pet')) return;
  formulario.addControl('pet', new FormControl(null, Validators.required));
}

export function adicionarCamposFidelizacao(formulario: FormularioSolicitacao, sim: boolean): void {
  // Removing the group takes the points out of what the form holds; where there is no group,
  // nothing happens.
  if (!sim) return formulario.removeControl('fidelizacao');
  if (formulario.contains('fidelizacao')) return;
  formulario.addControl(
    'fidelizacao',
    new FormGroup({ pontos: new FormControl<number | null>(null) }),
  );
}

/** Who books for somebody else gives that person's name. */
export function criarCamposParaTerceiros(formulario: FormularioSolicitacao, sim: boolean): void {
  // Adding a name that exists keeps the present control, so a repeated call doesn't wipe the typed
  // name.
  const { extras } = formulario.controls;
  if (sim) extras.addControl('nomePessoa', new FormControl('', Validators.required));
  else extras.removeControl('nomePessoa');
}

export function setarValidacaoInformativos(
  { controls: { informativos } }: FormularioSolicitacao,
  definicoes: InformativoServico[] | null,
): void {
  // Null removes the validator. The rule is replaced first, so that the check on the next lines
  // already uses the new one; setValue checks by itself, and without definitions the old answers
  // go.
  informativos.setValidators(definicoes && validarInformativosObrigatorios(definicoes));
  if (definicoes) informativos.updateValueAndValidity();
  else informativos.setValue(null);
}
