/*
 * Lets a client pick a way to pay, copy its details and send a receipt for the amount still open.
 * The options load into `formas`, an effect preselects the first, and `forma` looks up the full
 * entry for the chosen value. `enviar` joins that choice and the file with the record's id and
 * open amount, hands them to `ComprovantesService` and closes the dialog once that is through.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  inject,
  input,
  viewChild,
  untracked,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { map } from 'rxjs';
import { comLoading } from '../../core/dialogs/com-loading';
import { type FecharModal, ModaisService } from '../../core/dialogs/modais.service';
import { NavModalComponent } from '../../core/dialogs/nav-modal/nav-modal.component';
import { UtilsFormatarValorPipe } from '../../core/display/utils-formatar-valor.pipe';
import type { Arquivo } from '../../core/files/arquivo.model';
import type { Imagem } from '../../core/files/imagem.model';
import { converterOptionValor } from '../../core/utils/opcoes';
import { escolha } from '../../forms/escolha';
import { FormCampoMarcarComponent } from '../../forms/form-campo-marcar/form-campo-marcar.component';
import { FormFormularioDirective } from '../../forms/form-formulario.directive';
import { IMPORTS_FORMULARIO } from '../../forms/imports-formulario';
import { ArqCampoImagemComponent } from '../../media/files/arq-campo-imagem/arq-campo-imagem.component';
import { ComprovantesService } from '../comprovantes.service';
import { FormasPagamentoService } from '../formas-pagamento.service';
import { formasParaClientes } from '../formas-pagamento.rules';
import { type RegistroPago, valorParaColar } from '../info-pagamento.rules';
import type { TipoRegistro } from '../registro-financeiro.model';
import { valorEmAberto } from '../registro-financeiro.rules';

/** A client pays outside of the app, with what the establishment has published for it, and sends the proof. */
@Component({
  selector: 'app-modal-pagamento-online',
  imports: [
    ArqCampoImagemComponent,
    FormCampoMarcarComponent,
    IMPORTS_FORMULARIO,
    IonButton,
    NavModalComponent,
    UtilsFormatarValorPipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './modal-pagamento-online.component.html',
  styleUrl: './modal-pagamento-online.component.css',
})
export class ModalPagamentoOnlineComponent {
  static readonly classeModal = 'modal-pagamento-online';

  readonly tipo = input.required<TipoRegistro>();
  readonly info = input.required<RegistroPago>();
  readonly fechar = input.required<FecharModal<never>>();

  private readonly comprovantes = inject(ComprovantesService);
  private readonly formasPagamento = inject(FormasPagamentoService);
  private readonly modais = inject(ModaisService);
  private readonly comLoading = comLoading();

  /**
   * Both fields are required and start empty; the effect below fills the first, the receipt has to
   * come from the client.
   */
  protected readonly formulario = new FormGroup({
    formaPagamento: escolha<string>(null, Validators.required),
    arquivo: new FormControl<Imagem | Arquivo | null>(null, Validators.required),
  });
  /** What is left of it. */
  protected readonly valor = computed(() =>
    valorEmAberto({ tipo: this.tipo(), registro: this.info() }),
  );
  protected readonly valorParaColar = valorParaColar;
  protected readonly form = viewChild(FormFormularioDirective);

  protected readonly formas = toSignal(
    this.formasPagamento.obterOpcoesFormasPagamento().pipe(map(formasParaClientes)),
  );
  /**
   * Undefined until the first choice. It subscribes while the fields are created, before the
   * effect runs, so it also sees the preselected value.
   */
  private readonly escolhida = toSignal(
    this.formulario.controls.formaPagamento.valueChanges.pipe(map(converterOptionValor)),
  );
  protected readonly forma = computed(() =>
    this.formas()?.find(({ valor }) => valor === this.escolhida()),
  );

  constructor() {
    effect(() => {
      const [primeira] = this.formas() ?? [];
      const { formaPagamento } = this.formulario.controls;
      // Keeps a choice already made when the list emits again, and does nothing while the list is
      // loading or empty.
      if (primeira && !formaPagamento.value) {
        untracked(() => formaPagamento.setValue(primeira.valor));
      }
    });
  }

  /**
   * The copied text is repeated in the message, so the client can see what was put on the
   * clipboard.
   */
  protected copiar(texto: string): Promise<void> {
    return this.modais.copiarTexto(texto, `Informação copiada!\n${texto}`);
  }

  protected async enviar(): Promise<void> {
    const { id } = this.info();
    const { formaPagamento, arquivo } = this.formulario.getRawValue();
    const pgto = {
      formaPagamento: converterOptionValor(formaPagamento) as string,
      comprovante: { arquivo },
    };
    const enviado = await this.comLoading('Salvando comprovante...', async () => {
      // The record must have been saved before, since its `id` is taken as present. `valor` is
      // read at this moment, so it is the amount open when sending.
      const envio = { id: id!, valor: this.valor(), pgto };
      await this.comprovantes.enviarComprovantePagamentoOnline(this.tipo(), envio);
      // Marks success: if the service rejects, this line is not reached.
      return true;
    });
    // The role lets the opener tell a sent receipt from a plain close.
    if (enviado) await this.fechar()({ role: 'comprovante-enviado' });
  }
}
