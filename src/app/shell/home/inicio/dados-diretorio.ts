import { inject, Injectable } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { BehaviorSubject, combineLatest, concat, defer, of, shareReplay, switchMap } from 'rxjs';
import { BancoDadosService } from '../../../core/data/banco-dados.service';
import { LocalStorage } from '../../../core/device/local-storage';
import { EstabelecimentosService } from '../../../core/establishment/estabelecimentos.service';
import { PermissoesService } from '../../../core/identity/permissoes.service';
import { comUltimaLista } from '../../../core/utils/com-ultima-lista';
import { CategoriasService } from '../../../platform/categorias.service';
import { CidadesService } from '../../../platform/cidades.service';

const REPETIR = { bufferSize: 1, refCount: true };

/** The lists that the directory is made of: those of the last visit at once, then the server's. */
@Injectable()
export class DadosDiretorio {
  private readonly bancoDados = inject(BancoDadosService);
  private readonly permissoes = inject(PermissoesService);
  private readonly storage = inject(LocalStorage);

  private readonly estabelecimentos$ = inject(EstabelecimentosService)
    .obterTodasOpcoesEstabelecimentos()
    .pipe(comUltimaLista(this.storage, 'ESTABELECIMENTOS_INICIO'), shareReplay(REPETIR));
  readonly cidades$ = inject(CidadesService)
    .obterTodasOpcoesCidades()
    .pipe(comUltimaLista(this.storage, 'CIDADES_INICIO'), shareReplay(REPETIR));

  readonly todosEstabelecimentos = toSignal(this.estabelecimentos$);
  readonly categorias = toSignal(
    inject(CategoriasService)
      .obterTodasOpcoesCategorias()
      .pipe(comUltimaLista(this.storage, 'CATEGORIAS_INICIO')),
  );
  readonly cidades = toSignal(this.cidades$);
  readonly papeis = toSignal(
    combineLatest({
      administrador: this.permissoes.obterEstabelecimentosAdministrador(),
      profissional: this.permissoes.obterEstabelecimentosProfissional(),
      cliente: this.permissoes.obterEstabelecimentosCliente(),
    }),
  );

  private readonly tentativas$ = new BehaviorSubject(0);
  /** Without any establishment the server is asked whether that is so. Undefined until it is known. */
  readonly falhou = toSignal(
    combineLatest([this.estabelecimentos$, this.tentativas$]).pipe(
      switchMap(([{ length }]) =>
        length
          ? of(false)
          : concat(
              of(undefined),
              defer(() => this.servidorNaoResponde()),
            ),
      ),
    ),
  );

  /** The listeners connect again by themselves, but after a while only now and then. */
  async tentarNovamente(): Promise<void> {
    await this.bancoDados.desconectar(true);
    await this.bancoDados.desconectar(false);
    this.tentativas$.next(this.tentativas$.value + 1);
  }

  private async servidorNaoResponde(): Promise<boolean> {
    return this.bancoDados.obterDocServer('/opcoes/estabelecimentos').then(
      () => false,
      () => true,
    );
  }
}
