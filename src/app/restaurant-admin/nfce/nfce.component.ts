/*
 * Edits the settings with which an establishment issues its consumer invoices: its tax number, the
 * nature of the operation, access tokens and the carrier. There is one such record for each
 * establishment, so it is read without an id from the address. While the screen is subscribed to
 * dados$, the kind of document chosen for the carrier decides how the carrier's number is checked.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { tap } from 'rxjs';
import { OpcoesTipoDoc, TipoDoc } from '../../core/enums/estabelecimento';
import { mudanca } from '../../core/utils/mudanca';
import { escolha } from '../../forms/escolha';
import { FormCampoMarcarComponent } from '../../forms/form-campo-marcar/form-campo-marcar.component';
import { FormMascaraDirective } from '../../forms/form-mascara.directive';
import { IMPORTS_EDICAO } from '../../forms/imports-formulario';
import { exigir } from '../../forms/regras-campos';
import { TelaEdicao } from '../../forms/tela-edicao';
import { Validadores } from '../../forms/validadores';
import type { ConfigNfce } from '../../restaurant/nfce.model';
import { NfceService } from '../../restaurant/nfce.service';

/**
 * A function and not a shared control, because a control can belong to one group only.
 */
const texto = () => new FormControl<string | null>(null);
const textoExigido = () => new FormControl<string | null>(null, Validators.required);

/** With what the consumers' tax invoices are made out. */
@Component({
  selector: 'app-nfce',
  imports: [FormCampoMarcarComponent, FormMascaraDirective, IMPORTS_EDICAO],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './nfce.component.html',
})
export class NfceComponent extends TelaEdicao<ConfigNfce> {
  private readonly nfce = inject(NfceService);

  protected readonly tiposDoc = OpcoesTipoDoc;
  /**
   * Each campo is the name of a control in transportador, letter for letter, so a name has to
   * change in both places together.
   */
  protected readonly dadosTransportador = [
    { campo: 'instricaoEstadual', rotulo: 'Inscrição Estadual' },
    { campo: 'endereco', rotulo: 'Endereço' },
    { campo: 'municipio', rotulo: 'Município' },
    { campo: 'uf', rotulo: 'UF' },
  ];

  /**
   * Kept in a field of its own because the form, dados$ and conferirDocumento all use it. It has
   * to be initialized before them.
   */
  private readonly transportador = new FormGroup({
    nome: texto(),
    tipoDocumento: escolha<TipoDoc>(),
    numeroDocumento: texto(),
    instricaoEstadual: texto(),
    endereco: texto(),
    municipio: texto(),
    uf: texto(),
  });

  /**
   * The token for production is required, the one for homologation is optional. The nature of the
   * operation begins with a usual text that can be changed.
   */
  readonly formulario = new FormGroup({
    cnpj: new FormControl<string | null>(null, [Validators.required, Validadores.cnpj]),
    naturezaOperacao: new FormControl('VENDA AO CONSUMIDOR', Validators.required),
    focusNFe: new FormGroup({ tokenProducao: textoExigido(), tokenHomologacao: texto() }),
    transportador: this.transportador,
  });

  /**
   * The tap keeps the rule for the document number in step with its kind, whether this comes from
   * the stored record or from a choice on the screen.
   */
  protected readonly dados$ = this.formUtils.combineLatestObj({
    config: this.lerDoEstabelecimento(() => this.nfce.obterConfiguracoes()),
    tipoDocumento: mudanca<TipoDoc | null>(
      this.transportador.controls.tipoDocumento,
      true,
      true,
    ).pipe(tap((tipo) => this.conferirDocumento(tipo))),
  });

  protected salvar() {
    return this.salvarRegistro((config) => this.nfce.salvarConfiguracoes(config));
  }

  /**
   * Without a kind of document the number is not required. TipoDoc.CNPJ selects the check for that
   * number, and any other kind is checked as a CPF.
   */
  private conferirDocumento(tipo: TipoDoc | null): void {
    const { numeroDocumento } = this.transportador.controls;
    const numero = tipo === TipoDoc.CNPJ ? Validadores.cnpj : Validadores.cpf;
    exigir(numeroDocumento, !!tipo, numero);
  }
}
