/*
 * Tests when the service asks the server and when it repeats what it knows, with a fake database
 * service that records or controls the answers. The person is changed through usuario$, which
 * outlives a test, so each test sets it before it subscribes.
 */
import { TestBed } from '@angular/core/testing';
import { BehaviorSubject, of, Subject, type Observable } from 'rxjs';
import { PermissoesService } from '../identity/permissoes.service';
import { ApiEstabelecimentoService } from './api-estabelecimento.service';
import { BancoDadosService } from './banco-dados.service';

const usuario$ = new BehaviorSubject<{ id: string; token: string } | null>(null);

function criar(consultarApi: (url: string) => Observable<unknown>): ApiEstabelecimentoService {
  TestBed.configureTestingModule({
    providers: [
      { provide: BancoDadosService, useValue: { consultarApi } },
      {
        provide: PermissoesService,
        useValue: { usuario$, obterEstabelecimentoTela: () => of('salao') },
      },
    ],
  });
  return TestBed.inject(ApiEstabelecimentoService);
}

it('keeps an answer when the token is renewed, but asks again after a failure and for somebody else', () => {
  usuario$.next(null);
  // The leading null plays the failed request. Of the four values received, the first null comes
  // without a request, because nobody is signed in; "mais novo" causes no request, because "novo"
  // was already answered.
  const respostas = [null, 'extrato', 'de outra pessoa'];
  const pedidos: string[] = [];
  const api = criar((url) => (pedidos.push(url), of(respostas.shift())));
  const recebidas: unknown[] = [];
  api.consultar('/extrato').subscribe((resposta) => recebidas.push(resposta));

  usuario$.next({ id: 'ana', token: 'vencido' });
  usuario$.next({ id: 'ana', token: 'novo' });
  usuario$.next({ id: 'ana', token: 'mais novo' });
  usuario$.next({ id: 'bia', token: 'dela' });

  expect(pedidos).toEqual(['/extrato/salao/vencido', '/extrato/salao/novo', '/extrato/salao/dela']);
  expect(recebidas).toEqual([null, null, 'extrato', 'de outra pessoa']);
});

it('begins with what the same person was answered last, and goes on with what is new', () => {
  // A Subject replays nothing, so what a later screen receives at once can come only from the
  // service's memory.
  const servidor = new Subject<string[]>();
  const api = criar(() => servidor);
  const abrir = () => {
    const recebidas: unknown[] = [];
    const tela = api
      .consultar('/meses', { comAnterior: true })
      .subscribe((resposta) => recebidas.push(resposta));
    return { recebidas, tela };
  };
  usuario$.next({ id: 'ana', token: 'a' });
  const primeira = abrir();
  servidor.next(['janeiro']);
  expect(primeira.recebidas).toEqual([['janeiro']]);
  primeira.tela.unsubscribe();

  const segunda = abrir();
  expect(segunda.recebidas).toEqual([['janeiro']]);
  // The same list again is equal to the remembered one and is not passed on; the longer list is.
  servidor.next(['janeiro']);
  servidor.next(['janeiro', 'fevereiro']);
  expect(segunda.recebidas).toEqual([['janeiro'], ['janeiro', 'fevereiro']]);

  // The person's id is part of the key, so Bia gets nothing of Ana's answer.
  usuario$.next({ id: 'bia', token: 'b' });
  expect(abrir().recebidas).toEqual([]);
});
