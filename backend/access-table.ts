import { Funcionalidades } from '../src/app/core/enums/estabelecimento';
import { PermissoesProfissional } from '../src/app/core/enums/profissional';
import {
  administrator,
  administratorWho,
  anybody,
  both,
  changing,
  clientByName,
  creating,
  deleting,
  either,
  generalAdministrator,
  holdingOwnId,
  keeping,
  named,
  nobody,
  not,
  ofEstablishment,
  offered,
  ofKnown,
  ofOneKeeper,
  oneByOne,
  only,
  ownAssessment,
  ownPet,
  self,
  signedIn,
  staff,
  staffWith,
  whereOn,
  type Who,
  worksSomewhere,
} from './access-conditions';
import {
  CLIENT,
  leavingRoom,
  MESSAGE,
  NOTIFICATION,
  PET,
  PET_CARE,
  sentNow,
  short,
  TO_THE_PLATFORM,
  withinReason,
  written,
} from './access-fields';
import {
  approvedByPlatform,
  editsBookings,
  editsClinicalRecords,
  editsEntries,
  editsMenu,
  editsOrders,
  editsServices,
  fileRecord,
  freeShortName,
  keepingPhone,
  notBelowItself,
  PLATFORM_SETTINGS,
} from './access-records';

/** What the form of a tab edits. */
const TAB_FORM = ['data', 'agendas', 'cliente', 'clienteNaoCadastrado', 'observacoes'];

const E = '/estabelecimentos/{e}';

/**
 * Who may read and write which document. The first row that fits a path holds; what no row names is closed.
 * `{...}` at the end of a path stands for whatever lies below. A denied read is asked again by the app for
 * ever: only what its screens never ask for may be closed to somebody who sees them.
 */
