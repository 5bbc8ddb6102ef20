/*
 * Builds the form of an entry, turns its deciding fields into signals, and sets which fields are
 * required for each kind. The signals follow valueChanges, so a value set with emitEvent false
 * does not reach them. valoresLancamento uses toSignal and therefore has to be called where
 * Angular can inject, such as a field initializer. exigirCampos has to run again whenever the kind
 * changes, since it sets the rules once for the kind it is given.
 */
import type { Signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import {
  type AbstractControl,
  FormControl,
  FormGroup,
  type ValidatorFn,
  Validators,
} from '@angular/forms';
import type { Timestamp } from 'firebase/firestore';
import { map } from 'rxjs';
import { SituacoesPagamento, TipoLancamento } from '../../core/enums/financeiro';
import { converterOptionValor } from '../../core/utils/opcoes';
import { escolha } from '../../forms/escolha';
import type { PacoteLancamento } from '../lancamento.model';
import { grupoPagamento } from '../widgets/campos-pagamento.component';
import { sessoesInsuficientes } from './formulario-lancamento.rules';

/** The form of an entry. What it begins with is a payment that was just taken. */
export const camposLancamento = (agora: Date) =>
  new FormGroup({
    dataLancamento: new FormControl<Date | Timestamp | null>(agora, Validators.required),
    tipo: escolha<TipoLancamento>(TipoLancamento.Entrada, Validators.required),
    categorias: escolha<string[]>(),
    agendaDestino: escolha<string>(),
    cliente: escolha<string>(),
    pacote: grupoPacote(),
    descricao: new FormControl<string | null>(null, Validators.required),
    valor: new FormControl<number | null>(null, Validators.required),
    situacaoPagamento: escolha<SituacoesPagamento>(SituacoesPagamento.Pago, Validators.required),
    dataSituacaoPagamento: new FormControl<Date | Timestamp | null>(agora),
    pgto: grupoPagamento(),
    fatura: new FormGroup({
      estabelecimento: escolha<string>(),
      recorrente: escolha<boolean>(false),
      assinatura: new FormControl<string | null>(null),
    }),
    // What it belongs to comes from where the form was opened, and is not on the screen.
    agendas: new FormControl<string[] | null>(null),
    agendamentos: new FormControl<string[] | null>(null),
    itemExtra: new FormControl<boolean | null>(false),
  });

/**
 * Nothing in here is required from the start; exigirCampos adds the rules for sessoes once the
 * entry is a package.
 */
const grupoPacote = () =>
  new FormGroup({
    inicio: new FormControl<string | null>(null),
    termino: new FormControl<string | null>(null),
    servico: escolha<string>(),
    sessoes: new FormControl<number | null>(null),
    valorSessao: new FormControl<number | null>(null),
  });
export type GrupoPacote = ReturnType<typeof grupoPacote>;

export type CamposLancamento = ReturnType<typeof camposLancamento>['controls'];

/** The fields that decide what others hold or offer. */
export const valoresLancamento = (campos: CamposLancamento) => ({
  tipo: valorDe<TipoLancamento>(campos.tipo),
  situacao: valorDe<SituacoesPagamento>(campos.situacaoPagamento),
  categorias: valorDe<string[]>(campos.categorias),
  valor: valorDe<number>(campos.valor),
  servico: valorDe<string>(campos.pacote.controls.servico),
  sessoes: valorDe<number>(campos.pacote.controls.sessoes),
});
export type ValoresLancamento = ReturnType<typeof valoresLancamento>;

/** A field's plain value, also of one that holds options. */
const valorDe = <V>(campo: AbstractControl): Signal<V | null> =>
  toSignal(campo.valueChanges.pipe(map((valor) => converterOptionValor(valor) as V | null)), {
    initialValue: converterOptionValor(campo.value) as V | null,
    // Compares by text, so a fresh list with the same items wakes nobody: two separate lists of
    // "a" and "b" both read "a,b". The number 5 and the text "5" count as equal, too.
    equal: (a, b) => String(a) === String(b),
  });

/** @param guardado the package as it is stored */
export function exigirCampos(
  campos: CamposLancamento,
  tipo: TipoLancamento | null,
  guardado: () => PacoteLancamento | null | undefined,
): void {
  // Replaces whatever validators the field had, and clears them when it is not required. Otherwise
  // an entry changed from package to income would stay invalid for want of a client.
  const exigir = (
    campo: AbstractControl,
    exigido: boolean,
    regras: ValidatorFn | ValidatorFn[] = Validators.required,
  ) => {
    campo.setValidators(exigido ? regras : null);
    // New validators only count after the field is checked again. Without an event the form's
    // validity is updated, but listeners do not take it for an edit.
    campo.updateValueAndValidity({ emitEvent: false });
  };
  const ehPacote = tipo === TipoLancamento.Pacote;
  exigir(campos.cliente, ehPacote);
  // Asks for the stored package at each check rather than once, so a package that loads later is
  // taken into account.
  const comAgendadas: ValidatorFn = ({ value }) => {
    const mensagem = sessoesInsuficientes(value, guardado());
    return mensagem ? { customizado: { mensagem } } : null;
  };
  // This list stands in for the default required rule. Validators.min refuses 0 but lets an empty
  // count pass, so what happens to an empty one is up to comAgendadas.
  exigir(campos.pacote.controls.sessoes, ehPacote, [Validators.min(1), comAgendadas]);
  exigir(campos.agendaDestino, tipo === TipoLancamento.Pagamento);
}
