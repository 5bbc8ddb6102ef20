/*
 * Checks the validators by the message a user would read, not by the shape of their error objects.
 * `erro` runs a validator on a bare value and passes its errors through `formatObjToMsg`, so a
 * case covers both the rule and its text. A table covers the rules that need a value alone; the
 * comparison of two times and the expiry of a card have tests of their own. The last test feeds
 * the formatter directly.
 */
import { formatObjToMsg } from './error-messages';
import { Validadores } from './validadores';

/** The text that the user would read under the field; null when the value is accepted. */
const relogio = { obterHorarioAtual: () => new Date(2030, 2, 31, 23) };
/**
 * `validadeCartao` is a factory that needs a clock, so it is replaced by the validator it makes
 * with the fixed one. `depoisDe` is still a factory here and is therefore not called through
 * `erro`.
 */
const validadores = { ...Validadores, validadeCartao: Validadores.validadeCartao(relogio) };

const erro = (validador: keyof typeof Validadores, value: unknown) => {
  // The validators read nothing but `value`, so a plain object can take the place of a control.
  const erros = validadores[validador]({ value });
  return erros && formatObjToMsg(erros);
};

describe('Validadores', () => {
  // Each row holds a validator, values it accepts, and refused values with their text. Suggested
  // dates and times come from overflow: 31/02 is counted in the leap year 2000, whose February has
  // 29 days, and lands on 02/03; month 00 is the December before; 10:75 is 675 minutes, so 11:15.
  // A card holder's name may hold eleven digits but not thirteen or more.
  it.each<[keyof typeof Validadores, unknown[], [unknown, string][]]>([
    [
      'obrigatorio',
      ['Ana', ' Ana '],
      [
        ['   ', 'Campo Obrigatório, espaços em branco não são considerados!'],
        [null, 'Campo Obrigatório, espaços em branco não são considerados!'],
        [5, 'Campo Obrigatório, espaços em branco não são considerados!'],
      ],
    ],
    [
      'cep',
      [null, '', '01310-100'],
      [
        ['01310', 'CEP incompleto!'],
        ['abc', 'CEP incompleto!'],
      ],
    ],
    ['placa', ['', 'ABC-1234', 'abc1d23'], [['AB-1234', 'Placa inválida!']]],
    ['cor', [null, '', '#cfe', 'teal', 'rgb(0 0 0)'], [['verde', 'Cor inválida, ex: #1f4b6e!']]],
    [
      'cpf',
      [null, '529.982.247-25', '529.982.247/25'],
      [
        ['529.982.247-26', 'CPF inválido!'],
        ['111.111.111-11', 'CPF inválido!'],
      ],
    ],
    [
      'cnpj',
      ['', '11.222.333/0001-81', '12.ABC.345/01DE-35'],
      [['11.222.333/0001-80', 'CNPJ inválido!']],
    ],
    [
      'cnpjcpf',
      ['52998224725', '11222333000181'],
      [
        ['52998224726', 'CPF inválido!'],
        ['11222333000180', 'CNPJ inválido!'],
      ],
    ],
    [
      'telefone',
      [null, 'sem', '(11) 3333-4444', '(11) 93333-4444'],
      [['(11) 3333', 'Número de telefone incompleto!']],
    ],
    [
      'celular',
      ['+5511933334444', '(11) 93333-4444', ''],
      [
        [
          '(11) 3333-4444',
          'Celular incompleto, não esqueça do código de área e do nono dígito, ex: (00) 00000-0000!',
        ],
      ],
    ],
    [
      'diaMes',
      ['', '29/02', '31/12'],
      [
        ['31/02', 'Data inválida, data informada 31/02 seria interpretada como 02/03!'],
        ['10/00', 'Data inválida, data informada 10/00 seria interpretada como 10/12!'],
        ['3/02', 'Data incompleta, ex: 00/00!'],
      ],
    ],
    [
      'mesAno',
      ['', '03/29'],
      [
        ['3/29', 'Mês/Ano incompleto, ex: 03/29!'],
        ['13/29', 'Mês/Ano inválido!'],
      ],
    ],
    [
      'data',
      ['', '29/02/2028', '10/01/1990', '31/12/0099'],
      [
        ['29/02/2027', 'Data inválida!'],
        ['10/01/90', 'Data incompleta, ex: 10/01/1990!'],
      ],
    ],
    [
      'duracao',
      ['', '00:05'],
      [
        ['00:00', 'A duração deve ser maior que 00:00!'],
        ['9:00', 'Horário incompleto, ex: 00:00!'],
      ],
    ],
    [
      'horasMinutos',
      ['', '00:00', '23:59'],
      [
        ['10:75', 'Horário inválido, horário informado 10:75 seria interpretado como 11:15!'],
        ['24:00', 'Horário inválido, horário informado 24:00 seria interpretado como 00:00!'],
        ['9:00', 'Horário incompleto, ex: 00:00!'],
      ],
    ],
    [
      'cartao',
      ['', '4111 1111 1111 1111'],
      [
        ['4111 1111 1111 1112', 'Cartão inválido ou incompleto!'],
        ['4111', 'Cartão inválido ou incompleto!'],
      ],
    ],
    ['cvv', ['', '123'], [['12', 'CVV inválido ou incompleto!']]],
    ['nomeCompleto', ['', 'Ana  Lima'], [['Ana ', 'Informe o Nome Completo!']]],
    [
      'titularCartao',
      ['', 'LOJA 24 HORAS', 'ANA LIMA 12345678909'],
      [
        ['ANA', 'Informe o Nome Completo!'],
        ['ANA 4111 1111 1111 1111', 'Informe somente o nome, sem o número do cartão!'],
      ],
    ],
  ])('%s', (validador, aceitos, recusados) => {
    // The value goes along as the message, since one test runs through several and a failure would
    // not tell which.
    for (const valor of aceitos) expect(erro(validador, valor), String(valor)).toBeNull();
    for (const [valor, texto] of recusados) expect(erro(validador, valor)).toBe(texto);
  });

  // Times compare as text, which works because they have two digits on both sides. An equal end is
  // refused, "00:00" passes as the midnight that closes the day, and an empty side leaves nothing
  // to compare.
  it.each([
    ['09:00', '09:30', true],
    ['09:00', '09:00', false],
    ['13:00', '12:00', false],
    ['18:00', '00:00', true],
    ['18:00', '', true],
    ['', '12:00', true],
  ])('from %s to %s: %s', (inicio, termino, certo) => {
    // The start is given first and returns the validator for the end; `!` turns its null, meaning
    // accepted, into true.
    expect(!Validadores.depoisDe({ value: inicio })({ value: termino })).toBe(certo);
  });

  it('accepts a card until the end of its month', () => {
    // The clock stands in the last hour of March 2030. Counted in months, card and clock both give
    // 2030 * 12 + 3 = 24363, and equal is still valid; 02/30 gives 24362 and has expired.
    expect(erro('validadeCartao', '03/30')).toBeNull();
    expect(erro('validadeCartao', '02/30')).toBe('Validade do cartão VENCIDA ou INVÁLIDA!');
    // Month 13 would count as later than today, so it is the range check that refuses it.
    expect(erro('validadeCartao', '13/30')).toBe('Validade do cartão VENCIDA ou INVÁLIDA!');
    // The form of the text is checked before the date, so a single-digit month gets the message
    // about digits.
    expect(erro('validadeCartao', '3/30')).toBe(
      'Informe o MÊS/ANO de validade do cartão com 2 casas decimais!',
    );
  });

  it('gives every error a line, and an unknown one a general text', () => {
    // The lines follow the order of the keys, and details such as the required length go into the
    // text.
    expect(formatObjToMsg({ minlength: { requiredLength: 5 }, cpf: {}, outro: true })).toBe(
      'Informe no mínimo 5 caractéres!\nCPF inválido!\nValor inválido!',
    );
    // A custom error without a message falls back to the general text. So does `toString`, a name
    // that plain objects inherit: a careless lookup by name would find a function there.
    expect(formatObjToMsg({ customizado: {}, toString: true })).toBe(
      'Valor inválido!\nValor inválido!',
    );
  });
});
