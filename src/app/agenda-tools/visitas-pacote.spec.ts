/*
 * Runs the saving of repetitions against a seeded backend to see how the visits of a package are
 * shared out. One booking of the package stays, one is deleted and five are added in the same
 * save. The stored bookings are then read back to see which of them still carry the package and at
 * what price.
 */
import { TestBed } from '@angular/core/testing';
import { semear } from '../../testing/backend';
import { montarNucleo } from '../../testing/nucleo';
import type { Agendamento } from '../scheduling/agendamento.model';
import { GravacaoAlteracoes } from './modal-replicar/gravacao-alteracoes';
import type { AlteracaoReplica } from './modal-replicar/alteracoes-replica.rules';

const E = '/estabelecimentos/salao';

// Of 4 visits booking 1 keeps one, and booking 2 gives its own back by being deleted. That leaves
// 3 for five new bookings, so 2 go without.
it('repeats by hand no more visits of a package than are left, also after a lost answer', async () => {
  const { ambiente, banco, entrar } = montarNucleo({ casca: { estabelecimento: 'salao' } });
  const base = {
    estabelecimento: 'salao',
    usuario: 'ana',
    pacote: 'p',
    valor: 20,
    valores: { s: 20 },
    data: '2030-05-06',
    inicio: '09:00',
    duracao: '00:30',
    termino: '09:30',
    agendas: ['a'],
    servicos: ['s'],
    situacao: 'Confirmado',
  };
  await semear(ambiente, {
    // A visit counts once it has taken place.
    [E]: { id: 'salao', nome: 'Salão', situacoesCobranca: ['Realizado'] },
    [`${E}/lancamentos/p`]: {
      id: 'p',
      tipo: 'Pacote',
      valor: 80,
      situacaoPagamento: 'Pix',
      pacote: { servico: 's', sessoes: 4, valorSessao: 20, sessoesSaldo: 4, valorSaldo: 80 },
    },
    [`${E}/servicos/s`]: { id: 's', nome: 'Corte', ativo: true, valor: 35 },
    [`${E}/agendamentos/1`]: { ...base, id: '1' },
    [`${E}/agendamentos/2`]: { ...base, id: '2', data: '2030-05-13' },
  });
  await entrar({ administradorGeral: true });
  const gravacao = TestBed.runInInjectionContext(() => new GravacaoAlteracoes());
  // Day and end are taken out, as each change below brings its own day and none carries an end.
  const { data: _, termino: __, ...horario } = base;
  const alteracao = { ...horario, idBase: '1', frequencia: 'Semanal', automatico: false } as const;
  const alteracoes: AlteracaoReplica[] = [
    { ...alteracao, operacao: 'excluir', id: '2', data: '2030-05-13' },
    ...['20', '21', '22', '23', '24'].map((dia) => ({
      ...alteracao,
      operacao: 'adicionar' as const,
      id: dia,
      data: `2030-05-${dia}`,
    })),
  ];
  const pacotes = () =>
    Promise.all(
      alteracoes.slice(1).map(async ({ id }) => {
        // Read from the server, so that the check is on what was stored.
        const novo = await banco.obterDocServer<Agendamento>(`${E}/agendamentos/${id}`);
        return [novo!.pacote, novo!.valor];
      }),
    );
  // The second round saves the same ids again, as after an answer that never came. The bookings
  // stored by the first round must not count against the package, or fewer than three would be
  // paid.
  for (const _ of ['first', 'again']) {
    const gravadas = await gravacao.salvar('salao', alteracoes, () => undefined);
    expect(gravadas).toEqual({ perdidas: 0, semSaldo: 2 });
    const [paga, devida] = [
      ['p', 20],
      [null, 35],
    ];
    // Package visits go to the first three in order; the other two cost the 35 of the service, not
    // the 20 of the package.
    expect(await pacotes()).toEqual([paga, paga, paga, devida, devida]);
  }
});
