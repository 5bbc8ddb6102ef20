/*
 * Creates, changes and deletes bookings for the staff and keeps the data that goes with them in
 * step. salvarAgendamento takes one of two paths, depending on whether the booking has an id: a
 * change stores a new payment proof and dates changed situations, while a new booking gets its id,
 * author and initial situations here. Informative answers are copied to the client's file on the
 * side, without holding up the booking. The record access and most services used come from
 * AgendamentosListas.
 */
import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import type { Gravado } from '../core/data/banco-dados.service';
import type { Editado } from '../core/data/record-service';
import type { SituacoesAgendamento } from '../core/enums/agendamento';
import { Funcionalidades } from '../core/enums/estabelecimento';
import { SituacoesPagamento } from '../core/enums/financeiro';
import { ehArquivoNovo } from '../core/files/arquivo.model';
import { ImagensService } from '../core/files/imagens.service';
import type { Pagamento } from '../finance/pagamento.model';
import type { Agendamento, RespostaInformativo } from './agendamento.model';
import { AgendamentosListas } from './agendamentos-listas';
import { colecaoAgendamentos, type Id } from './agendamentos-registros';
import { historicoComAtual, situacaoInicial } from './agendamentos.rules';

/** The part of `AgendamentosService` with which the staff makes and changes bookings: it writes them itself. */
@Injectable()
export abstract class AgendamentosEquipe extends AgendamentosListas {
  private readonly imagens = inject(ImagensService);

  /**
   * Makes a booking, or changes the given fields of one that has an id. Resolves with what was written, or
   * with null when it was not saved.
   *
   * @param manterSituacao of a new one; otherwise its time decides
   */
  async salvarAgendamento(
    agendamento: Partial<Agendamento> & Pick<Agendamento, 'estabelecimento'>,
    manterSituacao = false,
  ): Promise<Gravado<Editado<Agendamento>> | null> {
    const { id, estabelecimento } = agendamento;
    const registros = this.agendamentos.em(estabelecimento);
    if (id) {
      // Comes before the write on purpose: if the proof can't be stored, the error leaves the
      // method and the booking stays as it was.
      const pgto = await this.guardarComprovante(agendamento.pgto, estabelecimento, id);
      this.copiarRespostas(agendamento.usuario, agendamento.informativos);
      // Later spreads win: the dates fill in what the caller left out, and pgto is replaced only
      // when a new proof was stored. Otherwise the caller's own pgto, if given, goes through
      // untouched.
      return registros.salvar({
        ...agendamento,
        ...this.datarSituacoes(agendamento),
        ...(pgto && { pgto }),
      });
    }

    this.copiarRespostas(agendamento.usuario, agendamento.informativos);
    const inicio = this.formatar.parseDate(`${agendamento.data} ${agendamento.inicio}`);
    const agora = this.bancoDados.dataServidor();
    const novoId = this.bancoDados.gerarNovoId();
    // The fields after the spread override the caller's, so a copied booking can't bring along its
    // old id, dates or payment situation; payment starts as pending. Failing to find out who is
    // logged in costs only usuarioCadastro, which becomes null.
    return registros.substituir(novoId, {
      ...agendamento,
      id: novoId,
      dataCadastro: agora,
      usuarioCadastro: await this.permissoes.obterIdUsuarioLogin().catch(() => null),
      situacao:
        (manterSituacao && agendamento.situacao) ||
        situacaoInicial(inicio, this.i18n.obterHorarioAtual()),
      dataSituacao: agora,
      situacaoPagamento: SituacoesPagamento.Pendente,
      dataSituacaoPagamento: agora,
    });
  }

