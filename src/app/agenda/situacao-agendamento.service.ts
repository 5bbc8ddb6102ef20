/*
 * Lets a person pick a new situation for a booking and saves it after up to two questions. The
 * booking passed in is what the screen showed; it is read again after the choice, since it may
 * have changed while the list was open. The first question is about such a change, the second
 * about a time that is no longer free. A "no" to either ends the call with nothing written.
 */
import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { ModaisService } from '../core/dialogs/modais.service';
import { ConflitosHorarios } from '../agenda-tools/conflitos-horarios';
import {
  OpcoesSituacoesAgendamento,
  SITUACOES_CANCELADAS,
  type SituacoesAgendamento,
} from '../core/enums/agendamento';
import { PermissoesProfissional } from '../core/enums/profissional';
import { EstabelecimentosService } from '../core/establishment/estabelecimentos.service';
import { ProfissionaisService } from '../core/establishment/profissionais.service';
import { HojeService } from '../core/time/hoje.service';
import type { Agendamento } from '../scheduling/agendamento.model';
import { AgendamentosService } from '../scheduling/agendamentos.service';
import { EnvioAgendamentoService } from './envio-agendamento.service';
import { escolherSituacao } from './modals';

/** Changes how a booking stands: confirmed, done, cancelled. */
@Injectable({ providedIn: 'root' })
export class SituacaoAgendamentoService {
  private readonly agendamentos = inject(AgendamentosService);
  private readonly conflitos = inject(ConflitosHorarios);
  private readonly envio = inject(EnvioAgendamentoService);
  private readonly estabelecimentos = inject(EstabelecimentosService);
  private readonly hoje = inject(HojeService);
  private readonly modais = inject(ModaisService);
  private readonly profissionais = inject(ProfissionaisService);

  async atualizarSituacao(evento: Event, agendamento: Agendamento): Promise<void> {
    const { id, estabelecimento, agendas, situacao } = agendamento;
    const [config, pode] = await Promise.all([
      firstValueFrom(this.estabelecimentos.obterEstabelecimento(estabelecimento)),
      firstValueFrom(
        this.profissionais.possuiPermissaoAgendamento(
          PermissoesProfissional.agendaPodeAtualizarSituacaoHorarios,
          agendas,
        ),
      ),
    ]);
    // Without the permission just the present situation is offered, and picking it ends at the
    // check below. With it, an establishment that has set no list of its own gets the full one.
    const oferecidas = pode ? config?.situacoesUtilizadas : [situacao];
    const nova = await escolherSituacao(this.modais, evento, {
      situacao,
      situacoes: oferecidas
        ? oferecidas.flatMap((uma) => OpcoesSituacoesAgendamento.filter((op) => op.valor === uma))
        : OpcoesSituacoesAgendamento,
      situacoesCobranca: config?.situacoesCobranca,
    });
    if (!nova || nova === situacao) return;
    // While the list was open the client may have cancelled, and somebody else taken the time.
    const atual = await firstValueFrom(this.agendamentos.obterAgendamento(estabelecimento, id));
    // Seen as "Aguardando Confirmação", now "Cancelado", picked "Confirmado": that asks. If the
    // stored one is "Confirmado" already, there is nothing to overrule and no question.
    const mudou = atual && atual.situacao !== situacao && atual.situacao !== nova;
    if (mudou && !(await this.modais.confirmacao(perguntaSituacao(atual.situacao, nova)))) return;
    // The fresh booking goes first, so that a cancellation made while the list was open counts
    // here too.
    if (!(await this.horarioLivre(atual ?? agendamento, nova))) return;
    await this.envio.mudar(agendamento, `A situação "${nova}" não foi salva.`, () =>
      this.agendamentos.atualizarSituacaoAgendamento(estabelecimento, id, nova),
    );
  }

  /** Since a booking was cancelled, somebody else may have taken its time: then the person decides. */
  private async horarioLivre(
    agendamento: Agendamento,
    nova: SituacoesAgendamento,
  ): Promise<boolean | null> {
    // True just for the way back from a cancelled situation to one that is not; other changes take
    // no new time.
    const volta =
      SITUACOES_CANCELADAS.includes(agendamento.situacao) && !SITUACOES_CANCELADAS.includes(nova);
    // Days compare as text, which works for "yyyy-MM-dd". Today is still checked, earlier days are
    // not.
    if (!volta || agendamento.data < this.hoje.hoje()) return true;
    const aviso = await this.conflitos.obterAviso([agendamento]);
    // A text is put to the person below the question. An empty one means that the time is free; a
    // missing one gives false, and nothing is saved.
    return aviso ? this.modais.confirmacao(perguntaOcupado(nova) + aviso) : aviso === '';
  }
}

const perguntaOcupado = (nova: string): string => `Alterar a situação para "${nova}"?`;

const perguntaSituacao = (atual: string, nova: string): string =>
  `A situação acabou de ser alterada para "${atual}". Deseja alterar para "${nova}" mesmo assim?`;
