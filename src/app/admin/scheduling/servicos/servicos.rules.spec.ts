/*
 * Checks the rules behind the service form as plain functions, with small options made by hand and
 * no Angular set up. The steps corte, pausa and dupla are shared by the two tables about steps;
 * the other tests build their own records and trees.
 */
import type { OpcaoServico, Servico } from '../../../core/establishment/servico.model';
import {
  especializar,
  etapaSemHorario,
  juntarEtapas,
  perguntaDesativar,
  possiveisPais,
} from './servicos.rules';

/**
 * The duration serves as value and label too, so an expected text can name a step by its length.
 */
const etapa = (duracao: string, ocupa: number, agendas: string[] | null) => ({
  valor: duracao,
  label: duracao,
  extras: { duracao, ocupa, agendas },
});
const corte = etapa('00:30', 1, ['X']);
const pausa = etapa('00:15', 0, null);
const dupla = etapa('00:20', 2, ['Y', 'X']);

// In the first row 00:30 and 00:20 make 00:50, and the pause adds 15 minutes for the customer
// alone. X occurs twice but is kept once, at its first place.
it.each([
  [[corte, pausa, dupla], '00:50', '01:05', ['X', 'Y']],
  [[dupla, corte], '00:50', '00:50', ['Y', 'X']],
  // On a clock of 24 hours.
  [[etapa('23:45', 1, ['X']), corte], '00:15', '00:15', ['X']],
])('a service of steps %#', (etapas, duracao, duracaoCliente, agendas) => {
  expect(juntarEtapas(etapas)).toEqual({ duracao, duracaoCliente, agendas });
});

// In the second row corte begins at minute 20, and X has a time every 15 minutes, so it is
// reported. The last row passes because one fitting agenda is enough: Y has a time at minute 20.
it.each([
  [[corte, pausa, dupla], null],
  [[dupla, corte], '00:30 00:20'],
  // Y has a time every 10 minutes.
  [[dupla, pausa, etapa('00:10', 1, ['Y'])], '00:10 00:35'],
  [[dupla, etapa('00:10', 1, ['X', 'Y'])], null],
])('steps whose agendas have no time when they begin %#', (etapas, esperada) => {
  const sem = etapaSemHorario(etapas, (agenda) => (agenda === 'Y' ? '00:10' : '00:15'));
  expect(sem && `${sem.nome} ${sem.inicio}`).toBe(esperada);
});

it('a specialisation begins as its parent, without its name and place', () => {
  const pai = { id: 'p', nome: 'Corte', ordem: 3, idServicoPai: 'avo', valor: 50 } as Servico;
  expect(especializar(pai)).toEqual({ idServicoPai: 'p', nomeCompleto: '', valor: 50 });
});

it('who deactivates a service reads what goes along', () => {
  const filho = { valor: 'f', label: 'Feminino', labelCompleto: 'Corte Feminino' } as OpcaoServico;
  expect(perguntaDesativar([], false)).toBe('Você tem certeza que deseja desativar este Serviço?');
  expect(perguntaDesativar([filho], true)).toMatch(/oferecidos: Corte Feminino!\n\n.*pacotes/);
});

it('no service stands below itself', () => {
  const no = (valor: string, filhos: OpcaoServico[] | null = null): OpcaoServico => ({
    valor,
    label: valor,
    filhos,
  });
  // b stands below c and has a below it, so asking for b leaves c and d.
  const arvore = [no('c', [no('b', [no('a')])]), no('d')];
  const pais = (id?: string) => possiveisPais(arvore, id).map(({ valor }) => valor);
  expect([pais(), pais('b')]).toEqual([
    ['a', 'b', 'c', 'd'],
    ['c', 'd'],
  ]);
});
