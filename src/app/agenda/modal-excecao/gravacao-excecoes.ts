import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { comLoading } from '../../core/dialogs/com-loading';
import { Conexao } from '../../core/data/conexao';
import { ModaisService } from '../../core/dialogs/modais.service';
import { FormatarDados } from '../../core/format/formatar-dados';
import { comLimite } from '../../core/utils/com-limite';
import type { ExcecaoAgenda } from '../../scheduling/agendamento.model';
import { HorariosAgendasService } from '../../scheduling/horarios-agendas.service';
import { aoLadoDasMovidas, trocariam } from './excecoes.rules';

/** For what is stored already; without an answer nobody can tell, and nothing is held up. */
const ESPERA_SERVIDOR = 5_000;
const ESPERA_APARELHO = 500;

/** Stores and deletes what an agenda opens or blocks. What would be replaced unnoticed is asked about first. */
@Injectable()
export class GravacaoExcecoes {
  private readonly conexao = inject(Conexao);
  private readonly horarios = inject(HorariosAgendasService);
  private readonly formatar = inject(FormatarDados);
  private readonly modais = inject(ModaisService);
  private readonly comLoading = comLoading();

  /**
   * Null when nothing was saved: the person knows why.
   *
   * @param atual the one being changed, as it was read
   */
  async salvar(
    estabelecimento: string,
    agenda: string,
    excecoes: ExcecaoAgenda[],
    atual?: ExcecaoAgenda,
  ): Promise<unknown> {
    const existentes = await comLimite(
      firstValueFrom(this.horarios.obterProximasExcecoesAgenda(estabelecimento, agenda)),
      this.conexao.online ? ESPERA_SERVIDOR : ESPERA_APARELHO,
      [],
    );
    const novas = aoLadoDasMovidas(excecoes, existentes, atual);
    const trocadas = trocariam(novas, existentes, atual);
    if (trocadas.length && !(await this.confirmarTroca(trocadas))) return null;
    return this.comLoading('Salvando...', (mudarMensagem) =>
      this.horarios.salvarExcecoesAgenda(estabelecimento, agenda, novas, !!atual, (feitas, total) =>
        mudarMensagem(`Salvando (${feitas} / ${total})...`),
      ),
    );
  }

  /** Null when it is still there. */
  async excluir(estabelecimento: string, agenda: string, id: string): Promise<true | null> {
    const confirmado = await this.modais.confirmacao(
      'Você tem certeza que deseja excluir este registro?',
    );
    if (!confirmado) return null;
    return this.comLoading('Excluindo...', () =>
      this.horarios.excluirExcecaoAgenda(estabelecimento, agenda, id),
    );
  }

  private async confirmarTroca(trocadas: ExcecaoAgenda[]): Promise<boolean> {
    const quais = trocadas.map(
      ({ data, inicio, termino, disponivel }) =>
        `${this.formatar.formatarData(data, 'EEE - dd/MMM')}: ${inicio} - ${termino} (${disponivel ? 'Disponibilizado' : 'Indisponibilizado'})`,
    );
    return !!(await this.modais.confirmacao(
      `Estes horários serão substituídos:\n${quais.join('\n')}\n\nDeseja continuar?`,
    ));
  }
}
