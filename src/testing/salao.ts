import type { Agendamento } from '../app/scheduling/agendamento.model';
import { semear } from './backend';
import { montarNucleo } from './nucleo';

export const SALAO = '/estabelecimentos/salao';
const ZONA = 'America/Sao_Paulo';
const DIA = 24 * 60 * 60 * 1000;

/** A day at the establishment, as "yyyy-MM-dd": 0 is today. */
export const dia = (distancia: number): string =>
  new Date(Date.now() + distancia * DIA).toLocaleDateString('sv', { timeZone: ZONA });

/** A visit without its day. */
export const VISITA = {
  estabelecimento: 'salao',
  inicio: '09:00',
  termino: '09:30',
  duracao: '00:30',
  agendas: ['a'],
  servicos: ['corte'],
};

/** A salon with one agenda and one service, and its administrator signed in. */
export async function montarSalao(estabelecimento: object = {}) {
  const nucleo = montarNucleo({ casca: { estabelecimento: 'salao' } });
  await semear(nucleo.ambiente, {
    [SALAO]: { id: 'salao', nome: 'Salão', fusoHorario: ZONA, ...estabelecimento },
    [`${SALAO}/agenda/a`]: { id: 'a', nome: 'A', ativa: true },
    [`${SALAO}/servicos/corte`]: { id: 'corte', nome: 'Corte', ativo: true },
  });
  const usuario = await nucleo.entrar({ administradorGeral: true });
  const ler = (id: string) =>
    nucleo.banco.obterDocServer<Agendamento>(`${SALAO}/agendamentos/${id}`).then((a) => a!);
  return { ...nucleo, usuario, ler };
}
