/*
 * Feeds one question signal and a replaceable answer stream to `consultar` and follows what it
 * shows: `repetir` empties it until the new answer comes, `atualizar` leaves the last one
 * standing.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { concat, of, type Observable, Subject, throwError } from 'rxjs';
import { consultar } from './consultar';

it('asks again with or without taking away what is shown', () => {
  const pergunta = signal<string | null>(null);
  let resposta$: Observable<string> = new Subject();
  const { resposta, repetir, atualizar } = TestBed.runInInjectionContext(() =>
    // The answer is on its way, then there.
    consultar(pergunta, () => concat(of(null), resposta$)),
  );
  const dados = () => {
    // `toObservable` passes a new question on from an effect, which runs with the tick.
    TestBed.tick();
    return resposta().dados;
  };
  const responder = (texto: string) => (resposta$ = of(texto));

  expect(dados()).toBeNull();
  pergunta.set('dezembro');
  responder('10 visitas');
  expect(dados()).toBe('10 visitas');

  const lenta = (resposta$ = new Subject<string>());
  atualizar();
  expect(dados()).toBe('10 visitas');
  (lenta as Subject<string>).next('11 visitas');
  expect(dados()).toBe('11 visitas');
  resposta$ = throwError(() => new Error('sem conexão'));
  atualizar();
  // A failure comes as null data, which `atualizar` filters out: '11 visitas' stays, and `falhou`
  // stays false too.
  expect(dados()).toBe('11 visitas');

  resposta$ = new Subject();
  repetir();
  expect(dados()).toBeNull();
  responder('12 visitas');
  repetir();
  expect(dados()).toBe('12 visitas');
  resposta$ = new Subject();
  pergunta.set('janeiro');
  expect(dados()).toBeNull();
});
