import { TestBed } from '@angular/core/testing';
import { BehaviorSubject, of } from 'rxjs';
import { PermissoesService } from '../identity/permissoes.service';
import { ApiEstabelecimentoService } from './api-estabelecimento.service';
import { BancoDadosService } from './banco-dados.service';

it('keeps an answer when the token is renewed, but asks again after a failure and for somebody else', () => {
  const usuario$ = new BehaviorSubject<{ id: string; token: string } | null>(null);
  const respostas = [null, 'extrato', 'de outra pessoa'];
  const pedidos: string[] = [];
  TestBed.configureTestingModule({
    providers: [
      {
        provide: BancoDadosService,
        useValue: { consultarApi: (url: string) => (pedidos.push(url), of(respostas.shift())) },
      },
      {
        provide: PermissoesService,
        useValue: { usuario$, obterEstabelecimentoTela: () => of('salao') },
      },
    ],
  });
  const recebidas: unknown[] = [];
  TestBed.inject(ApiEstabelecimentoService)
    .consultar('/extrato')
    .subscribe((resposta) => recebidas.push(resposta));

  usuario$.next({ id: 'ana', token: 'vencido' });
  usuario$.next({ id: 'ana', token: 'novo' });
  usuario$.next({ id: 'ana', token: 'mais novo' });
  usuario$.next({ id: 'bia', token: 'dela' });

  expect(pedidos).toEqual(['/extrato/salao/vencido', '/extrato/salao/novo', '/extrato/salao/dela']);
  expect(recebidas).toEqual([null, null, 'extrato', 'de outra pessoa']);
});
