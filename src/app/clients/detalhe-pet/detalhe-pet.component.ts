/*
 * Shows one pet, its health control records and the people responsible for it, and lets staff add
 * or remove such a person. The id from the route selects the pet, whose stream is the source of
 * the page's data, the filled-in fields and the list of contacts. Adding and removing both end in
 * the same service call under a loading message; neither touches the lists here, which follow what
 * the service's streams emit.
 */
import { AsyncPipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonItem } from '@ionic/angular/ion-item';
import { combineLatest, map, of, switchMap } from 'rxjs';
import { comLoading } from '../../core/dialogs/com-loading';
import { ModaisService } from '../../core/dialogs/modais.service';
import { UtilsClickDirective } from '../../core/display/utils-click.directive';
import { UtilsFormatarDataPipe } from '../../core/display/utils-formatar-data.pipe';
import { UtilsMascaraPipe } from '../../core/display/utils-mascara.pipe';
import { PermissoesProfissional } from '../../core/enums/profissional';
import { ProfissionaisService } from '../../core/establishment/profissionais.service';
import { PermissoesService } from '../../core/identity/permissoes.service';
import { NavAbrirWhatsappDirective } from '../../core/navigation/nav-abrir-whatsapp.directive';
import { NavCabecalhoComponent } from '../../core/navigation/nav-cabecalho/nav-cabecalho.component';
import { NavLigarDirective } from '../../core/navigation/nav-ligar.directive';
import { NavLinkDirective } from '../../core/navigation/nav-link.directive';
import { FormUtils } from '../../core/utils/form-utils';
import type { Opcao } from '../../core/utils/opcao.model';
import { ConteudoAccordionComponent } from '../../media/collapsible-list/conteudo-accordion.component';
import { ImagemComponent } from '../../media/files/imagem/imagem.component';
import { CAMPOS_BUSCA_CLIENTE_PETS } from '../cliente.rules';
import { ClientesService } from '../clientes.service';
import type { Pet } from '../pet.model';
import { PetshopService } from '../petshop.service';
import { CamposPreenchidosComponent, type Campo } from '../widgets/campos-preenchidos.component';

