/*
 * Gathers the streams behind the page of one client. The id is taken from the route, and the
 * contact, pets, remarks and agreements are all looked up by it. dados$ joins the contact with the
 * features and permissions that decide what the template may show, while observacoes$ and
 * convenios$ stay separate streams. The contact passes through detalharCliente once, and the
 * labelled lines made by campos are built from that result.
 */
import { AsyncPipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { Store } from '@ngxs/store';
import { addIcons } from 'ionicons';
import { add, cashOutline, chatbubblesOutline } from 'ionicons/icons';
import { combineLatest, filter, map, of, switchMap } from 'rxjs';
import { BotaoIconeDirective } from '../../core/display/botao-icone.directive';
import { UtilsFormatarDataPipe } from '../../core/display/utils-formatar-data.pipe';
import { UtilsMascaraPipe } from '../../core/display/utils-mascara.pipe';
import { Funcionalidades } from '../../core/enums/estabelecimento';
import { PermissoesProfissional } from '../../core/enums/profissional';
import { ProfissionaisService } from '../../core/establishment/profissionais.service';
import { FormatarDados } from '../../core/format/formatar-dados';
import { PermissoesService } from '../../core/identity/permissoes.service';
import { NavAbrirWhatsappDirective } from '../../core/navigation/nav-abrir-whatsapp.directive';
import { NavCabecalhoComponent } from '../../core/navigation/nav-cabecalho/nav-cabecalho.component';
import { NavLigarDirective } from '../../core/navigation/nav-ligar.directive';
import { NavLinkDirective } from '../../core/navigation/nav-link.directive';
import { compartilhar } from '../../core/utils/fluxos';
import { FormUtils } from '../../core/utils/form-utils';
import { BtnFidelizacaoPontosComponent } from '../../finance/widgets/fidelizacao-pontos/btn-fidelizacao-pontos.component';
import { ConteudoAccordionComponent } from '../../media/collapsible-list/conteudo-accordion.component';
import { ImagemComponent } from '../../media/files/imagem/imagem.component';
import { GeoEnderecoComponent } from '../../media/maps/geo-endereco/geo-endereco.component';
import { ClientesState } from '../../shell/states/clientes.state';
import { detalharCliente, type ClienteDetalhado } from '../cliente.rules';
import { ClientesService } from '../clientes.service';
import { PetshopService } from '../petshop.service';
import { CamposPreenchidosComponent, type Campo } from '../widgets/campos-preenchidos.component';
import { ListagemAvaliacoesComponent } from './listagem-avaliacoes.component';
import { ListagemProntuariosComponent } from './listagem-prontuarios.component';
import { PacotesClienteComponent } from './pacotes-cliente.component';
import { SecaoAgendamentosFuturosComponent } from './secao-agendamentos-futuros.component';

/** All that the establishment keeps about one client. */
@Component({
  selector: 'app-detalhe',
  imports: [
    AsyncPipe,
    BotaoIconeDirective,
    BtnFidelizacaoPontosComponent,
    CamposPreenchidosComponent,
    ConteudoAccordionComponent,
    GeoEnderecoComponent,
    ImagemComponent,
    IonButton,
    IonContent,
    IonIcon,
    IonItem,
    IonToolbar,
    ListagemAvaliacoesComponent,
    ListagemProntuariosComponent,
    NavAbrirWhatsappDirective,
    NavCabecalhoComponent,
    NavLigarDirective,
    NavLinkDirective,
    PacotesClienteComponent,
    SecaoAgendamentosFuturosComponent,
    UtilsFormatarDataPipe,
    UtilsMascaraPipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './detalhe-cliente.component.html',
  styleUrls: ['../../core/display/floating-button.css', './detalhe-cliente.component.css'],
})
export class DetalheClienteComponent {
  private readonly clientes = inject(ClientesService);
  /**
   * Made by hand because campos calls transform from code; listing the pipe in imports only makes
   * it available to the template.
   */
  private readonly data = new UtilsFormatarDataPipe();
  private readonly formatar = inject(FormatarDados);
  private readonly permissoes = inject(PermissoesService);
  private readonly profissionais = inject(ProfissionaisService);
  private readonly petshop = inject(PetshopService);

  /**
   * Read once from the snapshot, so an instance stays with the client it was created for. The name
   * must match the route's parameter: the cast would hide a missing one. The fields below use it
   * while they are initialised, so it has to stand before them.
   */
  protected readonly id = inject(ActivatedRoute).snapshot.params['cliente'] as string;
  /**
   * A missing contact passes through as it is, because detalharCliente is applied only to one that
   * exists. Three entries of dados$ build on this stream: cliente, semCadastro and campos.
   */
  private readonly cliente$ = this.clientes.obterContato(this.id).pipe(
    map((cliente) => cliente && detalharCliente(cliente)),
    compartilhar(),
  );
  /**
   * Used twice in dados$: campos leaves the numbers out without it, and the template gets the
   * plain answer as visualizarTelefone.
   */
  private readonly visualizarTelefone$ = this.profissionais.possuiPermissao(
    PermissoesProfissional.clientesPodeVisualizarTelefone,
  );

  /**
   * Some entries depend on more than one source. semCadastro is true only without a contact and
   * with permissoes.cache unset, so a missing contact while the cache is in use gives false.
   * campos is rebuilt when either the contact or the phone permission changes, and is empty
   * without a contact. pets is read only while its feature is on; otherwise of(null) still gives
   * the entry a value. agendamentosFuturos needs both the feature and the permission: true and
   * false give false.
   */
  protected readonly dados$ = inject(FormUtils).combineLatestObj({
    e: this.clientes.estabelecimento$,
    cliente: this.cliente$,
    /** With another phone the file is elsewhere; an old link still leads here. Offline nobody knows. */
    semCadastro: this.cliente$.pipe(map((cliente) => !cliente && !this.permissoes.cache)),
    campos: combineLatest([this.cliente$, this.visualizarTelefone$]).pipe(
      map(([cliente, comTelefone]) => (cliente ? this.campos(cliente, comTelefone) : [])),
    ),
    pendentes: inject(Store).select(ClientesState.clientesPendentes),
    pets: this.permissoes
      .funcionalidadeHabilitada(Funcionalidades.petshop)
      .pipe(switchMap((habilitada) => (habilitada ? this.petshop.obterPets(this.id) : of(null)))),
    agendamentosFuturos: combineLatest([
      this.permissoes.funcionalidadeHabilitada(Funcionalidades.agendamentos),
      this.profissionais.possuiPermissao(
        PermissoesProfissional.agendaPodeAgendarHorariosOutrasAgendas,
      ),
    ]).pipe(map((condicoes) => condicoes.every(Boolean))),
    mostrarAvaliacoes: this.permissoes.funcionalidadeHabilitada(Funcionalidades.avaliacoesCliente),
    mostrarConvenios: this.permissoes.funcionalidadeHabilitada(Funcionalidades.convenciosCliente),
    pacotesCliente: this.permissoes.funcionalidadeHabilitada(
      Funcionalidades.financeiroPacotesCliente,
    ),
    visualizarTelefone: this.visualizarTelefone$,
  });

  /**
   * Comes from obterCliente, not from the contact above. Remarks give a list of one and a file
   * without them gives an empty list. With no file while the cache is in use nothing is emitted at
   * all, which keeps "not known" apart from "none".
   */
  protected readonly observacoes$ = this.clientes.obterCliente(this.id).pipe(
    // Offline, nobody knows whether a file that was never read here has any.
    filter((cliente) => !!cliente || !this.permissoes.cache),
    map((cliente) => (cliente?.observacoes ? [cliente.observacoes] : [])),
  );
  /**
   * Takes no account of mostrarConvenios, which dados$ hands to the template separately.
   */
  protected readonly convenios$ = this.clientes.obterConveniosCliente(this.id);

  constructor() {
    // The icons are registered under their names so that ion-icon can find them; another one used
    // by name in the template has to be added here too.
    addIcons({ add, cashOutline, chatbubblesOutline });
  }

  /**
   * Pairs each label with its value in a fixed order. Lines without a value are not dropped here
   * but handed on with it missing.
   */
  private campos(cliente: ClienteDetalhado, comTelefone: boolean): Campo[] {
    // Gives null without the permission even if a number is stored, so a hidden number never gets
    // into the list. The key chooses the format, not the field: telefone is formatted as "celular"
    // and telefone2 as "telefone".
    const mascara = (chave: 'celular' | 'telefone', valor: unknown) =>
      comTelefone && valor ? this.formatar.formatarInformacao(chave, valor) : null;
    // The birth date is shown as stored in dataNascimento, whereas the age is worked out from
    // dataNascimentoCompleta.
    return [
      ['Último Acesso:', this.data.transform(cliente.dataUltimoAcesso, 'dd/MM/yyyy HH:mm:ss')],
      ['Nome:', cliente.nome],
      ['Apelido:', cliente.apelido],
      ['E-mail:', cliente.email],
      ['Telefone:', mascara('celular', cliente.telefone)],
      ['Telefone 2:', mascara('telefone', cliente.telefone2)],
      ['Data Nascimento:', cliente.dataNascimento],
      ['Idade:', this.data.transform(cliente.dataNascimentoCompleta, 'idadeCompleta')],
      ['Estado Civil:', cliente.estadoCivil],
      ['Sexo:', cliente.sexo],
      ['Profissão:', cliente.profissao],
      ['CPF:', cliente.cpf],
      ['RG:', cliente.rg],
      ['CNPJ:', cliente.cnpj],
      ['Endereço:', cliente.enderecoCompleto],
      ['CEP:', cliente.cep],
      ['Cidade:', cliente.cidade],
    ];
  }
}
