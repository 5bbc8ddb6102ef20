import { inject, Injectable } from '@angular/core';
import { combineLatest, map, of, type Observable } from 'rxjs';
import { onde } from '../core/data/query';
import { RecordService } from '../core/data/record-service';
import { SituacoesPagamento } from '../core/enums/financeiro';
import { FormatarDados } from '../core/format/formatar-dados';
import { compararPor } from '../core/utils/comparar';
import { Memoizar } from '../core/utils/memoizar';
import type { Opcao } from '../core/utils/opcao.model';
import type { RegistroFinanceiro } from '../finance/registro-financeiro.model';
import { registroFinanceiro } from '../finance/registro-financeiro.rules';
import type { Pedido } from '../restaurant/pedido.model';
import type { Agendamento } from '../scheduling/agendamento.model';
import type { Comanda } from './comanda.model';

type Id = string | null | undefined;

/** The tabs of the current establishment. */
@Injectable({ providedIn: 'root' })
export class GestaoComandasService {
  private readonly formatar = inject(FormatarDados);

  private readonly comandas = new RecordService<Comanda>('comandas', {
    ordem: compararPor('numero'),
    opcao: ({ id, numero }) => ({ valor: id, label: `Comanda ${numero}` }),
  });
  private readonly agendamentos = new RecordService<Agendamento>('agendamentos');
  private readonly pedidos = new RecordService<Pedido>('restaurante/pedidos/realizados');

  obterComanda(id: Id): Observable<Comanda | null> {
    return this.comandas.obter(id);
  }

  /** All tabs of a day, "yyyy-MM-dd", also closed ones. */
  obterOpcoesComandasDia(data: Id): Observable<Opcao[]> {
    return data ? this.comandas.obterOpcoes(onde('data', '==', data)) : of([]);
  }

  /**
   * What is on a tab, by time, then the most expensive first.
   *
   * @param quitado only what is settled, or only what is not. What is left of a visit paid in part stands in the client's
   *   entries, so the visit is not open here.
   */
  @Memoizar()
  obterRegistrosComanda(id: Id, quitado?: boolean): Observable<RegistroFinanceiro[]> {
    if (!id) return of([]);
    const passos = [onde('comanda', '==', id)];
    if (quitado !== undefined) passos.push(onde('quitado', '==', quitado));
    const momento = ({ data }: RegistroFinanceiro) => this.formatar.anyToDate(data)?.getTime() ?? 0;
    const pendente = SituacoesPagamento.Pendente;
    return combineLatest([
      this.agendamentos.obterTodos(...passos),
      this.pedidos.obterTodos(...passos),
    ]).pipe(
      map(([agendamentos, pedidos]) =>
        [
          ...agendamentos
            .filter((um) => quitado !== false || (um.situacaoPagamento ?? pendente) === pendente)
            .map((registro) => registroFinanceiro({ tipo: 'agendamento', registro })),
          ...pedidos.map((registro) => registroFinanceiro({ tipo: 'pedido', registro })),
        ].sort((a, b) => momento(a) - momento(b) || b.valor - a.valor),
      ),
    );
  }
}
