import { inject, Injectable } from '@angular/core';
import {
  type ActivatedRouteSnapshot,
  type CanActivate,
  NavigationCancel,
  NavigationCancellationCode,
  NavigationEnd,
  Router,
  type RouterStateSnapshot,
} from '@angular/router';
import { Store } from '@ngxs/store';
import { filter, firstValueFrom, take } from 'rxjs';
import { BancoDadosService } from '../core/data/banco-dados.service';
import { Conexao } from '../core/data/conexao';
import { SEM_CONEXAO } from '../core/data/writes';
import { ModaisService } from '../core/dialogs/modais.service';
import { Funcionalidades } from '../core/enums/estabelecimento';
import type { Estabelecimento } from '../core/establishment/estabelecimento.model';
import { EstabelecimentosService } from '../core/establishment/estabelecimentos.service';
import { ehDaEquipe } from '../core/identity/permissoes.rules';
import { PermissoesService } from '../core/identity/permissoes.service';
import { NavegarPara } from '../core/navigation/navegacao.actions';
import { NavegacaoGuard } from '../core/navigation/navegacao.guard';
import { decodificarCaminho } from '../core/navigation/navegacao.rules';
import { comLimite } from '../core/utils/com-limite';
import { estabelecimentosDoApp } from './notifications/estabelecimentos-do-app';
import {
  SetarEstabelecimentoAtual,
  SetarEstabelecimentoFilial,
  SetarEstabelecimentoTarvo,
} from './states/estabelecimentos.actions';
import { EstabelecimentosState } from './states/estabelecimentos.state';

/** What ids and short names are made of; the database breaks on the names that it keeps for itself. */
const NOME_POSSIVEL = /^(?!__.*__$)[\w-]{1,100}$/;
const LIMITE_SERVIDOR = 15_000;
/** Without a connection only what the device keeps can answer. */
const LIMITE_APARELHO = 2_000;
const LIMITE_PAPEIS = 5_000;

/** The establishment that an address names, and where its pages begin. */
interface DoEndereco {
  id: string;
  base: string;
  desconhecido?: boolean;
}

/**
 * Makes the establishment of the address the current one, keeps its staff in it, and leads its bare address, or "/" in
 * an app of its own, to its home.
 */
@Injectable({ providedIn: 'root' })
export class EstabelecimentoGuard implements CanActivate {
  private readonly store = inject(Store);
  private readonly bancoDados = inject(BancoDadosService);
  private readonly conexao = inject(Conexao);
  private readonly estabelecimentos = inject(EstabelecimentosService);
  private readonly modais = inject(ModaisService);
  private readonly navegacao = inject(NavegacaoGuard);
  private readonly permissoes = inject(PermissoesService);
  private readonly router = inject(Router);
  private readonly casasDoApp$ = estabelecimentosDoApp();

