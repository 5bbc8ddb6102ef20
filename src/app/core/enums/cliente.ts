/*
 * Choices around a client: registration, message delivery, marital status and sex. Texts serve as
 * values, with a union type under the same name as the constants; registration is a plain boolean
 * and so lists its options by hand.
 */
import type { Opcao } from '../utils/opcao.model';
import { opcoesEnum } from './opcoes-enum';

export const opcoesCadastroCliente: Opcao<boolean>[] = [
  { valor: true, label: 'Cliente Cadastrado' },
  { valor: false, label: 'Não Cadastrado' },
];

/** Delivery of a chat message. */
export const StatusMensagem = {
  Enviando: 'Enviando',
  Enviada: 'Enviada',
  Lida: 'Lida',
} as const;
export type StatusMensagem = (typeof StatusMensagem)[keyof typeof StatusMensagem];

export const EstadoCivil = {
  Solteiro: 'Solteiro',
  Casado: 'Casado',
  UniaoEstavel: 'União Estável',
  Viuvo: 'Viúvo',
  Separado: 'Separado',
  Divorciado: 'Divorciado',
} as const;
export type EstadoCivil = (typeof EstadoCivil)[keyof typeof EstadoCivil];

export const OpcoesEstadoCivil = opcoesEnum(EstadoCivil);

/**
 * Key and value differ for the last one: Sexo.Outro is "Prefiro não informar".
 */
export const Sexo = {
  Masculino: 'Masculino',
  Feminino: 'Feminino',
  Outro: 'Prefiro não informar',
} as const;
export type Sexo = (typeof Sexo)[keyof typeof Sexo];

export const OpcoesSexo = opcoesEnum(Sexo);
