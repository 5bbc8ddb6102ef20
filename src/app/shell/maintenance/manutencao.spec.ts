/*
 * Takes the maintenance screen through one cycle: a record with a message is seeded, the component
 * is created, and the record is then seeded again without maintenance. The changes arrive
 * asynchronously, so text and history are polled.
 */
import { TestBed } from '@angular/core/testing';
import { NavegacaoState } from '../../core/navigation/navegacao.state';
import { NavegarPara } from '../../core/navigation/navegacao.actions';
import { semear } from '../../../testing/backend';
import { montarNucleo } from '../../../testing/nucleo';
import { ManutencaoComponent } from './manutencao.component';

it('shows the message until the maintenance is over, then leads home', async () => {
  const { ambiente, store } = montarNucleo();
  const atual = (manutencao: object | null) =>
    semear(ambiente, { '/versoesAplicativo/atual': { versao: '1', manutencao } });
  await atual({ mensagem: 'Voltamos logo!' });
  store.dispatch(new NavegarPara({ caminho: '/manutencao', nivel: 1 }));

  const tela = TestBed.createComponent(ManutencaoComponent);
  const texto = () => (tela.nativeElement as HTMLElement).textContent;
  await expect.poll(texto).toContain('Voltamos logo!');
  // The seeded record has no previsaoRetorno, so the fixed text takes the place of a calculated
  // distance.
  expect(texto()).toContain('(Em alguns instantes...)');
  expect(store.selectSnapshot(NavegacaoState.historico)).toEqual(['/manutencao']);

  await atual(null);
  await expect.poll(() => store.selectSnapshot(NavegacaoState.historico)).toEqual(['/']);
});
