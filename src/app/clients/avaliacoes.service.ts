/*
 * Reads, stores and deletes the assessments kept below each client, and asks the server for their
 * summary by month. The list joins every assessment with a stream of its professional. Saving and
 * deleting also schedule a signal on `atualizarAvaliacoes$`, which tells a screen showing the
 * summary to fetch it again, as that summary is a separate answer and does not follow the records
 * by itself.
 */
import { inject, Injectable } from '@angular/core';
import { BehaviorSubject, map, type Observable } from 'rxjs';
import { ApiEstabelecimentoService } from '../core/data/api-estabelecimento.service';
import { BancoDadosService } from '../core/data/banco-dados.service';
import { ordenar } from '../core/data/query';
import { RecordService } from '../core/data/record-service';
import { ProfissionaisService } from '../core/establishment/profissionais.service';
import { PermissoesService } from '../core/identity/permissoes.service';
import { compartilhar } from '../core/utils/fluxos';
import { Memoizar } from '../core/utils/memoizar';
import type { Avaliacao, AvaliacaoComProfissional } from './avaliacao.model';
import { ImagensClinicasService, type ComImagens } from './imagens-clinicas.service';
import { ESPERA_RESUMO, type RegistrosPorMes } from './registros-por-mes.rules';

type Id = string | null | undefined;

/** What the staff found out about the current establishment's clients. Screens reach it through `ClientesService`. */
@Injectable({ providedIn: 'root' })
export class AvaliacoesService {
  private readonly api = inject(ApiEstabelecimentoService);
  private readonly bancoDados = inject(BancoDadosService);
  private readonly imagens = inject(ImagensClinicasService);
  private readonly permissoes = inject(PermissoesService);
  private readonly profissionais = inject(ProfissionaisService);

  /**
   * The `:cliente` part of the path is filled by `de(cliente)`, which therefore comes before every
   * read or write.
   */
  private readonly avaliacoes = new RecordService<Avaliacao>('clientes/:cliente/avaliacoes');

  /** Asks whoever shows the summary by month to read it again. */
  readonly atualizarAvaliacoes$ = new BehaviorSubject<unknown>(null);

  /** The latest first. */
  @Memoizar()
  obterAvaliacoesCliente(cliente: Id): Observable<AvaliacaoComProfissional[]> {
    // The professional is attached as a stream of its own, so the list can be shown before any of
    // the professionals has been read.
    return this.avaliacoes
      .de(cliente)
      .obterTodos(ordenar('dataAvaliacao', 'desc'))
      .pipe(
        map((avaliacoes) =>
          avaliacoes.map((avaliacao) => ({
            ...avaliacao,
            profissional$: this.profissionais.obterProfissional(avaliacao.profissional),
          })),
        ),
        compartilhar(),
      );
  }

  obterAvaliacaoCliente(cliente: Id, avaliacao: Id): Observable<Avaliacao | null> {
    return this.avaliacoes.de(cliente).obter(avaliacao);
  }

  /**
   * Rejects when a picture could not be taken; nothing is written then.
   *
   * @param guardada as it is stored by now
   */
  async salvarAvaliacaoCliente(
    cliente: string,
    { imagens, ...avaliacao }: ComImagens<Avaliacao>,
    guardada?: Avaliacao | null,
  ) {
    // A new assessment needs its id already here, because the path of its pictures contains it.
    // The same id is written into the record below, which keeps the two together.
    const id = avaliacao.id || this.bancoDados.gerarNovoId();
    // Awaited before anything else happens: if it rejects, the method ends here, with neither the
    // record written nor the summary signalled.
    const guardadas = await this.imagens.guardar(
      `clientes/${cliente}/avaliacoes/${id}`,
      imagens,
      guardada,
    );
    this.atualizarResumo();
    // When `guardadas` is undefined the `imagens` key is left out of what is saved altogether. Any
    // other result, null included, is passed on as the new value.
    return this.avaliacoes
      .de(cliente)
      .salvar({ ...avaliacao, id, ...(guardadas !== undefined && { imagens: guardadas }) });
  }

  excluirAvaliacaoCliente(cliente: string, avaliacao: string) {
    this.atualizarResumo();
    return this.avaliacoes.de(cliente).excluir(avaliacao);
  }

  /** Null when the server could not answer, and while nobody is signed in. */
  consultarAvaliacoesMeses(cliente: Id): Observable<RegistrosPorMes | null> {
    return this.api.consultar<RegistrosPorMes>('/avaliacoes', {
      parametros: [cliente],
      estabelecimento$: this.permissoes.estabelecimento$,
    });
  }

  private atualizarResumo(): void {
    // The value means nothing; only the emission counts. Each call sets its own timer, so two
    // quick changes give two signals.
    setTimeout(() => this.atualizarAvaliacoes$.next(null), ESPERA_RESUMO);
  }
}
