import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { BancoDadosService } from '../core/data/banco-dados.service';
import { onde, ondeUmDe } from '../core/data/query';
import { comLoading } from '../core/dialogs/com-loading';
import { ModaisService } from '../core/dialogs/modais.service';
import { SITUACOES_CANCELADAS } from '../core/enums/agendamento';
import { AgendasService } from '../core/establishment/agendas.service';
import { EstabelecimentosService } from '../core/establishment/estabelecimentos.service';
import { diaMes } from '../core/format/dates';
import { comLimite } from '../core/utils/com-limite';
import type { Agendamento } from '../scheduling/agendamento.model';
import { colecaoAgendamentos } from '../scheduling/agendamentos.rules';
import { type Periodo, tempoDaVisita } from '../scheduling/dia-agenda.rules';
import { comEtapasNoInicio } from '../scheduling/etapas.rules';

/** A visit of one client, or of several. */
type Visita = Pick<Agendamento, 'estabelecimento'> &
  Partial<
    Pick<Agendamento, 'data' | 'inicio' | 'duracao' | 'agendas' | 'servicos' | 'etapas' | 'cliente'>
  > & { usuario?: string | string[] | null };

/** How many visits an agenda, or a service, takes at once, by their ids. */
type Lugares = Record<string, number | null | undefined>;

/** Who has no connection learns it from the saving itself. */
const ESPERA = 5_000;

/**
 * Who makes many visits at once does not see the days on which they will stand. The free times say nothing of days that
 * are not open yet, where series stand already: so the visits themselves are looked at.
 */
@Injectable({ providedIn: 'root' })
export class ConflitosHorarios {
  private readonly agendas = inject(AgendasService);
  private readonly bancoDados = inject(BancoDadosService);
  private readonly estabelecimentos = inject(EstabelecimentosService);
  private readonly modais = inject(ModaisService);
  private readonly comLoading = comLoading();

  /**
   * Asks whether to save them, and says which of their times another client has.
   *
   * @param visitas like those that they repeat, but for their times
   */
  async confirmar(pergunta: string, visitas: readonly Visita[]): Promise<boolean | null> {
    const aviso = await this.obterAviso(visitas);
    return aviso === null ? null : this.modais.confirmacao(pergunta + aviso);
  }

  /** Which of their times another client has, to follow a question; empty when nobody has, or nobody can tell. */
  async obterAviso(visitas: readonly Visita[]): Promise<string | null> {
    if (!visitas.length) return '';
    const novas = visitas.map(comEtapasNoInicio);
    const ocupadas = await this.comLoading('Conferindo horários...', () =>
      comLimite(this.procurar(novas), ESPERA, []),
    );
    return ocupadas && avisoOcupadas(ocupadas);
  }

  private async procurar(novas: readonly Visita[]): Promise<Visita[]> {
    const [{ estabelecimento }] = novas;
    const agendas = distintos(novas.flatMap((nova) => nova.agendas ?? []));
    const servicos = distintos(novas.flatMap((nova) => nova.servicos ?? []));
    const [visitas, daAgenda, doServico] = await Promise.all([
      Promise.all(agendas.map((agenda) => this.lerVisitas(estabelecimento, agenda, novas))),
      Promise.all(agendas.map((id) => firstValueFrom(this.agendas.obterAgenda(id)))),
      Promise.all(
        servicos.map((id) =>
          firstValueFrom(this.estabelecimentos.obterServico(estabelecimento, id)),
        ),
      ),
    ]);
    const lugares: Lugares = Object.fromEntries([
      ...daAgenda.map((agenda, i) => [agendas[i], agenda?.atendimentosParalelos]),
      ...doServico.map((servico, i) => [servicos[i], servico?.atendimentosSimultaneos]),
    ]);
    return novas.filter((nova) =>
      agendas.some(
        (agenda, i) =>
          nova.agendas?.includes(agenda) && semLugar(nova, agenda, visitas[i], lugares),
      ),
    );
  }

  private async lerVisitas(
    estabelecimento: string,
    agenda: string,
    novas: readonly Visita[],
  ): Promise<Agendamento[]> {
    const datas = distintos(novas.map(({ data }) => data!));
    const listas = ondeUmDe('data', datas).map((nasDatas) =>
      firstValueFrom(
        this.bancoDados.obterDocs<Agendamento>(
          colecaoAgendamentos(estabelecimento),
          [nasDatas, onde('agendas', 'array-contains', agenda)],
          false,
        ),
      ),
    );
    return (await Promise.all(listas)).flatMap((lista) => lista ?? []);
  }
}

function avisoOcupadas(ocupadas: readonly Visita[]): string {
  const horarios = distintos(
    ocupadas.map(({ data, inicio }) => `${diaMes(data!)}\u00a0às\u00a0${inicio}`),
  );
  return horarios.length ? `\n\nJá ocupado por outro cliente: ${horarios.join(', ')}!` : '';
}

function semLugar(
  nova: Visita,
  agenda: string,
  visitas: readonly Agendamento[],
  lugares: Lugares,
): boolean {
  const proprios = clientes(nova);
  const outras = visitas.filter(
    (visita) =>
      visita.data === nova.data &&
      !SITUACOES_CANCELADAS.includes(visita.situacao) &&
      !clientes(visita).some((cliente) => proprios.includes(cliente)) &&
      seCruzam(tempoDaVisita(visita, agenda), tempoDaVisita(nova, agenda)),
  );
  const servico = nova.servicos?.join() ?? '';
  // Only who begins together shares a service.
  const turma = outras.every((um) => um.inicio === nova.inicio && um.servicos.join() === servico);
  return outras.length >= Math.max(lugares[agenda] ?? 1, (turma && lugares[servico]) || 1);
}

const clientes = ({ usuario, cliente }: Visita): string[] =>
  [usuario || cliente?.nome || []].flat();

const seCruzam = (a: readonly Periodo[], b: readonly Periodo[]) =>
  a.some((um) => b.some((outro) => um.inicio < outro.termino && outro.inicio < um.termino));

const distintos = (textos: readonly string[]) => [...new Set(textos)];
