/*
 * Edits a pet, new or stored, on top of the TelaEdicao base class. The route decides which: a pet
 * parameter means a stored one, and a cliente parameter fills in who looks after it. Whether the
 * user is staff arrives as a stream and settles if that person must be named and where the screen
 * leads afterwards. salvar leaves the pet's id in salvo, where sair picks it up for the path.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { ActivatedRoute } from '@angular/router';
import { firstValueFrom, tap } from 'rxjs';
import { OpcoesSexoPet, type SexoPet } from '../../core/enums/pet';
import { OpcoesSimNao } from '../../core/enums/geral';
import type { Imagem } from '../../core/files/imagem.model';
import { PermissoesService } from '../../core/identity/permissoes.service';
import { NavegarPara } from '../../core/navigation/navegacao.actions';
import { escolha } from '../../forms/escolha';
import { FormCampoAutocompleteComponent } from '../../forms/form-campo-autocomplete/form-campo-autocomplete.component';
import { FormCampoDiaMesAnoComponent } from '../../forms/form-campo-dia-mes-ano/form-campo-dia-mes-ano.component';
import { FormCampoRadioComponent } from '../../forms/form-campo-radio/form-campo-radio.component';
import { FormCampoTextoComponent } from '../../forms/form-campo-texto/form-campo-texto.component';
import { IMPORTS_EDICAO } from '../../forms/imports-formulario';
import { exigir } from '../../forms/regras-campos';
import { TelaEdicao } from '../../forms/tela-edicao';
import { ArqCampoImagemComponent } from '../../media/files/arq-campo-imagem/arq-campo-imagem.component';
import { CAMPOS_BUSCA_CLIENTE_PETS } from '../cliente.rules';
import { ClientesService } from '../clientes.service';
import type { Pet } from '../pet.model';
import { PetshopService } from '../petshop.service';

/** A pet's own data. The staff says who looks after a new one; a customer's is his own. */
@Component({
  selector: 'app-formulario',
  imports: [
    ArqCampoImagemComponent,
    FormCampoAutocompleteComponent,
    FormCampoDiaMesAnoComponent,
    FormCampoRadioComponent,
    FormCampoTextoComponent,
    IMPORTS_EDICAO,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './formulario-pet.component.html',
})
export class FormularioPetComponent extends TelaEdicao<Pet> {
  private readonly clientes = inject(ClientesService);
  private readonly petshop = inject(PetshopService);
  private readonly equipe$ = inject(PermissoesService).possuiPermissaoEstabelecimento();
  /**
   * Read once from the snapshot. Field initialisers run from top to bottom, so this has to stand
   * above the form, which takes cliente from it.
   */
  private readonly parametros = inject(ActivatedRoute).snapshot.params;

  /**
   * responsavel is a single choice that exists in the form alone; salvar turns it into the list
   * responsaveis. It has to be set up before equipe below, whose tap reaches for this control as
   * soon as the permission is known.
   */
  readonly formulario = new FormGroup({
    responsavel: escolha<string>(this.parametros['cliente'] ?? null),
    nome: new FormControl<string | null>(null, Validators.required),
    foto: new FormControl<Imagem | null>(null),
    dataNascimento: new FormControl<string | null>(null),
    sexo: escolha<SexoPet>(),
    raca: new FormControl<string | null>(null),
    pelagem: new FormControl<string | null>(null),
    castrado: escolha<boolean>(),
    racao: new FormControl<string | null>(null),
    observacoes: new FormControl<string | null>(null),
  });

  protected readonly opcoesSexo = OpcoesSexoPet;
  protected readonly opcoesSimNao = OpcoesSimNao;
  protected readonly buscarCliente = this.clientes.buscaClientes({
    campos: CAMPOS_BUSCA_CLIENTE_PETS,
  });

  protected readonly pet = toSignal(this.lerRegistro('pet', (id) => this.petshop.obterPet(id)));
  /** Who looks after a stored pet is changed on its page. */
  protected readonly equipe = toSignal(
    this.equipe$.pipe(
      tap((equipe) =>
        exigir(this.formulario.controls.responsavel, equipe && !this.parametros['pet']),
      ),
    ),
  );
  protected readonly novo = !this.parametros['pet'];
  /**
   * Id of the pet from the last save, null until then. It links salvar, which sets it, with sair,
   * which builds the staff's path from it.
   */
  private salvo: string | null = null;

  protected salvar() {
    return this.salvarRegistro(async (alteracoes) => {
      // responsavel is taken out here so that it never reaches salvarPet under that name, not even
      // for a stored pet.
      const { responsavel, ...pet } = alteracoes as Partial<Pet> & { responsavel?: string | null };
      // A new pet with responsavel "c1" is saved with responsaveis ["c1"]. For a stored pet, or
      // when nobody was chosen, the key is left out altogether instead of being sent empty.
      const responsaveis = this.novo && responsavel ? { responsaveis: [responsavel] } : {};
      this.salvo = await this.petshop.salvarPet({ ...pet, ...responsaveis });
      // The comparison with false is deliberate: equipe() is undefined until the permission has
      // arrived, and that must not count as being a customer. The call is not awaited, so the
      // answer of the save does not wait for it.
      if (this.salvo && this.novo && this.equipe() === false) {
        void this.clientes.cadastrarSeNovo(this.estabelecimento);
      }
      // An empty result is passed on as it is, so the base class gets an object with an id just
      // when there is one.
      return this.salvo && { id: this.salvo };
    });
  }

  /** The staff goes on with the pet, everybody else back to where the form was opened. */
  protected override async sair(): Promise<void> {
    // Here an undefined equipe() counts as not being staff, so without a known permission the way
    // back is taken.
    if (!this.equipe()) return super.sair();
    const e = await firstValueFrom(this.petshop.estabelecimento$);
    this.store.dispatch(new NavegarPara({ caminho: `/e/${e}/pets/${this.salvo}`, nivel: -1 }));
  }
}
