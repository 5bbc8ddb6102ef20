/*
 * Checks the rules for client files on plain objects, without database or injection. The
 * formatter, the age calculation and the current day are passed in, so each case can fix them.
 */
import {
  comRegistroDesde,
  conferirTrocaTelefone,
  detalharCliente,
  opcoesRegistrosRecentes,
  textoIdade,
} from './cliente.rules';

// A year alone shows nothing, because the text starts from the day and month. The full date needs
// all three parts.
it.each([
  [{ diaMesAniversario: '05/03', anoNascimento: '1990' }, '05/03/1990', '1990-03-05'],
  [{ diaMesAniversario: '05/03' }, '05/03', null],
  [{ anoNascimento: '1990' }, '', null],
])('shows the birthday %j as "%s"', (registro, dataNascimento, dataNascimentoCompleta) => {
  expect(detalharCliente({ usuario: 'a', ...registro })).toMatchObject({
    dataNascimento,
    dataNascimentoCompleta,
    enderecoCompleto: '',
  });
});

it('joins the parts of an address that are there', () => {
  const cliente = { usuario: 'a', endereco: 'Rua A', numero: '', bairro: 'Centro' };
  // The empty number is dropped like a missing one, so no double comma appears.
  expect(detalharCliente(cliente).enderecoCompleto).toBe('Rua A, Centro');
});

it('tells the age in whole years once the year is known', () => {
  // Answers 34 for any date, so the null below comes from the missing year alone.
  const idade = () => ({ anos: 34, meses: 1, dias: 2 });
  expect(textoIdade({ dia: '05', mes: '03', ano: '1990' }, idade)).toBe('34 ano(s)');
  expect(textoIdade({ dia: '05', mes: '03', ano: null }, idade)).toBeNull();
  // "1990-02-31" is still put together; only the calculation's null years reject it.
  const invalida = () => ({ anos: null, meses: null, dias: null });
  expect(textoIdade({ dia: '31', mes: '02', ano: '1990' }, invalida)).toBeNull();
});

it('asks before a phone changes, unless it is the same', () => {
  // The brackets reveal which numbers went through the formatter; a missing phone stays ''.
  const formatar = (telefone: string) => `<${telefone}>`;
  const cliente = { usuario: 'a', nome: 'Ana' };
  expect(
    conferirTrocaTelefone({ ...cliente, telefone: null, telefoneNovo: '+551' }, formatar),
  ).toEqual({
    pergunta:
      "Você tem certeza que deseja atualizar o telefone do cliente Ana, de '' para '<+551>'?",
  });
  expect(
    conferirTrocaTelefone({ ...cliente, telefone: '+551', telefoneNovo: '+551' }, formatar),
  ).toHaveProperty('recusa');
});

// Refusal needs both: the file moves, and the owner's id is the new phone. 'bia' is no phone, so
// no file is in the way.
it.each([
  ['a file that would have to move there', '+552', true, 'recusa'],
  ['who has the app, and a file of his own', '+552', false, 'pergunta'],
  ['another client who has the app', 'bia', true, 'pergunta'],
])('a phone that somebody else has is refused or asked about: %s', (_, valor, muda, resposta) => {
  const troca = { usuario: '+551', nome: 'Ana', telefone: '+551', telefoneNovo: '+552' };
  const conferida = conferirTrocaTelefone(troca, String, { valor, label: 'Bia' }, muda);
  expect(conferida).toEqual({
    [resposta]: expect.stringMatching(/^Este telefone já está no cadastro de Bia[.!]/),
  });
});

it('keeps clients with a record since the day chosen, that day included', () => {
  // February has no 31st, so three months back ends on the 28th.
  const [todos, tres, seis] = opcoesRegistrosRecentes('2026-05-31').map(({ valor }) => valor);
  expect([todos, tres, seis]).toEqual([null, '2026-02-28', '2025-11-30']);
  // A client without any record counts as '', which sorts before every day.
  const clientes = ['2026-02-28', '2026-02-27', null].map((dataUltimoRegistro, i) => ({
    valor: String(i),
    label: '',
    extras: { dataUltimoRegistro },
  }));
  expect(comRegistroDesde(clientes, tres).map(({ valor }) => valor)).toEqual(['0']);
  expect(comRegistroDesde(clientes, todos)).toBe(clientes);
});