/** A pet with what was done for its health, and who looks after it. */
@Component({
  selector: 'app-detalhe',
  imports: [
    AsyncPipe,
    CamposPreenchidosComponent,
    ConteudoAccordionComponent,
    ImagemComponent,
    IonButton,
    IonContent,
    IonItem,
    NavAbrirWhatsappDirective,
    NavCabecalhoComponent,
    NavLigarDirective,
    NavLinkDirective,
    UtilsClickDirective,
    UtilsFormatarDataPipe,
    UtilsMascaraPipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './detalhe-pet.component.html',
  styleUrl: './detalhe-pet.component.css',
})
export class DetalhePetComponent {
  private readonly clientes = inject(ClientesService);
  private readonly comLoading = comLoading();
  /**
   * The pipe is used as a plain formatter in `campos`, so it is created by hand and needs no
   * provider.
   */
  private readonly data = new UtilsFormatarDataPipe();
  private readonly modais = inject(ModaisService);
  private readonly permissoes = inject(PermissoesService);
  private readonly petshop = inject(PetshopService);
  /**
   * Read once when the component is created; the streams and both changes below are bound to this
   * id.
   */
  private readonly id = inject(ActivatedRoute).snapshot.params['pet'] as string;

  /**
   * Source of `dados$` and of `responsaveis$`. The latter replaces its contact subscriptions
   * whenever the pet emits, and returns `of([])` when there are no ids, since combineLatest on an
   * empty array completes without a value and the list would never arrive.
   */
  private readonly pet$ = this.petshop.obterPet(this.id);

  /**
   * Gathers what the template needs into one object. `carregado` separates a pet that is missing
   * from one that may yet come: with a pet it is true, without one it is true only when the
   * permission service's `cache` is not set. `campos` passes a missing pet through instead of
   * building rows from it.
   */
  protected readonly dados$ = inject(FormUtils).combineLatestObj({
    pet: this.pet$,
    /** Offline a pet that this device never read is missing, too. */
    carregado: this.pet$.pipe(map((pet) => !!pet || !this.permissoes.cache)),
    negado: this.petshop.petNegado(this.id),
    campos: this.pet$.pipe(map((pet) => pet && this.campos(pet))),
    e: this.petshop.estabelecimento$,
    equipe: this.permissoes.possuiPermissaoEstabelecimento(),
    visualizarTelefone: inject(ProfissionaisService).possuiPermissao(
      PermissoesProfissional.clientesPodeVisualizarTelefone,
    ),
  });

  /**
   * Depends on the route's id alone, so it can be read even before the pet has arrived.
   */
  protected readonly controles$ = this.petshop.obterRegistrosControleAnimal(this.id);
  /** Each with the file's id, also while the file itself is not there. */
  protected readonly responsaveis$ = this.pet$.pipe(
    map((pet) => pet?.responsaveis ?? []),
    switchMap((ids) =>
      ids.length
        ? combineLatest(
            ids.map((id) =>
              this.clientes.obterContato(id).pipe(map((cliente) => ({ ...cliente, usuario: id }))),
            ),
          )
        : of([]),
    ),
  );

  /**
   * Lets the user pick a client in a search dialog, which is imported on first use to keep it out
   * of this page's own bundle.
   */
  protected async adicionarResponsavel(): Promise<void> {
    const { role, data } = await this.modais.abrirModal<Opcao<string> | null>(
      () =>
        import('../../forms/form-campo-autocomplete/form-campo-autocomplete-modal.component').then(
          (m) => m.FormCampoAutocompleteModalComponent,
        ),
      {
        fnBusca: this.clientes.buscaClientes({ campos: CAMPOS_BUSCA_CLIENTE_PETS }),
        nrCaracteresBusca: 0,
        labelsExtras: ['apelido', 'strTelefone', 'nomePets'],
        iconeAvatarPadrao: 'assets/contato.svg',
      },
    );
    // Closing the dialog any other way, or without a choice, changes nothing.
    if (role !== 'selecionar' || !data) return;
    // The option's `valor` is the client's id. The call leaves out the third argument, which
    // `removerResponsavel` sets to false.
    await this.comLoading('Salvando...', () =>
      this.petshop.adicionarRemoverResponsavel(this.id, data.valor),
    );
  }

  /**
   * Takes the id that `responsaveis$` adds as `usuario`, which is there even when the contact
   * could not be read.
   */
  protected async removerResponsavel(cliente: string): Promise<void> {
    const sim = await this.modais.confirmacao(
      'Você tem certeza que deseja remover este Responsável?',
      'Atenção',
    );
    // Without a clear yes the person stays linked to the pet.
    if (!sim) return;
    await this.comLoading('Salvando...', () =>
      this.petshop.adicionarRemoverResponsavel(this.id, cliente, false),
    );
  }

  private campos(pet: Pet): Campo[] {
    const { dataNascimento: nascimento, castrado } = pet;
    // Formats the same birth date with different patterns; it is called only when there is a date.
    const data = (padrao: string) => this.data.transform(nascimento, padrao);
    // Label and value pairs in display order. The birthday row joins the date and the full age,
    // and stays empty without a date. Neutering has three states: true gives 'Sim', false gives
    // 'Não', and an unknown value gives false, so that "not recorded" isn't shown as a no.
    return [
      ['Nome:', pet.nome],
      ['Data Nascimento:', nascimento && `${data('dd/MM/yyyy')} - ${data('idadeCompleta')}`],
      ['Sexo:', pet.sexo],
      ['Raça:', pet.raca],
      ['Pelagem:', pet.pelagem],
      ['Castrado:', castrado ? 'Sim' : castrado === false && 'Não'],
      ['Ração de Preferência:', pet.racao],
      ['Observações:', pet.observacoes],
    ];
  }
}
