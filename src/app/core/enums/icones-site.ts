/*
 * Derives pictures, a type and options from one list of names. A new name needs a file called
 * after it in assets/icones.
 */
import { opcoesEnum } from './opcoes-enum';

const NOMES = [
  'agendamento',
  'aplicativo',
  'caixa',
  'chat',
  'delivery',
  'estrela',
  'etiqueta',
  'facebook',
  'faturamento',
  'fidelidade',
  'financeiro',
  'informacoes',
  'instagram',
  'mail',
  'medalha',
  'notificacoes',
  'phone',
  'whatsapp',
  'pin',
  'planos',
  'porcentagem',
  'prontuario',
  'vejamais',
] as const;

/** Icons that the content of the public site can show: name to picture. */
export const Icones = Object.fromEntries(
  NOMES.map((nome) => [nome, `assets/icones/${nome}.svg`]),
) as Readonly<Record<(typeof NOMES)[number], string>>;

/**
 * Maps a name to itself, so "chat" is both key and value, with assets/icones/chat.svg as its
 * picture.
 */
export const OpcoesIcones = opcoesEnum(Object.fromEntries(NOMES.map((nome) => [nome, nome])), {
  avatares: Icones,
});
