import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { BancoDadosService, type OpcoesGravarTudo } from '../../core/data/banco-dados.service';
import { Conexao } from '../../core/data/conexao';
import { onde } from '../../core/data/query';
import { RecordService } from '../../core/data/record-service';
import { SEM_CONEXAO } from '../../core/data/writes';
import type { Feriado } from '../../core/establishment/servico.model';
import { comLimite } from '../../core/utils/com-limite';
import type { Agendamento } from '../../scheduling/agendamento.model';

const LIMITE_LEITURA = 5_000;

/** Holidays of the current establishment, with the bookings that stand in their way. */
@Injectable({ providedIn: 'root' })
export class FeriadosService {
  private readonly bancoDados = inject(BancoDadosService);
  private readonly conexao = inject(Conexao);
  private readonly feriados = new RecordService<Feriado>('feriados', { chave: 'data' });
  private readonly agendamentos = new RecordService<Agendamento>('agendamentos');

  /** The day's bookings, in any agenda and situation, as the server has them: the device may not know the latest. */
  async obterAgendamentos(estabelecimento: string, data: string): Promise<Agendamento[]> {
    const leitura$ = this.bancoDados.obterDocs<Agendamento>(
      `/estabelecimentos/${estabelecimento}/agendamentos`,
      [onde('data', '==', data)],
      false,
    );
    const achados =
      this.conexao.online && (await comLimite(firstValueFrom(leitura$), LIMITE_LEITURA, null));
    if (!achados) throw new Error(SEM_CONEXAO);
    return achados;
  }

  /**
   * Refuses a day that has another holiday: this one would replace it. A new one whose answer was lost is known by its
   * name.
   */
  async conferirDia({ data, nome }: Feriado, anterior: string | undefined): Promise<void> {
    if (data === anterior) return;
    const outro = await this.bancoDados.obterDocServer<Feriado>(this.feriados.caminhoAtual(data));
    if (outro && (anterior || outro.nome !== nome)) {
      throw new Error(`Já existe um feriado nesta data: "${outro.nome}"!`);
    }
  }

  /** @param anterior the day that it was on before; it is free again */
  salvar(
    feriado: Feriado,
    anterior: string | undefined,
    agendamentosExcluidos: Agendamento[],
    aoExcluir: OpcoesGravarTudo['aoExcluir'],
  ) {
    const mudouDeDia = !!anterior && anterior !== feriado.data;
    return this.bancoDados.gravarTudo(
      [
        ...agendamentosExcluidos.map(({ id }) => this.agendamentos.paraExcluir(id)),
        [
          this.feriados.paraSalvar(feriado.data, feriado),
          ...(mudouDeDia ? [this.feriados.paraExcluir(anterior)] : []),
        ],
      ],
      { aoExcluir },
    );
  }
}
