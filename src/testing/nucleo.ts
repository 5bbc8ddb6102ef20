/*
 * Configures Angular's TestBed with the app's core and gives tests handles to drive it. What the
 * core asks of the shell is read by selectors from a small NGXS state, which tests change through
 * mudarCasca; dialogs land in a recorder. Signing in creates an identity and its documents on the
 * back end, dispatches the login, and then puts the user into the shell state. Call montarNucleo
 * before anything is injected, because TestBed refuses configuration once it is instantiated.
 */
import { Injectable, type Provider, type Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { provideIonicAngular } from '@ionic/angular/provide';
import { State, Store, provideStore } from '@ngxs/store';
import { firstValueFrom } from 'rxjs';
import type { Ambiente } from '../app/core/ambiente';
import { provideCore } from '../app/core/core.providers';
import { BancoDadosService } from '../app/core/data/banco-dados.service';
import { CACHE_EM_MEMORIA } from '../app/core/data/firebase';
import { ModaisService } from '../app/core/dialogs/modais.service';
import { LoginComToken } from '../app/core/identity/auth.actions';
import {
  BLOQUEAR_BD_SELECTOR,
  CARREGANDO_SELECTOR,
  ESTABELECIMENTO_SELECTOR,
  FN_CUSTOM_TOKEN,
  FN_REPORTAR_ERROS,
  FN_SELETOR_LOCALIZACAO,
  FN_UPLOAD_ANEXO,
  FN_UPLOAD_IMAGEM,
  I18N,
  LOGADO_SELECTOR,
  OBTER_DOC_FN,
  TELA_INICIAL,
  TELA_LOGIN,
  USUARIO_SELECTOR,
  type PerfilUsuario,
} from '../app/core/tokens';
import { I18n } from '../app/core/time/i18n';
import { ambienteDeTeste, criarIdentidade, semear } from './backend';
import { ModaisDeTeste } from './modais';

/** What the shell tells the core. */
export interface Casca {
  usuario: PerfilUsuario | null;
  carregando: boolean;
  estabelecimento: string | null;
  localizacao: unknown;
  /** The installed version has expired. */
  bloqueado: boolean;
}

/**
 * Serves both as the state's defaults and as the fallback of the selectors: nobody signed in,
 * nothing loading.
 */
const CASCA: Casca = {
  usuario: null,
  carregando: false,
  estabelecimento: null,
  localizacao: null,
  bloqueado: false,
};

/**
 * The name is the key that daCasca and mudarCasca use in the store, so it must change in all three
 * together. The class handles no actions; its values change through a store reset.
 */
@State<Casca>({ name: 'Casca', defaults: CASCA })
@Injectable()
class CascaState {}

/**
 * Turns a reader of the shell's values into a selector over the whole store state, and reads the
 * defaults while the slice is absent.
 */
const daCasca =
  <T>(ler: (casca: Casca) => T) =>
  (estado: { Casca?: Casca }) =>
    ler(estado.Casca ?? CASCA);

export interface OpcoesNucleo {
  /** A second start of the same app takes the environment of the first. */
  ambiente?: Ambiente;
  /**
   * Merged over the defaults, so a test names only what differs.
   */
  casca?: Partial<Casca>;
  estados?: Type<unknown>[];
  /** Added last, so they replace a stand-in. */
  providers?: Provider[];
  /** The cache that stays on the device, as in the app. */
  cachePersistente?: boolean;
}

/**
 * Starts the real core, against the local back end, in an empty project of its own. Only the shell and the dialogs are
 * stand-ins:
 *
 *     const { banco, modais, entrar } = montarNucleo();
 *     await entrar({ administradorGeral: true });
 */
export function montarNucleo(opcoes: OpcoesNucleo = {}) {
  // The environment carries the project id, so passing the first one again lets a second start
  // find the data of the first.
  const ambiente = opcoes.ambiente ?? ambienteDeTeste();
  const modais = new ModaisDeTeste();
  // For a token provided twice the later entry wins, so the entries after provideCore take
  // precedence over its own.
  TestBed.configureTestingModule({
    providers: [
      provideRouter([]),
      provideIonicAngular(),
      provideStore([CascaState, ...(opcoes.estados ?? [])], { developmentMode: true }),
      provideCore(ambiente),
      { provide: CACHE_EM_MEMORIA, useValue: !opcoes.cachePersistente },
      { provide: ModaisService, useValue: modais },
      { provide: I18N, useExisting: I18n },
      { provide: USUARIO_SELECTOR, useValue: daCasca(({ usuario }) => usuario) },
      { provide: LOGADO_SELECTOR, useValue: daCasca(({ usuario }) => !!usuario) },
      { provide: CARREGANDO_SELECTOR, useValue: daCasca(({ carregando }) => carregando) },
      { provide: BLOQUEAR_BD_SELECTOR, useValue: daCasca(({ bloqueado }) => bloqueado) },
      { provide: ESTABELECIMENTO_SELECTOR, useValue: daCasca((casca) => casca.estabelecimento) },
      { provide: FN_SELETOR_LOCALIZACAO, useValue: daCasca(({ localizacao }) => localizacao) },
      { provide: FN_REPORTAR_ERROS, useValue: console.error },
      { provide: FN_UPLOAD_IMAGEM, useValue: (payload: unknown) => ({ type: 'imagem', payload }) },
      { provide: FN_UPLOAD_ANEXO, useValue: (payload: unknown) => ({ type: 'anexo', payload }) },
      { provide: TELA_LOGIN, useValue: '/cadastro/login' },
      { provide: TELA_INICIAL, useValue: '/' },
      {
        provide: OBTER_DOC_FN,
        // The token's value is called as a bare function, so the method must be bound to keep its
        // service.
        useFactory: (banco: BancoDadosService) => banco.obterDoc.bind(banco),
        deps: [BancoDadosService],
      },
      {
        provide: FN_CUSTOM_TOKEN,
        useFactory: (banco: BancoDadosService) => (idToken: string) =>
          banco.executarFuncao('gerarCustomToken', { idToken }),
        deps: [BancoDadosService],
      },
      ...(opcoes.providers ?? []),
    ],
  });
  // The first injection instantiates the module, which closes its configuration.
  const store = TestBed.inject(Store);

  const mudarCasca = (mudancas: Partial<Casca>) => {
    const estado = store.snapshot();
    // A reset replaces the entire state, so the other slices are copied along. The inner spread
    // keeps the shell's remaining values: setting usuario leaves carregando as it was.
    store.reset({ ...estado, Casca: { ...estado.Casca, ...mudancas } });
  };
  // Done before this function asks for BancoDadosService below, so that request already finds the
  // shell values the test chose.
  mudarCasca(opcoes.casca ?? {});

  return {
    ambiente,
    modais,
    store,
    banco: TestBed.inject(BancoDadosService),
    mudarCasca,
    /** Signs a person in, with a profile and these roles. */
    entrar: async (
      papeis: { administradorGeral?: boolean; estabelecimentos?: object } = {},
      telefone = '+5511999990001',
    ): Promise<PerfilUsuario> => {
      // Comes first because the uid is part of the document paths and of the profile id: uid "x"
      // gives the profile "perfil-x".
      const { uid, customToken } = await criarIdentidade(ambiente, telefone);
      const usuario = { id: `perfil-${uid}`, nome: 'Ana', telefone };
      // The account leads from the uid to the profile, and the permissions are stored under the
      // profile's id. The roles are spread last, so a given estabelecimentos replaces the empty
      // one. All three exist before the login starts.
      await semear(ambiente, {
        [`/contas/${uid}`]: { usuario: usuario.id },
        [`/usuarios/${usuario.id}`]: usuario,
        [`/permissoes/${usuario.id}`]: { usuario: usuario.id, estabelecimentos: {}, ...papeis },
      });
      // Waits until the login action has been handled. If it fails, this throws and the shell
      // state stays without the new user.
      await firstValueFrom(store.dispatch(new LoginComToken(customToken)));
      mudarCasca({ usuario });
      return usuario;
    },
  };
}
