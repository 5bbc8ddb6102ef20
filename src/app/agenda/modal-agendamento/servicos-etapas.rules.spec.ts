/*
 * Checks how stored services get their agendas back, which agendas count as busy, and when a
 * service follows its stages to somebody else. Small builders supply stages, agendas and options,
 * and most results are compared as short texts of service and agenda name.
 */
import { expect, it } from 'vitest';
import type { EtapaAgendamento } from '../../scheduling/agendamento.model';
import {
  agendasDaPermissao,
  agendasOcupadas,
  servicosDasEtapas,
  servicosGravados,
} from './servicos-etapas.rules';

/**
 * A stage with `editavel` false stands for a room or resource.
 */
const etapa = (servico: string, agenda: string, editavel = true) =>
  ({ id: `${servico}1`, servico, agenda, editavel }) as EtapaAgendamento;
const agendas = ['ana', 'bia', 'sala'].map((valor) => ({ valor, label: valor.toUpperCase() }));
const opcoes = ['corte', 'cor'].map((valor) => ({
  valor,
  label: valor,
  extras: { duracao: '00:30', duracaoCliente: '00:30' },
}));
const quem = (servicos: ReturnType<typeof servicosGravados>) =>
  servicos.map(({ valor, extras }) => `${valor} ${extras?.nomeAgenda}`);

it('finds who does each stored service: by its stages, but no room', () => {
  const etapas = [etapa('cor', 'sala', false), etapa('cor', 'bia')];
  // 'corte' has no stage and falls back to the first agenda, 'ana'; 'cor' skips the room and takes
  // 'bia'; 'sumiu' has no option and drops out.
  const guardado = { servicos: ['corte', 'cor', 'sumiu'], agendas: ['ana', 'sala', 'bia'], etapas };
  const servicos = servicosGravados(guardado, opcoes, agendas);
  expect(quem(servicos)).toEqual(['corte ANA', 'cor BIA']);
  expect(agendasOcupadas(servicos, null)).toEqual(['ana', 'bia']);
  // With stages present, the services no longer count: 'ana' disappears and the room is busy.
  expect(agendasOcupadas(servicos, etapas)).toEqual(['sala', 'bia']);
  expect(agendasDaPermissao(guardado.agendas, etapas)).toEqual(['bia']);
});

it('moves a service to another agenda only when its own does none of its stages any more', () => {
  const servicos = servicosGravados({ servicos: ['cor'], agendas: ['ana'] }, opcoes, agendas);
  expect(servicosDasEtapas(servicos, [etapa('cor', 'bia'), etapa('cor', 'ana')], agendas)).toEqual(
    servicos,
  );
  expect(quem(servicosDasEtapas(servicos, [etapa('cor', 'bia')], agendas))).toEqual(['cor BIA']);
});
