/*
 * Edits who is billed for an establishment, along with a boleto entered by hand, in one form that
 * is read and saved as a single document. Loading goes through dados$, which joins the stored
 * configuration, the cities and the document type; saving goes through salvarDocumento of the base
 * class. Two controls act on others: choosing a client can fill in the name, and the document type
 * decides how the document number is checked.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { map, tap } from 'rxjs';
import { ClientesService } from '../../clients/clientes.service';
import { OpcoesTipoDoc, TipoDoc } from '../../core/enums/estabelecimento';
import type { ConfigPagamentoPlataforma } from '../../core/establishment/config-pagamento.model';
import { EstabelecimentosService } from '../../core/establishment/estabelecimentos.service';
import { mudanca } from '../../core/utils/mudanca';
import { isOp } from '../../core/utils/opcoes';
import { escolha } from '../../forms/escolha';
import { FormCampoAutocompleteComponent } from '../../forms/form-campo-autocomplete/form-campo-autocomplete.component';
import { FormCampoDataComponent } from '../../forms/form-campo-data/form-campo-data.component';
import { FormCampoMarcarComponent } from '../../forms/form-campo-marcar/form-campo-marcar.component';
import { FormCampoNumericoComponent } from '../../forms/form-campo-numerico/form-campo-numerico.component';
import { FormCampoTelefoneComponent } from '../../forms/form-campo-telefone/form-campo-telefone.component';
import { FormCampoTextoComponent } from '../../forms/form-campo-texto/form-campo-texto.component';
import { FormMascaraDirective } from '../../forms/form-mascara.directive';
import { IMPORTS_EDICAO } from '../../forms/imports-formulario';
import { exigir } from '../../forms/regras-campos';
import { TelaEdicao } from '../../forms/tela-edicao';
import { Validadores } from '../../forms/validadores';
import { CidadesService } from '../cidades.service';

/**
 * Shared by the required text fields. Being nonNullable, they go back to '' on a reset and not to
 * null, so their type stays string.
 */
const exigido = { nonNullable: true, validators: Validators.required };
/**
 * A function and not a shared control: each field needs a FormControl of its own, or typing in one
 * would change the others.
 */
const texto = () => new FormControl<string | null>(null);

/** Who pays the platform for an establishment, and the boleto that was entered by hand. */
@Component({
  selector: 'app-pagamento',
  imports: [
    FormCampoAutocompleteComponent,
    FormCampoDataComponent,
    FormCampoMarcarComponent,
    FormCampoNumericoComponent,
    FormCampoTelefoneComponent,
    FormCampoTextoComponent,
    FormMascaraDirective,
    IMPORTS_EDICAO,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './config-pagamento.component.html',
})
export class ConfigPagamentoComponent extends TelaEdicao<ConfigPagamentoPlataforma> {
  private readonly estabelecimentos = inject(EstabelecimentosService);

  protected readonly buscarCliente = inject(ClientesService).buscaClientes({
    somenteCadastrados: true,
  });
  protected readonly tiposDoc = OpcoesTipoDoc;

  /**
   * Must stand above dados$, whose initializer already reads the tipoDocumento control; class
   * fields are set in the order in which they are written. The boleto is a nested group, so its
   * valor and the valorMensal outside it are separate amounts.
   */
  readonly formulario = new FormGroup({
    usuario: escolha<string>(),
    nome: new FormControl('', exigido),
    sobrenome: new FormControl('', exigido),
    email: new FormControl('', exigido),
    tipoDocumento: escolha<TipoDoc>(null, Validators.required),
    numeroDocumento: new FormControl('', exigido),
    rua: texto(),
    numero: texto(),
    complemento: texto(),
    bairro: texto(),
    cep: new FormControl<string | null>(null, Validadores.cep),
    cidade: escolha<string>(),
    dataImplantacao: texto(),
    valorMensal: new FormControl<number | null>(null),
    boleto: new FormGroup({
      diaVencimento: new FormControl<number | null>(10),
      exibirMensagemCobranca: escolha<boolean>(true),
      descricao: texto(),
      valor: new FormControl<number | null>(null),
      url: texto(),
      codigoBarras: texto(),
      vencimento: texto(),
      telefone: texto(),
    }),
  });

  /**
   * Each city's valor is replaced by its label, so an option with valor 7 and label "Santos" has
   * "Santos" as both, and the form stores that. The document type is part of the stream for its
   * side effect: each type that comes through sets the rules of the number again by way of
   * conferirDocumento.
   */
  protected readonly dados$ = this.formUtils.combineLatestObj({
    config: this.lerDoEstabelecimento((id) => this.estabelecimentos.obterConfigPagamento(id)),
    // The city is kept by its name.
    cidades: inject(CidadesService)
      .obterTodasOpcoesCidades()
      .pipe(map((cidades) => cidades.map((cidade) => ({ ...cidade, valor: cidade.label })))),
    tipoDocumento: mudanca<TipoDoc | null>(this.formulario.controls.tipoDocumento, true, true).pipe(
      tap((tipo) => this.conferirDocumento(tipo)),
    ),
  });

  constructor() {
    super();
    const { usuario } = this.formulario.controls;
    // The dirty check separates a choice made by the user from a value that the code puts in:
    // patching a stored client into the form leaves the control pristine and the name alone. isOp
    // makes sure that there is a whole option, with a label to take the name from.
    usuario.valueChanges.pipe(takeUntilDestroyed()).subscribe((cliente) => {
      if (isOp(cliente) && usuario.dirty) this.preencherNome(cliente.label);
    });
  }

  /**
   * The configuration is stored under the establishment of the screen, which has to be known by
   * the time of saving; the "!" asserts that and checks nothing.
   */
  protected salvar() {
    return this.salvarDocumento((config) =>
      this.estabelecimentos.salvarConfigPagamento(this.estabelecimento!, config),
    );
  }

  /**
   * Splits a full name at its last space: "A B C" gives nome "A B" and sobrenome "C". A single
   * word goes to sobrenome and leaves nome empty, which the required rule then reports.
   */
  private preencherNome(completo: string): void {
    // A name that is already there wins over the client's, so choosing another client doesn't undo
    // what was typed.
    if (this.formulario.value.nome) return;
    const palavras = completo.split(' ');
    // split gives at least one element, even for an empty text, so pop can't return undefined
    // here.
    const sobrenome = palavras.pop()!;
    this.formulario.patchValue({ nome: palavras.join(' '), sobrenome });
  }

  /**
   * The number is required whatever the type. CNPJ brings the cnpj check and another type the cpf
   * check. With no type chosen numero is cpf as well, but the empty spread leaves it out, so
   * nothing is checked against a kind of document not yet known.
   */
  private conferirDocumento(tipo: TipoDoc | null): void {
    const numero = tipo === TipoDoc.CNPJ ? Validadores.cnpj : Validadores.cpf;
    exigir(this.formulario.controls.numeroDocumento, true, ...(tipo ? [numero] : []));
  }
}
