import type { OpcaoAgenda } from '../core/establishment/agenda.model';
import type { OpcaoServico } from '../core/establishment/servico.model';
import { minutosDoHorario } from '../core/format/durations';
import type { ServicoEscolhido } from './horario.model';

/** The service as the booking holds it: with who does it, and that agenda's picture. */
export function criarEscolha(servico: OpcaoServico, agenda: OpcaoAgenda): ServicoEscolhido {
  return {
    ...servico,
    avatar: agenda.avatar,
    extras: { ...servico.extras, agenda: agenda.valor as string, nomeAgenda: agenda.label },
  };
}

/** A number is not parted from its unit. */
const JUNTO = '\u00a0';

/** Who does it, and how long it takes the client: "Ana · 1 h 30 min". */
export function detalhesEscolha({ extras }: ServicoEscolhido): string {
  const duracao = extras?.duracaoCliente || extras?.duracao;
  const minutos = duracao ? minutosDoHorario(duracao) : 0;
  const horas = Math.floor(minutos / 60);
  const tempo = [horas && `${horas}${JUNTO}h`, minutos % 60 && `${minutos % 60}${JUNTO}min`];
  return [extras?.nomeAgenda, tempo.filter(Boolean).join(' ')].filter(Boolean).join(' · ');
}

/**
 * The list with one more service, or with `editado` replaced in its place. Every service stands in it once.
 */
export function comServico(
  atuais: ServicoEscolhido[] | null,
  novo: ServicoEscolhido,
  editado?: ServicoEscolhido | null,
): ServicoEscolhido[] {
  const lista = atuais ?? [];
  const trocados = editado
    ? lista.map((um) => (um.valor === editado.valor ? novo : um))
    : [...lista.filter(({ valor }) => valor !== novo.valor), novo];
  return trocados.filter(({ valor }, i) => trocados.findIndex((um) => um.valor === valor) === i);
}
