/*
 * Checks how the list of orders follows the chosen day and area, with the queue, found by its
 * title in the panel's table, as the example. Each test enters as administrator, seeds orders and
 * reads the rendered text. The orders arrive live, so the tests poll with waitFor, and their
 * helpers set the filter and render again on each try.
 */
import { TestBed } from '@angular/core/testing';
import { Subject } from 'rxjs';
import { semear } from '../../../testing/backend';
import { montarNucleo } from '../../../testing/nucleo';
import { SituacoesPedido } from '../../core/enums/pedido';
import { HojeService } from '../../core/time/hoje.service';
import { FormularioGestao } from '../management/formulario-gestao';
import { ListaGestaoComponent } from './lista-gestao.component';
import { LISTAS_PAINEL } from './listas-gestao.rules';

const E = '/estabelecimentos/e';
const FILA = LISTAS_PAINEL.find(({ titulo }) => titulo === 'Fila de Pedidos')!;

it('keeps what is still open of the old day beside the new one after midnight', async () => {
  const hoje$ = new Subject<string>();
  const { entrar, ambiente } = montarNucleo({
    casca: { estabelecimento: 'e' },
    providers: [FormularioGestao, { provide: HojeService, useValue: { hoje$ } }],
  });
  await entrar({ estabelecimentos: { e: { administrador: true } } });
  const formulario = TestBed.inject(FormularioGestao);
  const { data } = formulario.grupo.controls;
  const hoje = data.value!;
  // Each visitor is named after the hour, so the rendered names also tell the order of the rows.
  const pedido = (dia: string, horario: string, situacao: SituacoesPedido) => ({
    data: dia,
    horario,
    situacao,
    clienteNaoCadastrado: { nome: `Das ${horario}` },
    itens: { 1: { id: '1', nome: 'Sopa', valor: 10 } },
  });
  const { Confirmado, Realizado } = SituacoesPedido;
  const realizados = `${E}/restaurante/pedidos/realizados`;
  await semear(ambiente, {
    [E]: { funcionalidades: [] },
    [`${realizados}/a`]: pedido(hoje, '23:50', Confirmado),
    [`${realizados}/b`]: pedido(hoje, '23:40', Realizado),
    [`${realizados}/c`]: pedido('2099-01-01', '00:05', Confirmado),
  });
  await vi.waitUntil(() => formulario.filtro());
  const lista = TestBed.createComponent(ListaGestaoComponent);
  lista.componentRef.setInput('lista', FILA);
  const nomes = () => {
    lista.componentRef.setInput('filtro', formulario.filtro());
    lista.detectChanges();
    const visitantes = lista.nativeElement.querySelectorAll('.visitante strong');
    return [...visitantes].map((um: HTMLElement) => um.innerText);
  };
  // The queue takes only Confirmado, which leaves out 23:40, and the day of the filter leaves out
  // 00:05.
  await vi.waitFor(() => expect(nomes()).toEqual(['Das 23:50']));

  // A Subject replays nothing, so both days are sent now, after the form exists.
  hoje$.next(hoje);
  hoje$.next('2099-01-01');
  // The old day stands first, as the component joins yesterday's list before today's.
  await vi.waitFor(() => expect(nomes()).toEqual(['Das 23:50', 'Das 00:05']));
  // With the old day chosen by hand, the order of the new one must go.
  data.setValue(hoje);
  await vi.waitFor(() => expect(nomes()).toEqual(['Das 23:50']));
});

it('says that orders wait in another area, and shows everywhere what no area prepares', async () => {
  const { entrar, ambiente } = montarNucleo({ casca: { estabelecimento: 'e' } });
  await entrar({ estabelecimentos: { e: { administrador: true } } });
  const pedido = (nome: string, areas: (string | null)[]) => ({
    data: '2099-01-01',
    situacao: SituacoesPedido.Confirmado,
    clienteNaoCadastrado: { nome },
    itens: { 1: { id: '1', nome: 'Sopa', valor: 10 } },
    areas,
  });
  const realizados = `${E}/restaurante/pedidos/realizados`;
  // Pizza belongs to cozinha; the null beside it must not bring it into bar.
  await semear(ambiente, {
    [E]: { funcionalidades: [] },
    [`${realizados}/a`]: pedido('Pizza', ['cozinha', null]),
  });
  const lista = TestBed.createComponent(ListaGestaoComponent);
  lista.componentRef.setInput('lista', FILA);
  const texto = (area: string) => {
    lista.componentRef.setInput('filtro', { data: '2099-01-01', tela: 'painel', area });
    lista.detectChanges();
    return (lista.nativeElement as HTMLElement).innerText;
  };
  await vi.waitFor(() => expect(texto('cozinha')).toContain('Pizza'));
  // The count is rendered only inside the empty list's text, so both must come together.
  await vi.waitFor(() =>
    expect(texto('bar')).toMatch(/Nenhum pedido na fila\s+Em outras áreas: 1/),
  );

  await semear(ambiente, { [`${realizados}/b`]: pedido('Taxa', [null]) });
  await vi.waitFor(() => expect(texto('bar')).toContain('Taxa'));
  // Taxa has been rendered by now, so a missing Pizza means it was filtered, not that nothing has
  // loaded.
  expect(texto('bar')).not.toContain('Pizza');
});
