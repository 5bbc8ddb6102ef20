/*
 * Draws one button for each entry of a table and opens that entry's dialog when its button is
 * clicked. An entry couples a label with a function that imports the dialog's code and, where
 * needed, an object of inputs; abrir hands these to ModaisService. What a dialog asks of a service
 * is answered by the fixed observables in DIALOG_DATA. Those providers are not registered by the
 * component here but in the bootstrap of main.ts, so this module is evaluated at startup,
 * whichever page is shown.
 */
import { ChangeDetectionStrategy, Component, inject, type Provider } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { of } from 'rxjs';
import { type CarregarModal, ModaisService } from '../app/core/dialogs/modais.service';
import { AgendasService } from '../app/core/establishment/agendas.service';
import { EstabelecimentosService } from '../app/core/establishment/estabelecimentos.service';
import { PermissoesService } from '../app/core/identity/permissoes.service';
import { FidelizacaoService } from '../app/finance/fidelizacao.service';
import { buscarOpcoes } from '../app/forms/form-busca-opcoes/buscar-opcoes';
import { CadastroService } from '../app/core/identity/cadastro.service';

/**
 * The text serves as both value and label: opcao('Canoas') gives { valor: 'Canoas', label:
 * 'Canoas' }. Two calls with the same text give equal but distinct objects, as with the list and
 * the chosen entry of "Cidades", so a match has to go by valor and not by identity.
 */
const opcao = (label: string) => ({ valor: label, label });
const OPCOES = ['Ana Lima', 'Bia Souza', 'Caio Reis'].map(opcao);
/**
 * Ties the search to the three fixed options, so a dialog passes the text alone.
 */
const fnBusca = (texto: string) => buscarOpcoes(texto, OPCOES);
const PONTO = { latitude: -30.0297, longitude: -51.2312 };
/**
 * Setting src on a real image element starts the load as soon as this module is evaluated, which
 * also means that the module needs a DOM. The SVG has to be encoded because a bare "#", as in the
 * colour #68a, would start the fragment of the URL and cut the picture off.
 */
const FOTO = Object.assign(new Image(), {
  src: `data:image/svg+xml,${encodeURIComponent('<svg xmlns="http://www.w3.org/2000/svg" width="400" height="300"><path fill="#68a" d="M0 0h400v300H0z"/><circle cx="300" cy="80" r="40" fill="#fff"/></svg>')}`,
});

/** What the dialogs read of the back end, which the gallery does not have. */
export const DIALOG_DATA: Provider[] = [
  {
    provide: CadastroService,
    useValue: {
      // of() emits during the subscription and then completes, so the list of one card is there at
      // once and no waiting state can be seen.
      obterCartoes: () =>
        of([{ id: '1', titular: 'ANA LIMA', numero: '**** **** **** 1111', bandeira: 'Visa' }]),
    },
  },
  {
    provide: FidelizacaoService,
    useValue: {
      // informacoes holds markup and not plain text.
      obterConfigFidelizacao: () => of({ formato: 'Pontos', informacoes: '<p>Um por real.</p>' }),
      // saldo is the balance after each row: 45, then 45 - 20 = 25. Nothing computes it, so a
      // change of pontos needs the later saldo values changed by hand.
      consultarPontuacaoCliente: () =>
        of([
          { pontos: 45, descricao: 'Corte masculino, 12/01/2027', saldo: 45 },
          { pontos: -20, descricao: 'Troca por uma barba', saldo: 25 },
        ]),
    },
  },
  { provide: AgendasService, useValue: { obterOpcoesAgenda: () => of(OPCOES) } },
  {
    provide: EstabelecimentosService,
    useValue: { obterEtapaServico: () => of({ agendas: OPCOES.map(({ valor }) => valor) }) },
  },
  {
    provide: PermissoesService,
    useValue: {
      estabelecimento$: of('salao'),
      // This answer and the next are observables of false and not bare booleans, since the callers
      // of such a service subscribe to them. Both say no, so parts that depend on either
      // permission take their "not allowed" branch.
      possuiPermissaoProfissionalEstabelecimento: () => of(false),
      possuiPermissaoAdministradorEstabelecimento: () => of(false),
    },
  },
];

/**
 * The inputs are typed as a plain object, so the compiler does not notice when a dialog renames an
 * input. They can be left out, as for "Endereço" and "Cartões"; abrir then passes an empty object.
 */
type Dialogo = [nome: string, carregar: CarregarModal, entradas?: object];

/**
 * Shared by "Cartões" and "Novo cartão", which differ in the input adicionar alone. It is a
 * function and not a promise, so the import waits for the first click; later calls get the module
 * that is already loaded.
 */
const cartoes = () =>
  import('../app/finance/modal-cartoes/modal-cartoes.component').then(
    (m) => m.ModalCartoesComponent,
  );
/**
 * Shared by "Opções" and "Árvore"; campoTreeview makes the difference between them.
 */
const marcar = () =>
  import('../app/forms/form-campo-marcar-modal/form-campo-marcar-modal.component').then(
    (m) => m.FormCampoMarcarModalComponent,
  );

/**
 * The first item is both the button's text and its track key, so two entries must not share a
 * name. The import paths stay literal because the bundler has to read them to split each dialog
 * into its own chunk. Months count from 0 in the Date of "Termos", so new Date(2027, 0, 4, 9, 30)
 * is 4 January at 9:30; its paragraph is repeated 40 times to make a text long enough to scroll.
 */
