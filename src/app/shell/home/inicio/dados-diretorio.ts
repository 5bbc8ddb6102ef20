import { inject, Injectable } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { combineLatest, shareReplay } from 'rxjs';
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
}
