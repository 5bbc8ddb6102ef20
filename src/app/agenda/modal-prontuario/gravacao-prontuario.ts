import { inject, Injectable } from '@angular/core';
import type { Prontuario } from '../../clients/prontuario.model';
import { ProntuariosService } from '../../clients/prontuarios.service';
import { SituacoesAgendamento } from '../../core/enums/agendamento';
import { FormatarDados } from '../../core/format/formatar-dados';
import { I18N } from '../../core/tokens';
import type { Agendamento } from '../../scheduling/agendamento.model';
import { inicioVisita } from '../../scheduling/agendamentos.rules';
import { AgendamentosService } from '../../scheduling/agendamentos.service';
import { foiRealizado, type ProntuarioEditado } from './prontuario.rules';

/** Stores or deletes the record of a booking, and the same for others of its group: all of them or none. */
@Injectable()
export class GravacaoProntuario {
  private readonly agendamentos = inject(AgendamentosService);
  private readonly formatar = inject(FormatarDados);
  private readonly i18n = inject(I18N);
  private readonly prontuarios = inject(ProntuariosService);

  /**
   * @param guardado the first one, as it is stored by now
   * @param agendamento what is written about has taken place: it is done by that
   */
  async salvar(
    prontuarios: ProntuarioEditado[],
    guardado: Prontuario | null | undefined,
    agendamento: Agendamento | null | undefined,
    aoAvancar: (feitos: number, total: number) => void,
  ): Promise<unknown> {
    const realizado = agendamento && this.realizado(agendamento);
    if (prontuarios.length > 1) {
      const outras = realizado ? [this.agendamentos.paraSalvarSituacao(realizado)] : [];
      return this.prontuarios.salvarProntuarios(prontuarios, outras, aoAvancar);
    }
    const salvo = await this.prontuarios.salvarProntuario(prontuarios[0], guardado);
    return salvo && realizado ? this.agendamentos.salvarAgendamento(realizado) : salvo;
  }

  excluir(
    prontuarios: ProntuarioEditado[],
    guardado: Prontuario | null | undefined,
  ): Promise<unknown> {
    return prontuarios.length > 1
      ? this.prontuarios.excluirProntuarios(prontuarios.map(({ id }) => id))
      : this.prontuarios.excluirProntuario(prontuarios[0].id, guardado);
  }

  private realizado({ id, estabelecimento, situacao, ...visita }: Agendamento) {
    const inicio = this.formatar.anyToDate(inicioVisita(visita));
    return foiRealizado(situacao, inicio, this.i18n.obterHorarioAtual())
      ? { id, estabelecimento, situacao: SituacoesAgendamento.Realizado }
      : null;
  }
}
