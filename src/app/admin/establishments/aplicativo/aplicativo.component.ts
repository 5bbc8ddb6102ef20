/*
 * Edits the establishment's own app record, which is stored under admin in the establishment.
 * Saving passes several gates in a fixed order: the name must not belong to the app's own routes,
 * then not to another establishment, and closing an active one must be confirmed. Each gate can
 * end the save before anything is written. The first needs no server, so it comes first.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { FormControl, FormGroup } from '@angular/forms';
import { Router } from '@angular/router';
import { firstValueFrom, map } from 'rxjs';
import { SEM_CONEXAO } from '../../../core/data/writes';
import type { AppProprio } from '../../../core/establishment/estabelecimento.model';
import { EstabelecimentosService } from '../../../core/establishment/estabelecimentos.service';
import { primeirasPalavras } from '../../../core/navigation/navegacao.rules';
import { comLimite } from '../../../core/utils/com-limite';
import { escolha } from '../../../forms/escolha';
import { FormCampoTextoComponent } from '../../../forms/form-campo-texto/form-campo-texto.component';
import { FormMascaraDirective } from '../../../forms/form-mascara.directive';
import { IMPORTS_EDICAO } from '../../../forms/imports-formulario';
import { TelaEdicao } from '../../../forms/tela-edicao';
import { ConsultasAgendamentosService } from '../../../scheduling/consultas-agendamentos.service';
import { perguntaInativar } from '../../scheduling/agendas/agendas.rules';

/**
 * Used for both reads that a save waits for. Each passes null along with it, and the code below
 * takes null for an unknown answer.
 */
const LIMITE_LEITURA = 5_000;

/** The establishment's own app and addresses. Until it is made active here, nobody finds the establishment. */
@Component({
  selector: 'app-aplicativo',
  imports: [FormCampoTextoComponent, FormMascaraDirective, IMPORTS_EDICAO],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './aplicativo.component.html',
})
export class AplicativoComponent extends TelaEdicao<AppProprio> {
  private readonly estabelecimentos = inject(EstabelecimentosService);
  private readonly consultas = inject(ConsultasAgendamentosService);
  /**
   * First words of the app's own routes; an establishment with such a name would want an address
   * that is already in use.
   */
  private readonly doAplicativo = primeirasPalavras(inject(Router).config);

  readonly formulario = new FormGroup({
    ativo: escolha<boolean>(true),
    descricao: new FormControl<string | null>(null),
    nome: new FormControl<string | null>(null),
    dominio: new FormControl<string | null>(''),
    coresDesign: new FormControl<string | null>(''),
    metatags: new FormControl<string | null>(''),
    manifest: new FormControl<string | null>(''),
    googleplay: new FormControl<string | null>(''),
    appstore: new FormControl<string | null>(''),
  });

  /**
   * Read once for both parts of dados$: the name stands on the establishment itself, the form's
   * values in its admin.
   */
  private readonly registro$ = this.estabelecimentos.obterEstabelecimento(this.estabelecimento);

  protected readonly dados$ = this.formUtils.combineLatestObj({
    nome: this.registro$.pipe(map((estabelecimento) => estabelecimento?.nome)),
    app: this.lerDoEstabelecimento(() =>
      this.registro$.pipe(map((estabelecimento) => estabelecimento?.admin ?? null)),
    ),
  });

  protected async salvar(): Promise<void> {
    const { nome } = this.registro();
    if (nome && this.doAplicativo.includes(nome)) {
      await this.modais.alerta(`O próprio aplicativo já esta utilizando este endereco: ${nome}!`);
      return;
    }
    // The result is wrapped so that a free name, { outro: undefined }, differs from a check that
    // gave no result. Unwrapped, both would be undefined and a failed check could pass for a free
    // name.
    const livre = await this.comLoading('Salvando...', async () => ({
      outro: await this.obterOutroComNome(nome),
    }));
    if (!livre) return;
    if (livre.outro) {
      await this.modais.alerta(
        `O estabelecimento ${livre.outro.nome} já esta utilizando este endereco: ${nome}!`,
      );
      return;
    }
    // Comes after the name checks, so nobody is asked to confirm a save that could not go ahead.
    if (!(await this.confirmarInativo())) return;
    // Sends the id and admin alone, so the other fields of the establishment are not part of this
    // write.
    await this.salvarRegistro((_, admin) =>
      this.estabelecimentos.atualizarEstabelecimento({ id: this.estabelecimento!, admin }),
    );
  }

  /** Who closes a house reads whom it still expects. */
  private async confirmarInativo(): Promise<boolean> {
    // Asks just when active turns into inactive. A record that was inactive already, or was never
    // stored, is saved without a question.
    if (this.registro().ativo !== false || !this.guardado()?.ativo) return true;
    const visitas = await this.comLoading('Verificando...', () =>
      comLimite(
        firstValueFrom(this.consultas.contarProximos(this.estabelecimento)),
        LIMITE_LEITURA,
        null,
      ),
    );
    // An unknown count does not stop the question: it is asked with null in place of a number, and
    // the answer still decides.
    return !!(await this.modais.confirmacao(perguntaInativar(visitas ?? null)));
  }

  /** That nobody else has the name only the server can tell; one that stays needs no connection. */
  private async obterOutroComNome(nome: string | null | undefined) {
    // No name means nothing to compare. Offline, an unchanged name passes, so other fields can
    // still be edited; online even that one is looked up.
    if (!nome || (!this.conexao.online && nome === this.guardado()?.nome)) return undefined;
    // Offline this is false, and null if the read gives no answer; both lead to the error below.
    // An empty list is a real answer, and passes.
    const encontrados =
      this.conexao.online &&
      (await comLimite(
        this.estabelecimentos.obterEstabelecimentoNome(nome, true),
        LIMITE_LEITURA,
        null,
      ));
    if (!encontrados) throw new Error(SEM_CONEXAO);
    // The establishment finds itself under its own name, so its id is left out: [own] gives
    // undefined and the name is free, [own, other] gives the other one for the message.
    return encontrados.find(({ id }) => id !== this.estabelecimento);
  }
}
