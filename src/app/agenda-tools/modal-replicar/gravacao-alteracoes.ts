/*
 * Saves a list of additions and deletions as one request to the bookings service. It first reads
 * the bookings that the changes refer to, drops additions whose base is gone, lets the package
 * service assign the new bookings, and then builds one group per remaining change. Progress is
 * therefore counted in changes, not in written records.
 */
import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import type { OpcoesGravarTudo } from '../../core/data/banco-dados.service';
import { RecordService } from '../../core/data/record-service';
import { SEM_CONEXAO } from '../../core/data/writes';
import { PermissoesService } from '../../core/identity/permissoes.service';
import type { Agendamento } from '../../scheduling/agendamento.model';
import { AgendamentosService } from '../../scheduling/agendamentos.service';
import { VisitasPacote } from '../visitas-pacote';
import { type AlteracaoReplica, criarReplica, replicasDasBases } from './alteracoes-replica.rules';

/** How many bookings are not as somebody asked for them. */
export interface RepeticoesGravadas {
  /** Not made, because the booking that they copy is gone. */
  perdidas: number;
  /** Not paid by the package, which has nothing left. */
  semSaldo: number;
}

/** Stores the changes of a series, all of one press. */
@Injectable()
export class GravacaoAlteracoes {
  private readonly agendamentos = inject(AgendamentosService);
  private readonly pacotes = inject(VisitasPacote);
  private readonly permissoes = inject(PermissoesService);
  private readonly registros = new RecordService<Agendamento>('agendamentos');

  /** Null when nothing was saved. */
  async salvar(
    estabelecimento: string,
    alteracoes: AlteracaoReplica[],
    aoAvancar: (salvas: number, total: number) => void,
    aoExcluir?: OpcoesGravarTudo['aoExcluir'],
  ): Promise<RepeticoesGravadas | null> {
    const bases = await this.lerBases(estabelecimento, alteracoes);
    const replicas = replicasDasBases(alteracoes, bases);
    // A deletion needs no base: its idBase names the original of the series, which may be gone
    // while the booking itself is still there.
    const possiveis = alteracoes.filter(
      ({ operacao, idBase }) => operacao === 'excluir' || bases[idBase],
    );

    // Additions and deletions go in together, so that a moved visit is known on both sides. The
    // bookings that come back are matched to their changes by id further down.
    const { agendamentos, semSaldo } = await this.pacotes.distribuir(
      estabelecimento,
      possiveis
        .filter(({ operacao }) => operacao === 'adicionar')
        .map((alteracao) => criarReplica(alteracao, bases[alteracao.idBase])),
      possiveis.filter(({ operacao }) => operacao === 'excluir').map(({ id }) => id),
    );

    // Bases that already have an addition in a group. Three copies of b give three groups, and
    // just the first also updates b.
    const comBase = new Set<string>();
    const grupos = possiveis.map((alteracao) => {
      const { operacao, id, idBase } = alteracao;
      if (operacao === 'excluir') {
        return { agendamentos: [], junto: [this.registros.paraExcluir(id)] };
      }
      // Undefined for a base that belongs to a series already or is deleted in this same save;
      // then nothing is written to it.
      const replica = comBase.has(idBase) ? null : replicas[idBase];
      comBase.add(idBase);
      return {
        agendamentos: agendamentos.filter((novo) => novo.id === id),
        junto: replica ? [this.registros.paraAtualizar(idBase, { replica })] : [],
      };
    });
    aoAvancar(0, grupos.length);
    const salvas = await this.agendamentos.criarAgendamentos(grupos, aoAvancar, aoExcluir);
    // A null from the service is passed on. Otherwise perdidas is what the filter dropped: five
    // changes with four possible give 1.
    return salvas && { perdidas: alteracoes.length - possiveis.length, semSaldo };
  }

  private async lerBases(
    estabelecimento: string,
    alteracoes: AlteracaoReplica[],
  ): Promise<Record<string, Agendamento>> {
    // Several changes often share a base, which is then read once.
    const ids = [...new Set(alteracoes.map(({ idBase }) => idBase))];
    const lidas = await Promise.all(
      ids.map((id) => firstValueFrom(this.agendamentos.obterAgendamento(estabelecimento, id))),
    );
    // What this device has never read is not gone.
    if (this.permissoes.cache) throw new Error(SEM_CONEXAO);
    // Bases that were not found get no key, and salvar takes the missing key as the sign that the
    // base is gone.
    return Object.fromEntries(lidas.flatMap((base) => (base ? [[base.id, base]] : [])));
  }
}