const DIALOGOS: Dialogo[] = [
  [
    'Calendário',
    () =>
      import('../app/forms/form-campo-data/form-campo-data-modal.component').then(
        (m) => m.FormCampoDataModalComponent,
      ),
    { valor: '2027-01-14' },
  ],
  ['Opções', marcar, { fnBusca, titulo: 'Agendas' }],
  ['Árvore', marcar, { fnBusca, titulo: 'Agendas', campoTreeview: true }],
  [
    'Busca',
    () =>
      import('../app/forms/form-campo-autocomplete/form-campo-autocomplete-modal.component').then(
        (m) => m.FormCampoAutocompleteModalComponent,
      ),
    { fnBusca, op: OPCOES[0], nrCaracteresBusca: 0 },
  ],
  [
    'Criar opções',
    () =>
      import('../app/forms/form-campo-criar-opcoes/form-campo-criar-opcoes-modal.component').then(
        (m) => m.FormCampoCriarOpcoesModalComponent,
      ),
    { valor: OPCOES, titulo: 'Filiais', labels: ['Código', 'Nome'] },
  ],
  [
    'Conteúdo',
    () =>
      import('../app/media/content/conteudo-campo-conteudo/conteudo-campo-conteudo-modal.component').then(
        (m) => m.ConteudoCampoConteudoModalComponent,
      ),
    { titulo: 'Sobre nós', valor: [{ tipo: 'texto', index: 0, html: '<p>Um texto.</p>' }] },
  ],
  [
    'Foto',
    () => import('../app/media/files/zoom/arq-modal.component').then((m) => m.ArqModalComponent),
    { img: FOTO },
  ],
  [
    'Mapa',
    () =>
      import('../app/media/maps/geo-mapa/geo-modal-mapa.component').then(
        (m) => m.GeoModalMapaComponent,
      ),
    { localizacao: PONTO },
  ],
  [
    'Marcar no mapa',
    () =>
      import('../app/media/maps/geo-mapa/geo-modal-campo-endereco.component').then(
        (m) => m.GeoModalCampoEnderecoComponent,
      ),
    { localizacao: PONTO },
  ],
  [
    'Endereço',
    () =>
      import('../app/media/maps/geo-campo-endereco/geo-modal-endereco-completo.component').then(
        (m) => m.GeoModalEnderecoCompletoComponent,
      ),
  ],
  [
    'Termos',
    () =>
      import('../app/shell/account/modal-aceitacao-termos/modal-aceitacao-termos.component').then(
        (m) => m.ModalAceitacaoTermosComponent,
      ),
    {
      termos: {
        dataAtualizacao: new Date(2027, 0, 4, 9, 30),
        texto: '<h2>Termos</h2>' + '<p>O aplicativo guarda os seus horários.</p>'.repeat(40),
      },
    },
  ],
  [
    'Cidades',
    () =>
      import('../app/shell/home/modal-cidades/modal-cidades.component').then(
        (m) => m.ModalCidadesComponent,
      ),
    { cidades: ['Porto Alegre', 'Canoas', 'Viamão'].map(opcao), cidade: opcao('Canoas') },
  ],
  [
    'Pontos',
    () =>
      import('../app/finance/widgets/fidelizacao-pontos/modal-fidelizacao-pontos.component').then(
        (m) => m.ModalFidelizacaoPontosComponent,
      ),
    { cliente: 'ana' },
  ],
  ['Cartões', cartoes],
  ['Novo cartão', cartoes, { adicionar: true }],
  [
    'Etapa',
    () =>
      import('../app/scheduling/widgets/campo-etapas-agendamento/modal-campo-etapas-agendamento.component').then(
        (m) => m.ModalCampoEtapasAgendamentoComponent,
      ),
    {
      etapa: {
        id: 'lavar',
        nome: 'Lavar',
        servico: 'corte',
        nomeServico: 'Corte',
        agenda: 'Ana Lima',
        inicio: '09:00',
        termino: '09:30',
        duracao: '00:30',
      },
    },
  ],
  [
    'Confirmação',
    () =>
      import('../app/scheduling/agende-agora/modal-confirmacao/modal-confirmacao.component').then(
        (m) => m.ModalConfirmacaoComponent,
      ),
    {
      agendamento: {
        data: '2027-01-14',
        horario: opcao('09:15'),
        termino: '10:30',
        servicos: ['Corte masculino', 'Barba'].map(opcao),
        agendas: [OPCOES[0]],
        mostrarValor: true,
        valor: 75,
      },
    },
  ],
];

@Component({
  selector: 'app-dialogs-gallery',
  imports: [IonButton],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @for (dialogo of dialogos; track dialogo[0]) {
      <ion-button fill="outline" (click)="abrir(dialogo)">{{ dialogo[0] }}</ion-button>
    }
  `,
})
export class DialogsGalleryComponent {
  private readonly modais = inject(ModaisService);
  /**
   * The template can read members of the class but not constants of the module.
   */
  protected readonly dialogos = DIALOGOS;

  /**
   * The empty first slot skips the label, which matters to the template alone.
   */
  protected async abrir([, carregar, entradas = {}]: Dialogo): Promise<void> {
    // The copy keeps the table entry intact if keys of the inputs are added or replaced. It is
    // shallow: nested values such as termos or FOTO are the same objects at every opening.
    await this.modais.abrirModal(carregar, { ...entradas });
  }
}
