/*
 * Shows one entry of a pet's care record and lets those with the right to it change or delete it.
 * The pet and the entry come from the address; `TelaEdicao` supplies the common steps of reading,
 * saving and deleting, and this class hands it the matching calls of `PetshopService`. The stored
 * entry, the user and the staff permission together decide `podeEditar`, which drives the form's
 * read-only state, the delete button and whether the controls are enabled.
 */
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { ActivatedRoute } from '@angular/router';
import { OpcoesCategoriaControle, type CategoriaControle } from '../../core/enums/pet';
import { PermissoesService } from '../../core/identity/permissoes.service';
import { I18N } from '../../core/tokens';
import { aoMudar } from '../../forms/ao-mudar';
import { escolha } from '../../forms/escolha';
import { FormCampoDataHoraComponent } from '../../forms/form-campo-data-hora/form-campo-data-hora.component';
import { FormCampoMarcarComponent } from '../../forms/form-campo-marcar/form-campo-marcar.component';
import { FormCampoTextoComponent } from '../../forms/form-campo-texto/form-campo-texto.component';
import { IMPORTS_EDICAO } from '../../forms/imports-formulario';
import { TelaEdicao } from '../../forms/tela-edicao';
import type { ControleAnimal } from '../pet.model';
import { PetshopService } from '../petshop.service';
import { podeEditarRegistro } from '../registro-clinico.rules';

/** An entry of a pet's care record. What the staff wrote, customers only read. */
@Component({
  selector: 'app-controle-animal',
  imports: [
    FormCampoDataHoraComponent,
    FormCampoMarcarComponent,
    FormCampoTextoComponent,
    IMPORTS_EDICAO,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <form-tela
      titulo="Controle Animal"
      [formGroup]="formulario"
      [carregando]="carregando()"
      [somenteLeitura]="!podeEditar()"
      (formSubmit)="salvar()"
    >
      <form-linha rotulo="Data">
        <form-campo-data-hora formControlName="data" formCampoFormulario />
      </form-linha>
      <form-linha rotulo="Categoria">
        <form-campo-marcar formControlName="categoria" formCampoFormulario [opcoes]="categorias" />
      </form-linha>
      <form-linha rotulo="Nome">
        <ion-input formControlName="nome" formCampoFormulario autocapitalize="words" />
      </form-linha>
      <form-linha rotulo="Descrição / Observações">
        <form-campo-texto formControlName="descricao" formCampoFormulario />
      </form-linha>
      @if (guardado() && podeEditar()) {
        <ion-button rodape fill="clear" color="danger" (utilsClick)="excluir()">Excluir</ion-button>
      }
    </form-tela>
  `,
})
export class ControleAnimalComponent extends TelaEdicao<ControleAnimal> {
  private readonly permissoes = inject(PermissoesService);
  private readonly petshop = inject(PetshopService);
  /**
   * Read once, when the screen is created; reads, saves and deletes all use this pet.
   */
  private readonly pet = inject(ActivatedRoute).snapshot.params['pet'] as string;

  /**
   * The keys have to match the `formControlName` values in the template. A new entry starts with
   * the current time, and only the description may stay empty.
   */
  readonly formulario = new FormGroup({
    data: new FormControl<Date | null>(inject(I18N).obterHorarioAtual(), Validators.required),
    categoria: escolha<CategoriaControle>(null, Validators.required),
    nome: new FormControl<string | null>(null, Validators.required),
    descricao: new FormControl<string | null>(null),
  });

  protected readonly categorias = OpcoesCategoriaControle;
  /**
   * `toSignal` subscribes at once, and that starts the reading. An address that ends in
   * `adicionar` has no `id` parameter.
   */
  protected readonly controle = toSignal(
    this.lerRegistro('id', (id) => this.petshop.obterControleAnimal(this.pet, id)),
  );
  /**
   * Undefined until the permission arrives; `podeEditar` turns that into false, so nobody counts
   * as staff before it is known.
   */
  private readonly equipe = toSignal(this.permissoes.possuiPermissaoEstabelecimento());
  private readonly usuario = toSignal(this.permissoes.idUsuario$);
  /**
   * Without a stored entry both `id` and `autor` are undefined, which is how the rule sees a new
   * one. The result is worked out again whenever the entry, the user or the permission changes.
   */
  protected readonly podeEditar = computed(() => {
    const { id, usuario: autor } = this.guardado() ?? {};
    return podeEditarRegistro({ id, autor }, this.usuario(), !!this.equipe());
  });

  constructor() {
    super();
    // Access can change after the form is built, as its sources arrive one by one. Without
    // `emitEvent: false`, each switch would also emit `valueChanges` and `statusChanges`, as if
    // the content had changed.
    aoMudar(this.podeEditar, (pode) => {
      if (pode) this.formulario.enable({ emitEvent: false });
      else this.formulario.disable({ emitEvent: false });
    });
  }

  protected salvar() {
    return this.salvarRegistro((controle) => this.petshop.salvarControleAnimal(this.pet, controle));
  }

  protected excluir() {
    return this.excluirRegistro('Você tem certeza que deseja excluir este Registro?', (id) =>
      this.petshop.excluirControleAnimal(this.pet, id),
    );
  }
}
