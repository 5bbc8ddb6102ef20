/*
 * Reads the packages of clients from the lancamentos records and turns them into options for a
 * choice. The query by client is the common source: the list of options filters it, reverses it
 * and maps each entry through opcaoPacote, as the lookup of a single package does too. What counts
 * as usable is decided by the rules in pacotes.rules, not here.
 */
import { inject, Injectable } from '@angular/core';
import { firstValueFrom, map, of, switchMap, type Observable } from 'rxjs';
import { onde, ordenar } from '../core/data/query';
import { RecordService } from '../core/data/record-service';
import { TipoLancamento } from '../core/enums/financeiro';
import { FormatarDados } from '../core/format/formatar-dados';
import { PermissoesService } from '../core/identity/permissoes.service';
import { compartilhar } from '../core/utils/fluxos';
import { Memoizar } from '../core/utils/memoizar';
import type { Lancamento, OpcaoPacote } from './lancamento.model';
import { opcaoPacote, podeAgendarComPacote, temSaldo } from './pacotes.rules';

type Id = string | null | undefined;

/** What clients paid in advance: entries of the cash book that bookings use up. */
@Injectable({ providedIn: 'root' })
export class PacotesService {
  private readonly formatar = inject(FormatarDados);
  private readonly permissoes = inject(PermissoesService);

  private readonly lancamentos = new RecordService<Lancamento>('lancamentos');

  /** The latest first. */
  @Memoizar()
  consultarPacotesCliente(cliente: Id): Observable<Lancamento[]> {
    // Without an id there is no query, just an empty list, for instance while nobody is signed in.
    if (!cliente) return of([]);
    return this.lancamentos.obterTodos(
      onde('cliente', '==', cliente),
      onde('tipo', '==', TipoLancamento.Pacote),
      ordenar('dataLancamento', 'desc'),
    );
  }

  /** Whether a client still has something left of a package of this service. */
  async haSaldoDoServico(servico: string): Promise<boolean> {
    // Takes the first answer and ends the subscription, so the result is a snapshot that does not
    // follow later bookings.
    const pacotes = await firstValueFrom(
      this.lancamentos.obterTodos(
        onde('tipo', '==', TipoLancamento.Pacote),
        onde('pacote.servico', '==', servico),
      ),
    );
    // Either visits or money is enough: no sessions but 10 in money still counts.
    return pacotes.some(temSaldo);
  }

  /**
   * The oldest first. Without a client those of the signed-in person, who may only use packages of one service.
   */
  @Memoizar()
  obterOpcoesPacotesCliente(cliente?: Id, comSaldo = false): Observable<OpcaoPacote[]> {
    // Whether a client was named also decides the filters below. With comSaldo, a package of 3
    // sessions with none left but some money stays for a named client and drops out for the
    // signed-in person. The reversal works on the array that filter has made, so the shared result
    // of the query keeps its order.
    const cliente$ = cliente ? of(cliente) : this.permissoes.idUsuario$;
    return cliente$.pipe(
      switchMap((id) => this.consultarPacotesCliente(id)),
      map((pacotes) =>
        pacotes
          .filter((pacote) => cliente || pacote.pacote?.servico)
          .filter((pacote) => !comSaldo || (cliente ? temSaldo : podeAgendarComPacote)(pacote))
          .reverse()
          .map((pacote) => this.opcaoPacote(pacote)),
      ),
      compartilhar(),
    );
  }

  @Memoizar()
  obterOpcaoPacoteCliente(id: Id): Observable<OpcaoPacote | null> {
    // A record that is not found passes through as null instead of being mapped.
    return this.lancamentos.obter(id).pipe(
      map((pacote) => pacote && this.opcaoPacote(pacote)),
      compartilhar(),
    );
  }

  opcaoPacote(pacote: Lancamento): OpcaoPacote {
    return opcaoPacote(pacote, (data, padrao) => this.formatar.formatarData(data, padrao));
  }
}