export const TABLE: readonly [path: string, read: Who, write: Who][] = [
  // The platform
  ['/versoesAplicativo/{id}', anybody, generalAdministrator],
  ['/opcoes/{id}', anybody, nobody],
  ['/categorias/{id}', anybody, generalAdministrator],
  ['/cidades/{id}', anybody, generalAdministrator],
  ['/configuracoes/termosUso', anybody, generalAdministrator],
  ['/site/tarvo/contatos/{id}', generalAdministrator, generalAdministrator],
  ['/site/{...}', anybody, generalAdministrator],
  ['/verificacaoSms/{id}', generalAdministrator, nobody],
  [
    '/mensagensAplicativo/{id}',
    generalAdministrator,
    either(both(creating, written(TO_THE_PLATFORM), sentNow, withinReason), generalAdministrator),
  ],
  ['/logsBrowser/{id}', nobody, both(creating, either(worksSomewhere, short))],
  ['/erros/{version}/ocorrencias/{id}', nobody, both(creating, either(worksSomewhere, short))],
  ['/imagens/{id}', oneByOne, both(short, fileRecord)],
  ['/anexos/{id}', both(signedIn, oneByOne), both(short, fileRecord)],

  // A person
  ['/contas/{uid}', ({ keys, session }) => session?.uid === keys['uid'], nobody],
  ['/usuarios/{p}', either(self, generalAdministrator), nobody],
  ['/usuarios/{p}/cartoes/{id}', self, both(self, deleting)],
  ['/permissoes/{p}', either(self, generalAdministrator), nobody],
  [
    '/notificacoes/metodos/aplicativo/{id}',
    named('usuario'),
    both(named('usuario'), only('dataVisualizacao'), written(NOTIFICATION)),
  ],
  [
    '/notificacoes/info/tokens/{id}',
    named('usuario'),
    both(named('usuario'), short, holdingOwnId('id')),
  ],
  [
    '/notificacoes/info/creditos/{id}',
    ofEstablishment('administrador', 'profissional'),
    generalAdministrator,
  ],
  [
    '/notificacoes/info/configuracoes/{id}',
    ofEstablishment('administrador', 'profissional'),
    either(generalAdministrator, both(ofEstablishment('administrador'), approvedByPlatform)),
  ],

  // An establishment and its settings
  [
    E,
    anybody,
    both(freeShortName, administratorWho(changing, keeping('id', ...PLATFORM_SETTINGS))),
  ],
  [`${E}/administradores/{p}`, either(staff, self), generalAdministrator],
  [`${E}/profissionais/{p}`, either(staff, self, clientByName), administrator],
  [`${E}/config/pagamento`, administrator, generalAdministrator],
  [`${E}/config/{id}`, oneByOne, administrator],
  [`${E}/sobre/{id}`, anybody, administrator],

  // What it offers
  [`${E}/opcoes/servicos`, anybody, nobody],
  [`${E}/opcoes/formasPagamento`, anybody, nobody],
  [`${E}/opcoes/{id}`, staff, nobody],
  // Customers see the names in their bookings; what a professional earns with each is not for everybody.
  [`${E}/servicos/{id}`, either(staff, both(signedIn, oneByOne)), editsServices],
  [`${E}/etapasServicos/{id}`, staff, administratorWho(not(deleting))],
  [`${E}/informativosServicos/{id}`, anybody, administratorWho(not(deleting))],
  [`${E}/horariosAtendimento/{id}`, staff, administrator],
  [`${E}/feriados/{id}`, anybody, administrator],
  [`${E}/agenda/{id}`, anybody, administratorWho(changing, keeping('ativa'))],
  [`${E}/agenda/{id}/dias/{day}`, anybody, nobody],
  [`${E}/agenda/{id}/ocupacao/{day}`, staff, nobody],
  [
    `${E}/agenda/{id}/excecoes/{exception}`,
    staff,
    staffWith(PermissoesProfissional.agendaPodeIndisponibilizarHorarios),
  ],
  [`${E}/modelosProntuariosAtendimento/{id}`, staff, administrator],
  [`${E}/categoriasLancamentos/{id}`, staff, administrator],
  [`${E}/formasPagamento/{id}`, staff, administrator],

  // Its customers, who see what is theirs
  [
    `${E}/clientes/{p}`,
    either(staff, self),
    either(
      staffWith(PermissoesProfissional.clientesPodeAtualizarTelefone),
      both(staff, keepingPhone),
      both(
        self,
        ofKnown,
        leavingRoom,
        holdingOwnId('usuario'),
        keeping('permiteAgendar', 'bloqueio', 'observacoes'),
        written(CLIENT),
      ),
    ),
  ],
  // Nobody speaks for somebody else.
  [
    `${E}/clientes/{p}/mensagens/{id}`,
    either(staff, self),
    both(either(staff, self), creating, named('usuario'), written(MESSAGE), sentNow),
  ],
  [
    `${E}/clientes/{p}/avaliacoes/{id}`,
    either(staff, both(self, whereOn(Funcionalidades.mostrarAvaliacoesCliente))),
    either(administrator, both(staff, ownAssessment)),
  ],
  [`${E}/clientes/{p}/{...}`, either(staff, self), staff],
  // Whom else a pet belongs to, the staff says: it shows the names of its keepers.
  [
    `${E}/pets/{id}`,
    either(staff, named('responsaveis')),
    either(
      staff,
      both(
        named('responsaveis'),
        leavingRoom,
        written(PET),
        either(keeping('responsaveis'), ofOneKeeper),
      ),
    ),
  ],
  // What the staff wrote down about its health stays as it is.
  [
    `${E}/pets/{pet}/controleAnimal/{id}`,
    either(staff, ownPet),
    either(staff, both(ownPet, written(PET_CARE), named('usuario'))),
  ],
  [`${E}/agendamentos/{id}`, either(staff, named('usuario')), editsBookings],
  [
    `${E}/prontuariosAtendimento/{id}`,
    either(staff, both(named('cliente'), whereOn(Funcionalidades.mostrarProntuariosCliente))),
    editsClinicalRecords,
  ],
  [`${E}/lancamentos/{id}`, either(staff, named('cliente')), editsEntries],
  // Reported as done, one of them pays entries: the payment provider alone says so.
  [`${E}/transacoes/{id}`, nobody, nobody],

  [
    `${E}/comandas/{id}`,
    staff,
    either(
      // Everybody opens tabs and closes them.
      both(staff, either(creating, keeping(...TAB_FORM))),
      both(not(deleting), staffWith(PermissoesProfissional.comandaPodeAdicionar)),
      both(deleting, staffWith(PermissoesProfissional.comandaPodeExcluir)),
    ),
  ],

  // A restaurant: its menu and places are published, its orders are not
  [
    `${E}/restaurante/pedidos/andamento/{p}`,
    either(staff, self),
    either(staff, both(self, leavingRoom)),
  ],
  [`${E}/restaurante/pedidos/realizados/{id}`, either(staff, named('cliente')), editsOrders],
  [`${E}/restaurante/pedidos/pagamentos/{id}`, staff, nobody],
  [`${E}/restaurante/pedidos/nfces/{id}`, staff, nobody],
  [`${E}/restaurante/pedidos/{...}`, staff, staff],
  [`${E}/restaurante/nfce`, editsMenu, editsMenu],
  [`${E}/restaurante/configImpressao`, staff, editsMenu],
  [`${E}/restaurante/configuracoes`, anybody, editsMenu],
  [`${E}/restaurante/cardapio`, anybody, nobody],
  [`${E}/restaurante/horarios`, anybody, nobody],
  [`${E}/restaurante/mesas`, anybody, nobody],
  [`${E}/restaurante/locaisRetirada`, anybody, nobody],
  [`${E}/restaurante/teleEntregas`, anybody, nobody],
  [
    `${E}/restaurante/cardapio/categorias/{id}`,
    either(staff, offered),
    both(editsMenu, either(keeping('idCategoriaPai'), notBelowItself)),
  ],
  [`${E}/restaurante/cardapio/combos/{id}`, either(staff, oneByOne), editsMenu],
  [`${E}/restaurante/horarios/data/{id}`, staff, staff],
  [`${E}/restaurante/{...}`, staff, editsMenu],

  // What was paid out of deleted records; it follows from their deletion.
  [`${E}/excluidosPagos/{id}`, staff, nobody],

  // Everything else of it
  [`${E}/{...}`, staff, staff],
];
