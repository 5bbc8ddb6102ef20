import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { BancoDadosService, type OpcoesGravarTudo } from '../core/data/banco-dados.service';
import { RecordService } from '../core/data/record-service';
import { comLimite } from '../core/utils/com-limite';
import { FinanceiroService } from '../finance/financeiro.service';
import { avisoComprovantes } from '../finance/comprovante.rules';
import type { Agendamento } from './agendamento.model';
import { recebido } from './permissoes-agendamento.rules';

/** Where no answer comes nothing is deleted either. */
const LIMITE = 15_000;

const ACABOU_DE_SER_PAGO =
  'Um dos agendamentos acabou de ser pago, e por isso não foi excluído! Tente novamente, se ainda quiser.';

export interface PagamentosExcluidos {
  /** To follow the question; empty when nothing was received for them, nor proved. */
  aviso: string;
  /** For `gravarTudo`: refuses to delete what was paid since, which nobody has read. */
  aoExcluir: OpcoesGravarTudo['aoExcluir'];
}

export const NADA_EXCLUIDO: PagamentosExcluidos = { aviso: '', aoExcluir: undefined };

/** What somebody has to know of their payments before several visits are deleted in one go. */
@Injectable({ providedIn: 'root' })
export class PagamentosExcluidosService {
  private readonly bancoDados = inject(BancoDadosService);
  private readonly financeiro = inject(FinanceiroService);
  private readonly agendamentos = new RecordService<Agendamento>('agendamentos');

  async consultar(ids: readonly string[]): Promise<PagamentosExcluidos> {
    const lidos = await comLimite(this.lerPagos(ids), LIMITE, null);
    const { aviso, pagos } = lidos ?? { aviso: '', pagos: [] };
    return {
      aviso,
      aoExcluir: (guardado) =>
        ids.includes(guardado.id) && !pagos.includes(guardado.id) && recebido(guardado)
          ? ACABOU_DE_SER_PAGO
          : null,
    };
  }

  private async lerPagos(ids: readonly string[]): Promise<{ aviso: string; pagos: string[] }> {
    // As the server has them: a colleague may have received something since they were listed.
    const guardados = await Promise.all(
      ids.map((id) =>
        this.bancoDados.obterDocServer<Agendamento>(this.agendamentos.caminhoAtual(id)!),
      ),
    );
    const pagos = guardados.flatMap((um) => (um && recebido(um) ? um.id : []));
    const comLancamento = await Promise.all(
      pagos.map(async (id) => {
        const lancamentos = await firstValueFrom(this.financeiro.obterLancamentosAgendamento(id));
        return lancamentos.some(({ valores }) => id in (valores ?? {}));
      }),
    );
    const comprovantes = avisoComprovantes(guardados);
    const aviso =
      avisoPagos(pagos.length, comLancamento.filter((tem) => !tem).length) +
      (comprovantes && `\n\n${comprovantes}`);
    return { aviso, pagos };
  }
}

/** @param sozinhos were paid by themselves: that is stored with the visit, and no entry keeps it in the cash book */
export function avisoPagos(pagos: number, sozinhos: number): string {
  if (!pagos) return '';
  const quantos = pagos > 1 ? `${pagos} dos agendamentos` : 'um dos agendamentos';
  const aviso = `\n\nJá existe pagamento registrado para ${quantos}!`;
  const quais = sozinhos < pagos ? `${sozinhos} deles` : pagos > 1 ? 'eles' : 'ele';
  const partes = [
    sozinhos > 0 && `O que foi recebido por ${quais} também sairá do caixa.`,
    sozinhos < pagos &&
      `O que ${sozinhos ? 'os outros já pagaram' : 'já foi pago'} continua no caixa, e o restante deixa de ser cobrado.`,
  ];
  return [aviso, ...partes.filter(Boolean)].join(' ');
}
