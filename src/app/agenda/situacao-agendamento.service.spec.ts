import { TestBed } from '@angular/core/testing';
import { semear } from '../../testing/backend';
import { montarNucleo } from '../../testing/nucleo';
import { seguir } from '../../testing/seguir';
import type { ModaisService } from '../core/dialogs/modais.service';
import type { Agendamento } from '../scheduling/agendamento.model';
import { AgendamentosService } from '../scheduling/agendamentos.service';
import { SituacaoAgendamentoService } from './situacao-agendamento.service';

const CAMINHO = '/estabelecimentos/salao/agendamentos/a';
const agendamento = {
  id: 'a',
  estabelecimento: 'salao',
  data: '2027-01-04',
  inicio: '09:00',
  agendas: ['ana'],
  situacao: 'Aguardando Confirmação',
} as Agendamento;

it('confirms what the client has cancelled meanwhile only after a question', async () => {
  const { ambiente, banco, entrar, modais } = montarNucleo({ casca: { estabelecimento: 'salao' } });
  await entrar({ estabelecimentos: { salao: { administrador: true } } });
  await semear(ambiente, {
    '/estabelecimentos/salao': { id: 'salao', fusoHorario: 'UTC' },
    [CAMINHO]: agendamento,
  });
  const linha = seguir(TestBed.inject(AgendamentosService).obterAgendamento('salao', 'a'));
  const escolher = async () => {
    await semear(ambiente, { [CAMINHO]: { ...agendamento, situacao: 'Cancelado' } });
    await vi.waitFor(() => expect(linha.valor?.situacao).toBe('Cancelado'));
    return { role: 'situacao', data: 'Confirmado' };
  };
  Object.assign(modais, { abrirPopover: escolher as ModaisService['abrirPopover'] });
  const confirmar = async (resposta: boolean) => {
    modais.respostas.push(resposta);
    const situacoes = TestBed.inject(SituacaoAgendamentoService);
    await situacoes.atualizarSituacao(new Event('click'), agendamento);
    return (await banco.obterDocServer<Agendamento>(CAMINHO))?.situacao;
  };
  expect(await confirmar(false)).toBe('Cancelado');
  await confirmar(true);
  await vi.waitFor(() => expect(linha.valor?.situacao).toBe('Confirmado'));
});
