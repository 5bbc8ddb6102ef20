/*
 * Records failures reported through an action, in the database when in production and on the
 * console in any case. The state remembers the last occurrence per place, and this memory decides
 * whether a repeat is written again. Writing runs detached from the action, so whoever reports
 * neither waits for it nor learns that it failed.
 */
import { Injectable, inject } from '@angular/core';
import { Action, Selector, State, Store, type StateContext } from '@ngxs/store';
import { FirestoreService } from '../data/firestore.service';
import { NavegacaoState } from '../navigation/navegacao.state';
import { AMBIENTE, I18N, SELETOR_DEVICE, SELETOR_USUARIO } from '../tokens';
import { Entidade, adicionarValorEntidade, obterValoresEntidade } from '../utils/entidade';
import { ReportarOcorrencia, type Ocorrencia } from './reportar-erros.actions';

interface ReportarErrosModel {
  /** The last written occurrence of each place. */
  ocorrencias: Entidade<Ocorrencia>;
}

/** A failure that repeats, as in a live stream, is written once in this time. */
const JANELA = 15 * 60_000;
const LOCAL = 'ReportarErros.reportarOcorrencia';

@State<ReportarErrosModel>({ name: 'ReportarErros', defaults: { ocorrencias: Entidade() } })
@Injectable()
export class ReportarErros {
  private readonly ambiente = inject(AMBIENTE);
  private readonly store = inject(Store);
  private readonly firestore = inject(FirestoreService);
  private readonly i18n = inject(I18N);
  private readonly seletorUsuario = inject(SELETOR_USUARIO);
  private readonly seletorDevice = inject(SELETOR_DEVICE);

  /**
   * Holds only occurrences chosen for writing, so it stays at its default outside production.
   */
  @Selector()
  static ocorrencias({ ocorrencias }: ReportarErrosModel): Ocorrencia[] {
    return obterValoresEntidade(ocorrencias);
  }

  @Action(ReportarOcorrencia)
  reportarOcorrencia(ctx: StateContext<ReportarErrosModel>, { payload }: ReportarOcorrencia): void {
    const { local, erro, horario = this.i18n.obterHorarioAtual() } = payload;
    // `message` and `stack` of an Error are not enumerable and would be lost in a plain copy, so
    // they are picked out. The resolved time overrides a missing one in the payload.
    const ocorrencia: Ocorrencia = {
      ...payload,
      horario,
      erro: erro instanceof Error ? { message: erro.message, stack: erro.stack } : erro,
    };
    const { ocorrencias } = ctx.getState();
    // Time of the last occurrence chosen for writing, not of the last failure. With failures at
    // 10:00, 10:10 and 10:16 the first and third are written: the second leaves the time at 10:00,
    // and 16 minutes exceed the window.
    const anterior = ocorrencias.entidades[local]?.horario;
    if (
      this.ambiente.production &&
      (!anterior || horario.getTime() - anterior.getTime() > JANELA)
    ) {
      // Remembered before the write starts, so repeats during a slow write are held back. A failed
      // write also uses up the window.
      ctx.patchState({ ocorrencias: adicionarValorEntidade(ocorrencias, ocorrencia, local) });
      // Only logged: reporting this failure as an occurrence would answer a failed write with
      // another write.
      this.escrever(ocorrencia).catch((falha) => console.error(LOCAL, falha));
    }
    console.error(LOCAL, ocorrencia);
  }

  /** Past the data gateway: neither its log nor its block is for this. */
  private async escrever(ocorrencia: Ocorrencia): Promise<void> {
    // Null without a user. The spread then adds nothing, and the record gets `usuario: null`
    // rather than an empty object.
    const identidade = this.store.selectSnapshot(this.seletorUsuario) as object | null;
    // Takes `token` off the user's data, so that `usuario` is written without it.
    const { token: _token, ...usuario } = { token: null, ...identidade };
    const id = this.firestore.gerarNovoId();
    await this.firestore.setarValor(`erros/${this.ambiente.app.versao}/ocorrencias/${id}`, {
      horario: ocorrencia.horario,
      usuario: identidade ? usuario : null,
      device: this.store.selectSnapshot(this.seletorDevice),
      ocorrencia,
      url: this.store.selectSnapshot(NavegacaoState.telaAtual),
    });
  }
}