  /**
   * Changes the situation and its date. Where the establishment has the history feature, the
   * history is written in the same update, so the two can't drift apart.
   */
  async atualizarSituacaoAgendamento(
    estabelecimento: string,
    id: string,
    situacao: SituacoesAgendamento,
  ): Promise<unknown> {
    const registros = this.agendamentos.em(estabelecimento);
    const mudancas: Partial<Agendamento> = {
      situacao,
      dataSituacao: this.bancoDados.dataServidor(),
    };
    const comHistorico = await firstValueFrom(
      this.permissoes.funcionalidadeHabilitada(Funcionalidades.agendamentosHistoricoSituacoes),
    );
    // Must be read before the update, since the history is built from the situation that is about
    // to be replaced. With the feature off this is false, no document is read and the history
    // field is left out.
    const atual =
      comHistorico &&
      (await this.bancoDados.obterDocPromise<Agendamento>(
        `/estabelecimentos/${estabelecimento}/agendamentos/${id}`,
        this.permissoes.cache,
      ));
    if (atual) mudancas.historicoSituacoes = historicoComAtual(atual);
    return registros.atualizar(id, mudancas);
  }

  excluirAgendamento(estabelecimento: string, id: string): Promise<true | null> {
    return this.agendamentos.em(estabelecimento).excluir(id);
  }

  /** Tells the professionals of a booking that another member of the staff has made. */
  enviarNotificacaoProfissionais({
    estabelecimento,
    id,
  }: Pick<Agendamento, 'estabelecimento' | 'id'>): Promise<unknown> {
    return firstValueFrom(
      this.bancoDados.executarFuncao('notificarProfissionaisAgendamentoInternamente', {
        e: estabelecimento,
        id,
      }),
    );
  }

  /** What a client answered keeps the own file up to date. No booking waits for it, nor fails with it. */
  protected copiarRespostas(usuario: Id | Promise<Id>, respostas?: RespostaInformativo[] | null) {
    // Promise.resolve accepts both an id and a promise of one. The catch at the end covers a
    // failed id as well as a failed update, and the chain is not returned, so callers have nothing
    // to await.
    Promise.resolve(usuario)
      .then((id) => this.clientes.atualizarCamposCadastroClienteInformativos(id, respostas))
      .catch((erro) => console.error('atualizarCamposCadastroClienteInformativos', erro));
  }

  /**
   * Adds a date only for a situation that is being set without one. Given just situacao, the
   * result holds just dataSituacao; given neither situation, it is empty and existing dates stay
   * as they are.
   */
  private datarSituacoes(agendamento: Partial<Agendamento>): Partial<Agendamento> {
    const { situacao, dataSituacao, situacaoPagamento, dataSituacaoPagamento } = agendamento;
    const agora = this.bancoDados.dataServidor();
    return {
      ...(situacao && !dataSituacao && { dataSituacao: agora }),
      ...(situacaoPagamento && !dataSituacaoPagamento && { dataSituacaoPagamento: agora }),
    };
  }

  /** Proofs are kept in the establishment's own bucket. One that the staff attached counts as checked. */
  private async guardarComprovante(
    pgto: Pagamento | null | undefined,
    estabelecimento: string,
    id: string,
  ): Promise<Pagamento | null> {
    const { arquivo, validacao } = pgto?.comprovante ?? {};
    // Null means that there is nothing new to store, for instance when the proof was uploaded
    // earlier; the caller then doesn't replace pgto.
    if (!arquivo || !ehArquivoNovo(arquivo)) return null;

    const { bucketAmazonS3 } =
      (await firstValueFrom(this.estabelecimentos.obterEstabelecimento(estabelecimento))) ?? {};
    // Without a bucket there is nowhere to put the file. Throwing stops the save before the
    // booking could refer to a proof that was never stored.
    if (!bucketAmazonS3) throw new Error('Não foi possível salvar este comprovante!');
    const guardado = await this.imagens.salvarImagem(
      `${colecaoAgendamentos(estabelecimento)}/${id}`,
      { ...arquivo, extras: { bucketAmazonS3 } },
    );
    const usuario = await this.permissoes.obterIdUsuarioLogin();
    const agora = this.bancoDados.dataServidor();
    // The stored file takes the place of the new one in a copy of the payment. A validation that
    // came with the proof is kept; otherwise the logged-in user and the current date are entered.
    return {
      ...pgto,
      comprovante: { arquivo: guardado, validacao: validacao ?? { data: agora, usuario } },
    };
  }
}
