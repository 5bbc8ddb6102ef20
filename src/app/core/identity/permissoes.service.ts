import { inject, Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { Store } from '@ngxs/store';
import {
  combineLatest,
  defer,
  distinctUntilChanged,
  filter,
  firstValueFrom,
  map,
  NEVER,
  retry,
  shareReplay,
  switchMap,
  timer,
  type Observable,
} from 'rxjs';
import { BancoDadosService } from '../data/banco-dados.service';
import { Conexao } from '../data/conexao';
import { LocalStorage } from '../device/local-storage';
import type { Funcionalidades } from '../enums/estabelecimento';
import { EstabelecimentosService } from '../establishment/estabelecimentos.service';
import { NavegacaoState } from '../navigation/navegacao.state';
import { ESTABELECIMENTO_SELECTOR, type PerfilUsuario } from '../tokens';
import { iguais } from '../utils/diff-objetos';
import { Memoizar } from '../utils/memoizar';
import { AuthState } from './auth.state';
import type { Conta, PermissaoUsuario } from './permissao-usuario.model';
import { ehDaEquipe, estabelecimentosComo, papeisEm, podeUsarAgendas } from './permissoes.rules';

const VERIFICAR_CADASTRO = 'PermissoesService.verificarUsuarioCadastrado';
const PRIMEIRA_NOVA_TENTATIVA = 1_000;
const ESPERA_RECARREGAR = 3_000;

/**
 * Who is signed in, what this person may do, and what the current establishment has switched on. Every answer is live
 * and waits until it is known: none comes from the person who was signed in before.
 */
@Injectable({ providedIn: 'root' })
export class PermissoesService {
  private readonly store = inject(Store);
  private readonly bancoDados = inject(BancoDadosService);
  private readonly conexao = inject(Conexao);
  private readonly estabelecimentos = inject(EstabelecimentosService);
  private readonly localStorage = inject(LocalStorage);

  /** Id of the current establishment. */
  readonly estabelecimento$ = this.store.select(inject(ESTABELECIMENTO_SELECTOR));

  /** The signed-in identity, once it has been restored at start. */
  readonly usuario$ = this.store.select(AuthState.carregando).pipe(
    filter((carregando) => !carregando),
    switchMap(() => this.store.select(AuthState.usuario)),
  );

  readonly token$ = this.usuario$.pipe(
    map((usuario) => usuario?.token ?? null),
    distinctUntilChanged(),
  );

  /** A refreshed token makes a new `Usuario`, but nobody else. */
  private readonly identidade$ = this.usuario$.pipe(
    map((usuario) => usuario?.id ?? null),
    distinctUntilChanged(),
  );

  private readonly perfil$ = this.daIdentidade((id) => this.lerPerfil(id), mesmoPerfil);
  /** Id of the signed-in person's profile; null while nobody is signed in. */
  readonly idUsuario$ = this.perfil$.pipe(
    map((perfil) => perfil?.id ?? null),
    distinctUntilChanged(),
  );

  readonly permissoes$: Observable<PermissaoUsuario | null> = this.daIdentidade(
    () => this.idUsuario$.pipe(switchMap((id) => this.permissoesUsuario(id))),
    iguais,
  );

  /** While the server is out of reach, what the device keeps has to do. */
  get cache(): boolean {
    return !this.conexao.online;
  }

  /** The signed-in person's profile. Without `compartilhar` it is read anew. */
  @Memoizar()
  obterUsuarioLogin(compartilhar = true): Observable<PerfilUsuario | null> {
    return compartilhar
      ? this.perfil$
      : this.identidade$.pipe(
          switchMap((id) => this.lerPerfil(id)),
          distinctUntilChanged(mesmoPerfil),
        );
  }

  async obterIdUsuarioLogin(): Promise<string | null> {
    return (await firstValueFrom(this.perfil$))?.id ?? null;
  }

  permissoesUsuario(usuario: string | null | undefined): Observable<PermissaoUsuario | null> {
    return this.bancoDados.obterDoc<PermissaoUsuario>(usuario ? `/permissoes/${usuario}` : null);
  }

  @Memoizar()
  possuiPermissaoAdministradorGeral(): Observable<boolean> {
    return this.decidir((permissoes) => !!permissoes?.administradorGeral);
  }

  @Memoizar()
  possuiPermissaoAdministradorEstabelecimento(): Observable<boolean> {
    return this.decidir((permissoes, atual) => !!papeisEm(permissoes, atual).administrador);
  }

  @Memoizar()
  possuiPermissaoProfissionalEstabelecimento(): Observable<boolean> {
    return this.decidir((permissoes, atual) => !!papeisEm(permissoes, atual).profissional);
  }

  /** Whether the person belongs to the staff of the current establishment, or administers the platform. */
  @Memoizar()
  possuiPermissaoEstabelecimento(
    somenteAdministrador = false,
    ignorarAdministradorGeral = false,
  ): Observable<boolean> {
    return this.decidir((permissoes, atual) =>
      ehDaEquipe(permissoes, atual, { somenteAdministrador, ignorarAdministradorGeral }),
    );
  }

  /** Whether the person may act on records of these agendas: one agenda of one's own is enough. */
  @Memoizar()
  possuiPermissaoAgendas(
    agendas: string | (string | null)[] | null | undefined,
  ): Observable<boolean> {
    const ids = [agendas].flat().filter((id) => !!id) as string[];
    return this.decidir((permissoes, atual) => podeUsarAgendas(permissoes, atual, ids));
  }

  @Memoizar()
  obterEstabelecimentosAdministrador(): Observable<string[]> {
    return this.permissoes$.pipe(map((p) => estabelecimentosComo(p, 'administrador')));
  }

  @Memoizar()
  obterEstabelecimentosProfissional(): Observable<string[]> {
    return this.permissoes$.pipe(map((p) => estabelecimentosComo(p, 'profissional')));
  }

  @Memoizar()
  obterEstabelecimentosCliente(): Observable<string[]> {
    return this.permissoes$.pipe(map((p) => estabelecimentosComo(p, 'cliente')));
  }

  /** Whether the current establishment has the feature switched on; all of them, for a list. */
  @Memoizar()
  funcionalidadeHabilitada(
    funcionalidades: Funcionalidades | Funcionalidades[],
  ): Observable<boolean> {
    const todas = [funcionalidades].flat();
    return this.estabelecimento$.pipe(
      switchMap((id) => this.estabelecimentos.obterEstabelecimento(id)),
      map((atual) => todas.every((f) => atual?.funcionalidades?.includes(f))),
      distinctUntilChanged(),
    );
  }

  /**
   * The current establishment as the calling screen may follow it: a covered screen hears nothing of a change made on
   * the screen above it until it is shown again.
   */
  obterEstabelecimentoTela(): Observable<string | null> {
    const tela = this.store.selectSnapshot(NavegacaoState.telaAtual);
    return combineLatest([this.store.select(NavegacaoState.telaAtual), this.estabelecimento$]).pipe(
      filter(([telaAtual]) => telaAtual === tela),
      map(([, estabelecimento]) => estabelecimento),
      distinctUntilChanged(),
    );
  }

  /**
   * The profile of who has just signed in, or null: this person may register. When the server knows the person under
   * another identity, the app starts again and signs in with that one.
   */
  async verificarUsuarioCadastrado(): Promise<PerfilUsuario | null> {
    const perfil = await firstValueFrom(
      this.identidade$.pipe(
        switchMap((id) =>
          defer(() => this.lerPerfilServidor(id)).pipe(
            retry({
              delay: (erro, falhas) => {
                this.bancoDados.reportarErro(VERIFICAR_CADASTRO, erro);
                return timer(PRIMEIRA_NOVA_TENTATIVA * 2 ** (falhas - 1));
              },
            }),
          ),
        ),
      ),
    );
    const idToken = this.store.selectSnapshot(AuthState.token);
    if (!perfil && idToken) {
      const token = await this.buscarOutroCadastro(idToken);
      if (token) {
        await this.localStorage.set('fire-token', token);
        await this.recarregar();
      }
    }
    return perfil;
  }

  private decidir(
    regra: (permissoes: PermissaoUsuario | null, estabelecimento: string | null) => boolean,
  ): Observable<boolean> {
    return combineLatest([this.permissoes$, this.estabelecimento$]).pipe(
      map(([permissoes, estabelecimento]) => regra(permissoes, estabelecimento)),
      distinctUntilChanged(),
    );
  }

  /**
   * Reads something of the signed-in person, once for all readers and for the life of the app. Who asks right after a
   * sign-in waits for the new person's value instead of getting the last one's.
   */
  private daIdentidade<T>(
    ler: (id: string | null) => Observable<T>,
    mesmo: (a: T, b: T) => boolean,
  ): Observable<T> {
    const lido$ = this.identidade$.pipe(
      switchMap((id) => ler(id).pipe(map((valor) => ({ id, valor })))),
      shareReplay(1),
    );
    return this.identidade$.pipe(
      switchMap((id) => lido$.pipe(filter((lido) => lido.id === id))),
      map(({ valor }) => valor),
      distinctUntilChanged(mesmo),
    );
  }

  private lerPerfil(identidade: string | null): Observable<PerfilUsuario | null> {
    return this.bancoDados
      .obterDocAtual<Conta>(identidade ? `/contas/${identidade}` : null)
      .pipe(
        switchMap((conta) =>
          this.bancoDados.obterDocAtual<PerfilUsuario>(
            conta?.usuario ? `/usuarios/${conta.usuario}` : null,
          ),
        ),
      );
  }

  private async lerPerfilServidor(identidade: string | null): Promise<PerfilUsuario | null> {
    const conta = await this.bancoDados.obterDocServer<Conta>(
      identidade ? `/contas/${identidade}` : null,
    );
    return this.bancoDados.obterDocServer<PerfilUsuario>(
      conta?.usuario ? `/usuarios/${conta.usuario}` : null,
    );
  }

  /** A custom token of the identity under which the person is registered already. */
  private async buscarOutroCadastro(idToken: string): Promise<string | null> {
    try {
      return await firstValueFrom(
        this.bancoDados.executarFuncao<string | null>('verificarUsuarioCadastrado', { idToken }),
      );
    } catch (erro) {
      this.bancoDados.reportarErro(VERIFICAR_CADASTRO, erro);
      return null;
    }
  }

  private async recarregar(): Promise<void> {
    if (Capacitor.isNativePlatform()) {
      const { SplashScreen } = await import('@capacitor/splash-screen');
      await SplashScreen.show({ autoHide: false });
    }
    await firstValueFrom(timer(ESPERA_RECARREGAR));
    location.assign('/');
    // Until the page has gone nothing may go on as if this person were new.
    await firstValueFrom(NEVER);
  }
}

/** The profile notes every access, which is no change for anybody. */
function mesmoPerfil(a: PerfilUsuario | null, b: PerfilUsuario | null): boolean {
  const semAcesso = (perfil: PerfilUsuario | null) =>
    perfil && { ...perfil, dataUltimoAcesso: null };
  return iguais(semAcesso(a), semAcesso(b));
}
