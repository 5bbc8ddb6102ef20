import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { BancoDadosService } from '../core/data/banco-dados.service';
import { RecordService } from '../core/data/record-service';
import { comLimite } from '../core/utils/com-limite';
import { FinanceiroService } from '../finance/financeiro.service';
import { avisoComprovantes } from '../finance/comprovante.rules';
import type { Agendamento } from './agendamento.model';
import { recebido } from './permissoes-agendamento.rules';

/** Where no answer comes nothing is deleted either. */
const LIMITE = 15_000;

/** What somebody has to know of their payments before several visits are deleted in one go. */
@Injectable({ providedIn: 'root' })
export class PagamentosExcluidosService {
  private readonly bancoDados = inject(BancoDadosService);
  private readonly financeiro = inject(FinanceiroService);
  private readonly agendamentos = new RecordService<Agendamento>('agendamentos');

  /** To follow the question; empty when nothing was received for them, nor proved. */
  obterAviso(ids: readonly string[]): Promise<string> {
    return comLimite(this.consultar(ids), LIMITE, '');
  }

  private async consultar(ids: readonly string[]): Promise<string> {
    // As the server has them: a colleague may have received something since they were listed.
    const guardados = await Promise.all(
      ids.map((id) =>
        this.bancoDados.obterDocServer<Agendamento>(this.agendamentos.caminhoAtual(id)!),
      ),
    );
    const pagos = guardados.filter((um) => um && recebido(um));
    const comLancamento = await Promise.all(
      pagos.map(async (pago) => {
        const lancamentos = await firstValueFrom(
          this.financeiro.obterLancamentosAgendamento(pago!.id),
        );
        return lancamentos.some(({ valores }) => pago!.id in (valores ?? {}));
      }),
    );
    const comprovantes = avisoComprovantes(guardados);
    return (
      avisoPagos(pagos.length, comLancamento.filter((tem) => !tem).length) +
      (comprovantes && `\n\n${comprovantes}`)
    );
  }
}

/** @param sozinhos were paid by themselves: that is stored with the visit, and no entry keeps it in the cash book */
export function avisoPagos(pagos: number, sozinhos: number): string {
  if (!pagos) return '';
  const quantos = pagos > 1 ? `${pagos} dos agendamentos` : 'um dos agendamentos';
  const aviso = `\n\nJá existe pagamento registrado para ${quantos}!`;
  if (!sozinhos) return `${aviso} O que já foi pago continua no caixa.`;
  const quais = sozinhos < pagos ? `${sozinhos} deles` : pagos > 1 ? 'eles' : 'ele';
  return `${aviso} O que foi recebido por ${quais} também sairá do caixa.`;
}
