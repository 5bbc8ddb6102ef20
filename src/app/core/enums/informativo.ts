import type { Opcao } from '../utils/opcao.model';

/** Input types of a fill-in field. */
export const OpcoesTiposCampo: Opcao<string>[] = [
  { valor: 'texto', label: 'Texto (Longo)' },
  { valor: 'texto-simples', label: 'Texto (Curto)' },
  { valor: 'inteiro-sf', label: 'Numérico' },
  { valor: 'telefone', label: 'Telefone' },
  { valor: 'email', label: 'E-mail' },
  { valor: 'endereco', label: 'Endereço / Localização' },
  { valor: 'cpf', label: 'CPF' },
  { valor: 'cnpj', label: 'CNPJ' },
  { valor: 'cpfcnpj', label: 'CPF / CNPJ' },
  { valor: 'cep', label: 'CEP' },
];

/** Fields of the client's file that a fill-in field can be bound to, with the input type that this implies. */
export const OpcoesCamposCadastro: Opcao<string, { tipo: string }>[] = [
  { valor: 'email', label: 'E-mail', extras: { tipo: 'email' } },
  { valor: 'telefone2', label: 'Telefone', extras: { tipo: 'telefone' } },
  { valor: 'profissao', label: 'Profissão', extras: { tipo: 'texto-simples' } },
  { valor: 'cpf', label: 'CPF', extras: { tipo: 'cpf' } },
  // As a number it would lose its leading zeros.
  { valor: 'rg', label: 'RG', extras: { tipo: 'texto-simples' } },
  { valor: 'cnpj', label: 'CNPJ', extras: { tipo: 'cnpj' } },
  {
    valor: 'localizacao',
    label: 'Endereço / Localização (p/ delivery)',
    extras: { tipo: 'endereco' },
  },
  { valor: 'endereco', label: 'Endereço', extras: { tipo: 'texto-simples' } },
  { valor: 'numero', label: 'Número (Endereço)', extras: { tipo: 'texto-simples' } },
  { valor: 'complemento', label: 'Complemento (Endereço)', extras: { tipo: 'texto-simples' } },
  { valor: 'bairro', label: 'Bairro', extras: { tipo: 'texto-simples' } },
  { valor: 'cidade', label: 'Cidade', extras: { tipo: 'texto-simples' } },
  { valor: 'cep', label: 'CEP', extras: { tipo: 'cep' } },
];
