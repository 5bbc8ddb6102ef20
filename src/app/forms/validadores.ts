import type { AbstractControl, ValidationErrors } from '@angular/forms';
import { isValidCnpj, isValidCpf, isValidCreditCard } from '@brazilian-utils/brazilian-utils';
import type { I18n } from '../core/time/i18n';

type Controle = Pick<AbstractControl, 'value'>;
type Resultado = ValidationErrors | null;

const digitos = (valor: unknown): string => String(valor ?? '').replace(/\D/g, '');
const vazio = (valor: unknown): boolean => valor === null || valor === undefined || valor === '';
const customizado = (mensagem: string): Resultado => ({ customizado: { mensagem } });
const doisDigitos = (numero: number): string => String(numero).padStart(2, '0');

/** The pieces of a text of digits, two by two (the year of a full date has four). */
const partes = (texto: string): number[] => [
  Number(texto.slice(0, 2)),
  Number(texto.slice(2, 4)),
  Number(texto.slice(4)),
];

/**
 * The system's own validators. All but `obrigatorio` accept an empty value: a field that must be filled also carries
 * the form library's `required`.
 */
export const Validadores = {
  obrigatorio({ value }: Controle): Resultado {
    const texto = typeof value === 'string' ? value.trim() : null;
    return texto ? null : { obrigatorio: { value: texto } };
  },

  cep({ value }: Controle): Resultado {
    return vazio(value) || digitos(value).length === 8 ? null : { cep: { value } };
  },

  placa({ value }: Controle): Resultado {
    return vazio(value) || /[a-z]{3}-?\d[a-z\d]\d{2}/i.test(value) ? null : { placa: { value } };
  },

  cor({ value }: Controle): Resultado {
    const cor = String(value ?? '').trim();
    return !cor || CSS.supports('color', cor) ? null : customizado('Cor inválida, ex: #1f4b6e!');
  },

  cpf({ value }: Controle): Resultado {
    return vazio(value) || isValidCpf(digitos(value)) ? null : { cpf: { value } };
  },

  /** Since July 2026 a CNPJ may hold letters. */
  cnpj({ value }: Controle): Resultado {
    const caracteres = String(value ?? '').replace(/[^\da-z]/gi, '');
    return vazio(value) || isValidCnpj(caracteres, { version: 2 }) ? null : { cnpj: { value } };
  },

  cnpjcpf(controle: Controle): Resultado {
    const caracteres = String(controle.value ?? '').replace(/[^\da-z]/gi, '');
    return caracteres.length > 11 ? Validadores.cnpj(controle) : Validadores.cpf(controle);
  },

  telefone({ value }: Controle): Resultado {
    const numero = digitos(value);
    return [0, 10, 11].includes(numero.length) ? null : { telefone: { value: numero } };
  },

  celular({ value }: Controle): Resultado {
    const numero = digitos(String(value ?? '').replace(/^\+55/, ''));
    return [0, 11].includes(numero.length) ? null : { celular: { value: numero } };
  },

  diaMes({ value: valor }: Controle): Resultado {
    const texto = digitos(valor);
    if (!texto) return null;
    if (texto.length !== 4) return { diaMes: { valor } };
    const [dia, mes] = partes(texto);
    // In a leap year, so that 29/02 is a day; what lies beyond a month's end runs on into the next.
    const lido = new Date(Date.UTC(2000, mes - 1, dia));
    const diferente = `${doisDigitos(lido.getUTCDate())}/${doisDigitos(lido.getUTCMonth() + 1)}`;
    return digitos(diferente) === texto ? null : { diaMes: { valor, diferente } };
  },

  mesAno({ value }: Controle): Resultado {
    const texto = digitos(value);
    if (!texto) return null;
    if (texto.length !== 4) return customizado('Mês/Ano incompleto, ex: 03/29!');
    const [mes] = partes(texto);
    return mes >= 1 && mes <= 12 ? null : customizado('Mês/Ano inválido!');
  },

  data({ value }: Controle): Resultado {
    const texto = digitos(value);
    if (!texto) return null;
    if (texto.length !== 8) return customizado('Data incompleta, ex: 10/01/1990!');
    const [dia, mes, ano] = partes(texto);
    const lida = new Date(Date.UTC(2000, mes - 1, dia));
    lida.setUTCFullYear(ano, mes - 1, dia);
    const existe = lida.getUTCDate() === dia && lida.getUTCMonth() === mes - 1;
    return existe ? null : customizado('Data inválida!');
  },

  horasMinutos({ value: valor }: Controle): Resultado {
    const texto = digitos(valor);
    if (!texto) return null;
    if (texto.length !== 4) return { horasMinutos: { valor } };
    const [horas, minutos] = partes(texto);
    const total = horas * 60 + minutos;
    const diferente = `${doisDigitos(Math.floor(total / 60) % 24)}:${doisDigitos(total % 60)}`;
    return digitos(diferente) === texto ? null : { horasMinutos: { valor, diferente } };
  },

  /** What takes no time would leave the agenda free, or without a single time. */
  duracao(controle: Controle): Resultado {
    return controle.value === '00:00'
      ? customizado('A duração deve ser maior que 00:00!')
      : Validadores.horasMinutos(controle);
  },

  /** For an end on the day of the start, where "00:00" is midnight. To be checked again when the start changes. */
  depoisDe:
    (inicio: Controle) =>
    ({ value: termino }: Controle): Resultado =>
      vazio(inicio.value) || vazio(termino) || termino === '00:00' || termino > inicio.value
        ? null
        : customizado('O término deve ser depois do início!'),

  cartao({ value }: Controle): Resultado {
    const numero = digitos(value);
    return !numero || (numero.length === 16 && isValidCreditCard(numero))
      ? null
      : customizado('Cartão inválido ou incompleto!');
  },

  /** By the clock given, which is the app's: that of the device may be wrong. */
  validadeCartao:
    (relogio: Pick<I18n, 'obterHorarioAtual'>) =>
    ({ value }: Controle): Resultado => {
      if (vazio(value)) return null;
      const [mes = '', ano = '', ...resto] = String(value).split('/');
      if (mes.length !== 2 || ano.length !== 2 || resto.length) {
        return customizado('Informe o MÊS/ANO de validade do cartão com 2 casas decimais!');
      }
      const hoje = relogio.obterHorarioAtual();
      const ultimo = (2000 + Number(ano)) * 12 + Number(mes);
      const valida =
        Number(mes) >= 1 &&
        Number(mes) <= 12 &&
        ultimo >= hoje.getFullYear() * 12 + hoje.getMonth() + 1;
      return valida ? null : customizado('Validade do cartão VENCIDA ou INVÁLIDA!');
    },

  cvv({ value }: Controle): Resultado {
    return [0, 3].includes(digitos(value).length)
      ? null
      : customizado('CVV inválido ou incompleto!');
  },

  /** The name is kept as it is: no card number may hide in it. */
  titularCartao({ value }: Controle): Resultado {
    return /(\d[^a-z\d]*){13}/i.test(String(value ?? ''))
      ? customizado('Informe somente o nome, sem o número do cartão!')
      : Validadores.nomeCompleto({ value });
  },

  nomeCompleto({ value }: Controle): Resultado {
    const palavras = String(value ?? '')
      .split(' ')
      .filter(Boolean);
    return vazio(value) || palavras.length >= 2 ? null : customizado('Informe o Nome Completo!');
  },
};
