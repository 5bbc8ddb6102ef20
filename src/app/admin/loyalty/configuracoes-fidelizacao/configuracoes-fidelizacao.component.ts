/*
 * Edits how clients earn and spend loyalty credit. Saving is guarded: when the format differs from
 * the stored one, podeMudarFormato counts the services and items that have points of their own and
 * has the user confirm a question built from those counts. Only then is the document written.
 * Nothing is counted when the format stays the same, so an ordinary save costs no extra reads.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { firstValueFrom } from 'rxjs';
import type { BlocoConteudo } from '../../../core/content/bloco-conteudo.model';
import { FormatoFidelizacao, OpcoesFormato } from '../../../core/enums/fidelizacao';
import { EstabelecimentosService } from '../../../core/establishment/estabelecimentos.service';
import { mudanca } from '../../../core/utils/mudanca';
import { obterTodasOpcoes } from '../../../core/utils/opcoes';
import type { ConfigFidelizacao } from '../../../finance/fidelizacao.model';
import { FidelizacaoService } from '../../../finance/fidelizacao.service';
import { escolha } from '../../../forms/escolha';
import { FormCampoMarcarComponent } from '../../../forms/form-campo-marcar/form-campo-marcar.component';
import { FormCampoNumericoComponent } from '../../../forms/form-campo-numerico/form-campo-numerico.component';
import { IMPORTS_EDICAO } from '../../../forms/imports-formulario';
import { TelaEdicao } from '../../../forms/tela-edicao';
import { ConteudoCampoHtmlComponent } from '../../../media/content/conteudo-campo-html/conteudo-campo-html.component';
import { CardapioService } from '../../../restaurant/cardapio.service';
import { type NumerosProprios, perguntaFormato } from './formato.rules';

/** What clients earn with each visit or order, and how they may spend it. */
@Component({
  selector: 'app-configuracoes',
  imports: [
    ConteudoCampoHtmlComponent,
    FormCampoMarcarComponent,
    FormCampoNumericoComponent,
    IMPORTS_EDICAO,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './configuracoes-fidelizacao.component.html',
})
export class ConfiguracoesFidelizacaoComponent extends TelaEdicao<ConfigFidelizacao> {
  private readonly cardapio = inject(CardapioService);
  private readonly estabelecimentos = inject(EstabelecimentosService);
  private readonly fidelizacao = inject(FidelizacaoService);

  protected readonly formatos = OpcoesFormato;
  protected readonly Formato = FormatoFidelizacao;

  /**
   * Points are the default format, the same one that podeMudarFormato assumes when nothing is
   * stored. The percentage accepts 0 and 100 themselves, and may be left empty, since min and max
   * let null through.
   */
  readonly formulario = new FormGroup({
    apenasRegistrosCliente: escolha<boolean>(false),
    formato: escolha<FormatoFidelizacao>(FormatoFidelizacao.Pontos, Validators.required),
    cashback: new FormGroup({
      utilizacaoCliente: escolha<boolean>(false),
      limiteUtilizacaoPorVez: new FormControl<number | null>(null),
    }),
    percentual: new FormControl<number | null>(null, [Validators.min(0), Validators.max(100)]),
    mesesValidade: new FormControl<number | null>(null),
    informacoes: new FormControl<BlocoConteudo | string | null>(null),
  });

  /**
   * The format is followed as a stream of its own so that the template can react to the choice
   * before it is saved.
   */
  protected readonly dados$ = this.formUtils.combineLatestObj({
    config: this.lerDoEstabelecimento(() => this.fidelizacao.obterConfigFidelizacao()),
    formato: mudanca<FormatoFidelizacao | null>(this.formulario.controls.formato, true, true),
  });

  protected async salvar() {
    // The question has to come before the write, because the comparison needs the format that is
    // still stored.
    if (!(await this.podeMudarFormato())) return;
    await this.salvarDocumento((config) => this.fidelizacao.salvarConfigFidelizacao(config));
  }

  /**
   * Resolves to true when saving may go on, and to false when the user declines or the counting
   * gave no result.
   */
  private async podeMudarFormato(): Promise<boolean> {
    const { formato } = this.registro();
    // Without settings, services and items earn the points that they have of their own.
    const { formato: antes = FormatoFidelizacao.Pontos } = this.guardado() ?? {};
    // An empty format raises no question here; its control is required. With nothing stored,
    // choosing points passes straight through, while choosing cashback counts as a change and is
    // asked about.
    if (!formato || formato === antes) return true;
    const numeros = await this.comLoading('Verificando...', () => this.contarNumerosProprios());
    // The counts are an object, so two zeros still lead to the question, which then leaves out the
    // sentence about own points. Only a missing result skips it and refuses the change.
    return !!numeros && !!(await this.modais.confirmacao(perguntaFormato(formato, numeros)));
  }

  /**
   * Both reads run side by side and only their first value is used, so the counts are a snapshot.
   * If either fails, the whole count fails.
   */
  private async contarNumerosProprios(): Promise<NumerosProprios> {
    const servicos$ = this.estabelecimentos.obterOpcoesServicos(this.estabelecimento, null, true);
    const [servicos, itens] = await Promise.all([
      firstValueFrom(servicos$),
      firstValueFrom(this.cardapio.obterItens()),
    ]);
    // Only a points value other than zero counts as a number of its own: among items with 5, 0 and
    // none, itens is 1.
    return {
      servicos: obterTodasOpcoes(servicos).filter((um) => um.extras?.fidelizacao?.pontos).length,
      itens: itens.filter((um) => um.fidelizacao?.pontos).length,
    };
  }
}