  async canActivate(route: ActivatedRouteSnapshot, state: RouterStateSnapshot): Promise<boolean> {
    // The router asks all guards at once: what the other one refuses must leave the establishment as it is.
    if (!(await this.navegacao.canActivate(route, state))) return false;

    const parametro: string | undefined = route.params['estabelecimento'];
    if (parametro && !NOME_POSSIVEL.test(parametro)) return false;

    const doApp = this.store.selectSnapshot(EstabelecimentosState.estabelecimentoAplicativo);
    const limite = this.conexao.online ? LIMITE_SERVIDOR : LIMITE_APARELHO;
    const doEndereco = parametro
      ? await comLimite(this.identificar(parametro), limite, null)
      : null;
    if (parametro && !doEndereco) {
      this.modais.mostrarErro(new Error(SEM_CONEXAO));
      return false;
    }
    if (!parametro && doApp) await this.aguardar(doApp);

    const estabelecimento = doEndereco?.id ?? (doApp || null);
    const anterior = this.store.selectSnapshot(EstabelecimentosState.estabelecimento);
    if (estabelecimento !== anterior) {
      const fixado = this.store.selectSnapshot(EstabelecimentosState.estabelecimentoTarvo);
      const casas =
        estabelecimento === doApp
          ? [estabelecimento]
          : await comLimite(firstValueFrom(this.casasDoApp$), limite, undefined);
      if (casas === undefined && !fixado) {
        this.modais.mostrarErro(new Error(SEM_CONEXAO));
        return false;
      }
      // To a branch and back, or elsewhere for staff who opened another's link; an app of its own goes nowhere else.
      const daCasa = !!casas?.includes(estabelecimento!);
      const Setar = daCasa || fixado ? SetarEstabelecimentoFilial : SetarEstabelecimentoAtual;
      await firstValueFrom(this.store.dispatch(new Setar(estabelecimento)));
      // Who looks into a branch of his house stays pinned to his house.
      if (estabelecimento && !(daCasa && fixado) && (await this.trabalhaEm(estabelecimento))) {
        const pino = new SetarEstabelecimentoTarvo(estabelecimento, state.url);
        await firstValueFrom(this.store.dispatch(pino));
      }
    }
    const endereco = decodificarCaminho(state.url);
    const semTela = ['/', `/e/${parametro}`, `/${parametro}`].includes(endereco);
    // Of one that is gone only the home of bookings says so: the restaurant's pages would be empty.
    const vazia = !!doEndereco?.desconhecido && /^(\/e)?\/[^/]+\/r(\/|$)/.test(endereco);
    if (!estabelecimento || !(semTela || vazia)) {
      if (estabelecimento !== anterior) this.voltarSeRecusada(anterior);
      return true;
    }
    // A word that names nothing: the address is simply wrong.
    if (doEndereco?.desconhecido && endereco === `/${parametro}`) return false;

    const agendamentos = await firstValueFrom(
      this.permissoes.funcionalidadeHabilitada(Funcionalidades.agendamentos),
    );
    const base = doEndereco?.base ?? `/e/${estabelecimento}`;
    const caminho = base + (agendamentos || doEndereco?.desconhecido ? '/a' : '/r/inicio');
    // Not awaited: navigations run one at a time, and this one waits for the one refused here.
    const nivel = doApp ? 1 : undefined;
    this.store.dispatch(new NavegarPara({ caminho, nivel, desvio: true }));
    return false;
  }

  /** The screen's own guard asks for roles in its establishment. Whom it refuses stays where he was, in every way. */
  private voltarSeRecusada(anterior: string | null): void {
    this.router.events
      .pipe(
        filter((evento) => evento instanceof NavigationEnd || evento instanceof NavigationCancel),
        take(1),
        filter(
          (evento) =>
            evento instanceof NavigationCancel &&
            evento.code === NavigationCancellationCode.GuardRejected,
        ),
      )
      .subscribe(() => this.store.dispatch(new SetarEstabelecimentoFilial(anterior)));
  }

  /** By its id or its short name, which then stays in the address. */
  private async identificar(parametro: string): Promise<DoEndereco> {
    const peloId = { id: parametro, base: `/e/${parametro}` };
    if (await firstValueFrom(this.estabelecimentos.obterEstabelecimento(parametro))) return peloId;
    const porNome = await this.estabelecimentos.obterEstabelecimentoNome(parametro);
    if (porNome) return { id: porNome.id, base: `/${parametro}` };
    return { ...peloId, desconhecido: !(await this.ler(parametro)) };
  }

  /** An app of its own has nothing to show before its establishment is there. */
  private async aguardar(id: string): Promise<void> {
    const respondeu = this.ler(id).then(() => true);
    if (await comLimite(respondeu, LIMITE_SERVIDOR, false)) return;
    this.modais.mostrarErro(new Error(SEM_CONEXAO));
    await this.chegar(id);
  }

  /** Null when there is none; fails when this device does not hold it and the server cannot be asked. */
  private async ler(id: string): Promise<Estabelecimento | null> {
    const guardado = await firstValueFrom(this.estabelecimentos.obterEstabelecimento(id));
    if (guardado) return guardado;
    const existe = await this.bancoDados.obterDocServer(`/estabelecimentos/${id}`);
    return existe ? this.chegar(id) : null;
  }

  private chegar(id: string): Promise<Estabelecimento> {
    const registro$ = this.estabelecimentos.obterEstabelecimento(id);
    return firstValueFrom(registro$.pipe(filter((registro) => !!registro)));
  }

  /** Until it is known, the person is taken for a customer. */
  private async trabalhaEm(estabelecimento: string): Promise<boolean> {
    const papeis = await comLimite(
      firstValueFrom(this.permissoes.permissoes$),
      LIMITE_PAPEIS,
      null,
    );
    return ehDaEquipe(papeis, estabelecimento, { ignorarAdministradorGeral: true });
  }
}
