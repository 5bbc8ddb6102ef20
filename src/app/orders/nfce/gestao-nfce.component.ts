/*
 * Lets staff mark payments that have no invoice yet, fill in a consumer document and issue the
 * invoice for them. Marking payments starts a chain that reads the first payment's order, then its
 * client, and puts that client's document into the form. The chosen document type decides how the
 * number is checked. A successful issue empties the form, while a refused question or a failed
 * attempt leaves it as it was. Notes already issued are offered separately, each to be opened or
 * cancelled in a modal.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonInput } from '@ionic/angular/ion-input';
import { addIcons } from 'ionicons';
import { ban, checkmark } from 'ionicons/icons';
import { map, of, switchMap, take } from 'rxjs';
import { ClientesService } from '../../clients/clientes.service';
import { comLoading } from '../../core/dialogs/com-loading';
import { ModaisService } from '../../core/dialogs/modais.service';
import { BotaoIconeDirective } from '../../core/display/botao-icone.directive';
import { UtilsClickDirective } from '../../core/display/utils-click.directive';
import { UtilsFormatarDataPipe } from '../../core/display/utils-formatar-data.pipe';
import { OpcoesTipoDoc, TipoDoc } from '../../core/enums/estabelecimento';
import { CorSituacaoNota, SituacaoNota } from '../../core/enums/nfce';
import { mudanca } from '../../core/utils/mudanca';
import { escolha, valoresGravados } from '../../forms/escolha';
import { FormCampoMarcarComponent } from '../../forms/form-campo-marcar/form-campo-marcar.component';
import { FormCampoMarcarItensComponent } from '../../forms/form-campo-marcar-itens/form-campo-marcar-itens.component';
import { FormMascaraDirective } from '../../forms/form-mascara.directive';
import { IMPORTS_FORMULARIO } from '../../forms/imports-formulario';
import { Validadores } from '../../forms/validadores';
import { ConteudoAccordionComponent } from '../../media/collapsible-list/conteudo-accordion.component';
import type { DocumentoNota, NotaFiscalConsumidor } from '../../restaurant/nfce.model';
import { NfceService } from '../../restaurant/nfce.service';
import type { PagamentoRealizado } from '../../restaurant/pedido.model';
import { PedidosService } from '../../restaurant/pedidos.service';
import { abrirCancelamentoNfce, abrirNfce } from '../modals';
import { RegistroPagamentoPedidoComponent } from './registro-pagamento-pedido.component';
import { documentoCliente } from './documento-cliente.rules';

/** Makes a consumer's tax invoice out of what was paid last, and shows those that were made. */
@Component({
  selector: 'app-gestao-nfce',
  imports: [
    BotaoIconeDirective,
    ConteudoAccordionComponent,
    FormCampoMarcarComponent,
    FormCampoMarcarItensComponent,
    FormMascaraDirective,
    IMPORTS_FORMULARIO,
    IonButton,
    IonIcon,
    IonInput,
    RegistroPagamentoPedidoComponent,
    UtilsClickDirective,
    UtilsFormatarDataPipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './gestao-nfce.component.html',
  styleUrl: './gestao-nfce.component.css',
})
export class GestaoNfceComponent {
  private readonly clientes = inject(ClientesService);
  private readonly comLoading = comLoading();
  private readonly modais = inject(ModaisService);
  private readonly nfce = inject(NfceService);
  private readonly pedidos = inject(PedidosService);

  /**
   * Payments that already carry an nfce are left out, so none of them can be marked for a second
   * invoice.
   */
  protected readonly pagamentos$ = this.pedidos
    .obterUltimosPagamentos()
    .pipe(map((pagamentos) => pagamentos.filter(({ nfce }) => !nfce)));
  protected readonly notas$ = this.nfce.obterUltimasNfces();

  /**
   * The form stays invalid until a payment is marked, since Validators.required rejects null and
   * an empty list alike. The document fields start without a rule; numero gets its own from
   * trocarRegra.
   */
  protected readonly formulario = new FormGroup({
    pagamentos: new FormControl<PagamentoRealizado[] | null>(null, Validators.required),
    doc: new FormGroup({
      tipo: escolha<TipoDoc>(),
      numero: new FormControl<string | null>(null),
      nome: new FormControl<string | null>(null),
    }),
  });
  /**
   * Feeds both the tipoDoc signal and the subscription in the constructor that swaps the
   * validator, so what is shown and what is checked follow one source.
   */
  private readonly tipo$ = mudanca<TipoDoc | null>(
    this.formulario.controls.doc.controls.tipo,
    true,
    true,
  );
  protected readonly tipoDoc = toSignal(this.tipo$);
  /** The client whose document stands in the form. */
  private clienteDoc: string | null = null;

  protected readonly tiposDoc = OpcoesTipoDoc;
  protected readonly cores = CorSituacaoNota;
  protected readonly autorizada = SituacaoNota.Autorizada;

  constructor() {
    addIcons({ ban, checkmark });
    const { pagamentos, doc } = this.formulario.controls;
    this.tipo$.pipe(takeUntilDestroyed()).subscribe((tipo) => this.trocarRegra(tipo));
    // Only the first marked payment decides the client: with payments of orders A and B marked in
    // that order, A's client is looked up. switchMap drops a lookup still running when the marks
    // change, and take(1) keeps a later change of the order or client from overwriting what has
    // been typed meanwhile.
    mudanca<PagamentoRealizado[] | null>(pagamentos, true)
      .pipe(
        switchMap((marcados) => this.pedidos.obterPedido(marcados?.[0]?.pedido).pipe(take(1))),
        switchMap((pedido) =>
          pedido?.cliente ? this.clientes.obterCliente(pedido.cliente).pipe(take(1)) : of(null),
        ),
        takeUntilDestroyed(),
      )
      .subscribe((cliente) => {
        const documento = documentoCliente(cliente);
        // A document found replaces whatever is in the form. Without one, the form is cleared only
        // if it holds the document of a different client; text typed by hand, for which clienteDoc
        // is null, stays. setValue throws when a key is missing, so tipo, numero and nome have to
        // come together.
        if (documento) doc.setValue(documento as Required<DocumentoNota>);
        // What stands there is another client's.
        else if (this.clienteDoc && this.clienteDoc !== cliente?.usuario) doc.reset();
        // Becomes null when the client has no document, so that what is typed afterwards counts as
        // typed by hand and survives the next change of marks.
        this.clienteDoc = documento && cliente!.usuario;
      });
  }

  protected async emitirNfce(): Promise<void> {
    const pergunta = 'Você tem certeza que deseja Emitir uma NFC-e para estes Pagamentos?';
    if (!(await this.modais.confirmacao(pergunta))) return;
    const { pagamentos, doc } = this.formulario.controls;
    // The callback returns true only after emitirNfce has resolved, which tells a finished issue
    // apart from one that failed and keeps the form filled in the latter case.
    const emitida = await this.comLoading('Emitindo NFC-e...', async () => {
      await this.nfce.emitirNfce(
        pagamentos.value ?? [],
        valoresGravados(doc) as unknown as DocumentoNota,
      );
      return true;
    });
    if (!emitida) return;
    // Has to be forgotten along with the form: clearing the payments starts the lookup again, and
    // a remembered client would make its late answer wipe a document typed since.
    this.clienteDoc = null;
    this.formulario.reset();
  }

  protected visualizarNfce(nota: NotaFiscalConsumidor): void {
    void abrirNfce(this.modais, nota);
  }

  protected cancelarNfce(nota: NotaFiscalConsumidor): void {
    void abrirCancelamentoNfce(this.modais, nota);
  }

  /**
   * Swaps the check on numero without touching its text, so a number typed under CPF is judged
   * anew once CNPJ is chosen.
   */
  private trocarRegra(tipo: TipoDoc | null): void {
    const { numero } = this.formulario.controls.doc.controls;
    const regras = { [TipoDoc.CPF]: Validadores.cpf, [TipoDoc.CNPJ]: Validadores.cnpj };
    // setValidators replaces the former rule instead of adding to it; with no type chosen, null
    // removes it and any number passes.
    numero.setValidators(tipo ? regras[tipo] : null);
    // New validators count only from the next validity run, so without this call the control would
    // keep the verdict of the old rule.
    numero.updateValueAndValidity();
  }
}
