/*
 * Edits the receipt settings of the current establishment. They are read by the establishment's id
 * into dados$, next to whether printing of client payment receipts is switched on, and salvar
 * writes the form's document back under the same id.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { Funcionalidades } from '../../../core/enums/estabelecimento';
import type { ConfigReciboPagamentoClientes } from '../../../core/establishment/estabelecimento.model';
import { EstabelecimentosService } from '../../../core/establishment/estabelecimentos.service';
import type { Imagem } from '../../../core/files/imagem.model';
import { PermissoesService } from '../../../core/identity/permissoes.service';
import { escolha } from '../../../forms/escolha';
import { FormCampoTextoComponent } from '../../../forms/form-campo-texto/form-campo-texto.component';
import { IMPORTS_EDICAO } from '../../../forms/imports-formulario';
import { TelaEdicao } from '../../../forms/tela-edicao';
import { ArqCampoImagemComponent } from '../../../media/files/arq-campo-imagem/arq-campo-imagem.component';

/** What stands on the receipts for clients. */
@Component({
  selector: 'app-recibos',
  imports: [ArqCampoImagemComponent, FormCampoTextoComponent, IMPORTS_EDICAO],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './recibos.component.html',
})
export class RecibosComponent extends TelaEdicao<ConfigReciboPagamentoClientes> {
  private readonly estabelecimentos = inject(EstabelecimentosService);

  /**
   * The two yes-or-no choices start at false and are required, so they count as answered from the
   * start. The image, header and footer may stay null. The form has to be declared before dados$,
   * whose reading is set up as the class is built.
   */
  readonly formulario = new FormGroup({
    icone: new FormControl<Imagem | null>(null),
    dataProximoPagamento: escolha<boolean>(false, Validators.required),
    imprimeDuasVias: escolha<boolean>(false, Validators.required),
    cabecalho: new FormControl<string | null>(null),
    rodape: new FormControl<string | null>(null),
  });

  protected readonly dados$ = this.formUtils.combineLatestObj({
    recibos: this.lerDoEstabelecimento((id) =>
      this.estabelecimentos.obterConfigReciboPagamentoClientes(id),
    ),
    impressao: inject(PermissoesService).funcionalidadeHabilitada(
      Funcionalidades.financeiroImpressaoReciboPagamentoClientes,
    ),
  });

  /**
   * The settings are stored per establishment and do not carry its id themselves, so it is passed
   * beside them. The non-null assertion is for the compiler only and relies on an establishment
   * being current when the user saves.
   */
  protected salvar() {
    return this.salvarDocumento((config) =>
      this.estabelecimentos.salvarConfigReciboPagamentoClientes(this.estabelecimento!, config),
    );
  }
}
