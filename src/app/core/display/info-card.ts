import {
  computed,
  contentChild,
  Directive,
  inject,
  type Signal,
  type TemplateRef,
} from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { combineLatest, map, type Observable, of, startWith, switchMap } from 'rxjs';
import { PermissoesService } from '../identity/permissoes.service';
import { iguais } from '../utils/diff-objetos';
import type { Opcao } from '../utils/opcao.model';

type Entrada<T> = Signal<T | null | undefined>;

/**
 * The base of every information card: the small component that names a record inside another view, given its id. A card
 * looks its record up with one of the methods below, follows its changes, and shows nothing before it is known. The
 * view around it may bring a template of its own, `#tplInfo`, which replaces the card's text.
 */
@Directive()
export abstract class InfoCard {
  protected readonly tplInfo = contentChild<TemplateRef<unknown>>('tplInfo');

  /** The record of an id. What is given as a record is shown as it is. */
  protected registro<T extends object>(
    entrada: Entrada<T | string>,
    obter: (id: string) => Observable<T | null>,
  ): Entrada<T> {
    return buscar(entrada, (valor) => (typeof valor === 'string' ? obter(valor) : of(valor)));
  }

  /** The records in the order of their ids, once all are read. One that does not exist is null. */
  protected lista<T>(
    ids: Entrada<string[]>,
    obter: (id: string) => Observable<T | null>,
  ): Entrada<(T | null)[]> {
    return buscar(ids, (lista) => (lista.length ? combineLatest(lista.map(obter)) : of(null)));
  }

  /** Those of the options that have these ids, in their order. */
  protected entreOpcoes<T extends Opcao>(
    ids: Entrada<string[]>,
    todas$: Observable<T[]>,
  ): Entrada<(T | undefined)[]> {
    const escolher = (lista: string[]) => (todas: T[]) =>
      lista.map((id) => todas.find(({ valor }) => valor === id));
    return buscar(ids, (lista) => (lista.length ? todas$.pipe(map(escolher(lista))) : of(null)));
  }
}

/** Gives the current establishment to a read that has to be told which one. */
export function noEstabelecimentoAtual<T>(
  obter: (estabelecimento: string | null, id: string) => Observable<T>,
): (id: string) => Observable<T> {
  const { estabelecimento$ } = inject(PermissoesService);
  return (id) => estabelecimento$.pipe(switchMap((atual) => obter(atual, id)));
}

function buscar<E, T>(entrada: Entrada<E>, ler: (valor: E) => Observable<T | null>): Entrada<T> {
  // A record that changed brings a new list of the same ids: no reason to read them anew.
  const valor$ = toObservable(computed(entrada, { equal: iguais }));
  return toSignal(
    valor$.pipe(switchMap((valor) => (valor ? ler(valor).pipe(startWith(null)) : of(null)))),
  );
}
