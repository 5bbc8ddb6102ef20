import { inject, Injectable } from '@angular/core';
import { combineLatest, firstValueFrom, throwError, timeout } from 'rxjs';
import { BancoDadosService } from '../core/data/banco-dados.service';
import { onde } from '../core/data/query';
import { SEM_CONEXAO } from '../core/data/writes';
import { EstabelecimentosService } from '../core/establishment/estabelecimentos.service';
import type { Lancamento, PacoteLancamento } from '../finance/lancamento.model';
import { pagarComPacote, saldoPrevisto } from '../finance/pacotes.rules';
import type { Agendamento } from '../scheduling/agendamento.model';

const ESPERA_SERVIDOR = 15_000;

/** Bookings that are repeated by hand take no more visits of a package than are left, as those of a series. */
@Injectable({ providedIn: 'root' })
export class VisitasPacote {
  private readonly bancoDados = inject(BancoDadosService);
  private readonly servicos = inject(EstabelecimentosService);

  /**
   * The new bookings, at their own price and without the package where it has nothing left for them, and how many these
   * are.
   *
   * @param excluidas bookings that are deleted along with it
   */
  async distribuir<T extends Pick<Agendamento, 'id'> & Partial<Agendamento>>(
    estabelecimento: string,
    novas: readonly T[],
    excluidas: readonly string[] = [],
  ): Promise<{ agendamentos: T[]; semSaldo: number }> {
    const foraDaConta = [...excluidas, ...novas.map(({ id }) => id)];
    const saldos = new Map<string, PacoteLancamento>();
    for (const pacote of new Set(novas.flatMap((nova) => nova.pacote || []))) {
      saldos.set(pacote, await this.lerSaldo(estabelecimento, pacote, foraDaConta));
    }
    const servicos = saldos.size
      ? await firstValueFrom(this.servicos.obterObjetoTodasOpcoesServicos(estabelecimento))
      : {};
    const pagar = pagarComPacote(
      (pacote) => saldos.get(pacote)!,
      (servico) => servicos[servico]?.extras?.valor,
    );
    const pagamentos = novas.map(pagar);
    return {
      agendamentos: novas.map((nova, i) => ({ ...nova, ...pagamentos[i] })),
      semSaldo: pagamentos.filter((pagamento) => 'pacote' in pagamento).length,
    };
  }

  /** As the server has it: what this device remembers may have been used up since. */
  private async lerSaldo(
    estabelecimento: string,
    id: string,
    foraDaConta: readonly string[],
  ): Promise<PacoteLancamento> {
    const e = `/estabelecimentos/${estabelecimento}`;
    const [lancamento, visitas] = await firstValueFrom(
      combineLatest([
        this.bancoDados.obterDoc<Lancamento>(`${e}/lancamentos/${id}`, false),
        this.bancoDados.obterDocs<Agendamento>(
          `${e}/agendamentos`,
          [onde('pacote', '==', id)],
          false,
        ),
      ]).pipe(
        timeout({
          first: ESPERA_SERVIDOR,
          with: () => throwError(() => new Error(SEM_CONEXAO)),
        }),
      ),
    );
    return saldoPrevisto(lancamento?.pacote, visitas ?? [], foraDaConta);
  }
}

/** For the person to read, once they are stored. */
export const avisoSemSaldo = (quantas: number): string =>
  `O pacote não possui mais saldo. Repetições que o cliente ainda deve pagar: ${quantas}`;
