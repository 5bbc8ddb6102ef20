import type { ValidationErrors } from '@angular/forms';

// eslint-disable-next-line @typescript-eslint/no-explicit-any -- each validator has details of its own
type Detalhes = any;

/** A fraction is mostly money. */
const numero = (valor: unknown): string =>
  Number(valor).toLocaleString('pt-BR', {
    minimumFractionDigits: Number.isInteger(Number(valor)) ? 0 : 2,
  });

export const OBRIGATORIO = 'Campo Obrigatório!';

const MENSAGENS: Record<string, string | ((detalhes: Detalhes) => string)> = {
  required: OBRIGATORIO,
  obrigatorio: 'Campo Obrigatório, espaços em branco não são considerados!',
  minlength: (d) => `Informe no mínimo ${d.requiredLength} caractéres!`,
  maxlength: (d) => `Informe no máximo ${d.requiredLength} caractéres!`,
  min: (d) => `Valor mínimo permitido não deve ser inferior a ${numero(d.min)}!`,
  max: (d) => `Valor máximo permitido não deve ser superior a ${numero(d.max)}!`,
  pattern: (d) => `Informe um valor válido para a seguinte expressão regular ${d.requiredPattern}!`,
  email: 'E-mail inválido!',
  cep: 'CEP incompleto!',
  placa: 'Placa inválida!',
  cpf: 'CPF inválido!',
  cnpj: 'CNPJ inválido!',
  telefone: 'Número de telefone incompleto!',
  celular:
    'Celular incompleto, não esqueça do código de área e do nono dígito, ex: (00) 00000-0000!',
  diaMes: (d) =>
    d.diferente
      ? `Data inválida, data informada ${d.valor} seria interpretada como ${d.diferente}!`
      : 'Data incompleta, ex: 00/00!',
  horasMinutos: (d) =>
    d.diferente
      ? `Horário inválido, horário informado ${d.valor} seria interpretado como ${d.diferente}!`
      : 'Horário incompleto, ex: 00:00!',
  digitado: (aviso) => aviso,
  dataHora: 'Informe a data e o horário!',
  senhasIguais: 'Senhas diferentes!',
  customizado: (d) => d.mensagem || VALOR_INVALIDO,
};

const VALOR_INVALIDO = 'Valor inválido!';

/** The text of one error, from its key and its details. */
export function formatMsg(chave: string, detalhes: Detalhes): string {
  const mensagem = Object.hasOwn(MENSAGENS, chave) ? MENSAGENS[chave] : VALOR_INVALIDO;
  return typeof mensagem === 'string' ? mensagem : mensagem(detalhes ?? {});
}

/** The texts of all errors of a control, a line each. One that asks for what is missing in its own words stands alone. */
export const formatObjToMsg = (erros: ValidationErrors): string =>
  Object.entries(erros)
    .filter(([chave]) => chave !== 'required' || !erros['customizado'])
    .map(([chave, detalhes]) => formatMsg(chave, detalhes))
    .join('\n');
