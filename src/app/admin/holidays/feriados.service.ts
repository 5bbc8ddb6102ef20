import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { BancoDadosService } from '../../core/data/banco-dados.service';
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
      navigator.onLine && (await comLimite(firstValueFrom(leitura$), LIMITE_LEITURA, null));
    if (!achados) throw new Error(SEM_CONEXAO);
    return achados;
  }

  /** @param anterior the day that it was on before; it is free again */
  salvar(feriado: Feriado, anterior: string | undefined, agendamentosExcluidos: Agendamento[]) {
    const mudouDeDia = !!anterior && anterior !== feriado.data;
    return this.bancoDados.gravarTudo([
      ...agendamentosExcluidos.map(({ id }) => this.agendamentos.paraExcluir(id)),
      [
        this.feriados.paraSalvar(feriado.data, feriado),
        ...(mudouDeDia ? [this.feriados.paraExcluir(anterior)] : []),
      ],
    ]);
  }
}
