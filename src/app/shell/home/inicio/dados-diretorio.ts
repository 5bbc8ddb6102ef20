/*
 * Gathers the establishments, categories, cities and roles for the home screen and offers them as
 * signals. Each source passes through `comUltimaLista` under its own storage key, so keys must
 * stay distinct. The roles need more care, because they belong to one person: they are matched
 * against the current user and given a time limit.
 */
import { inject, Injectable } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { Store } from '@ngxs/store';
import {
  combineLatest,
  distinctUntilChanged,
  filter,
  map,
  merge,
  of,
  switchMap,
  takeUntil,
  timer,
} from 'rxjs';
import { LocalStorage } from '../../../core/device/local-storage';
import { EstabelecimentosService } from '../../../core/establishment/estabelecimentos.service';
import { PermissoesService } from '../../../core/identity/permissoes.service';
import { comUltimaLista } from '../../../core/utils/com-ultima-lista';
import { compartilhar } from '../../../core/utils/fluxos';
import { CategoriasService } from '../../../platform/categorias.service';
import { CidadesService } from '../../../platform/cidades.service';
import { CadastroState } from '../../states/cadastro.state';

const ESPERA_PAPEIS = 3_000;

/** The lists that the directory is made of: those of the last visit at once, then the server's. */
@Injectable()
export class DadosDiretorio {
  /**
   * Field initialisers run from top to bottom, so these two must stay above the streams that use
   * them.
   */
  private readonly permissoes = inject(PermissoesService);
  private readonly storage = inject(LocalStorage);

  private readonly estabelecimentos$ = inject(EstabelecimentosService)
    .obterTodasOpcoesEstabelecimentos()
    .pipe(comUltimaLista(this.storage, 'ESTABELECIMENTOS_INICIO'), compartilhar());
  readonly cidades$ = inject(CidadesService)
    .obterTodasOpcoesCidades()
    .pipe(comUltimaLista(this.storage, 'CIDADES_INICIO'), compartilhar());

  readonly todosEstabelecimentos = toSignal(this.estabelecimentos$);
  readonly categorias = toSignal(
    inject(CategoriasService)
      .obterTodasOpcoesCategorias()
      .pipe(comUltimaLista(this.storage, 'CATEGORIAS_INICIO')),
  );
  readonly cidades = toSignal(this.cidades$);

  /**
   * Nothing comes from the four sources until each has emitted. The result is wrapped in a
   * one-element array because `comUltimaLista` works on lists, and `usuario` is kept with it to
   * tell whose roles they are.
   */
  private readonly papeis$ = combineLatest({
    usuario: this.permissoes.idUsuario$,
    administrador: this.permissoes.obterEstabelecimentosAdministrador(),
    profissional: this.permissoes.obterEstabelecimentosProfissional(),
    cliente: this.permissoes.obterEstabelecimentosCliente(),
  }).pipe(
    map((papeis) => [papeis]),
    comUltimaLista(this.storage, 'PAPEIS_INICIO'),
    map(([papeis]) => papeis),
    compartilhar(),
  );
  /** Undefined while the directory waits for them: the person's own groups come first. Null when that takes too long. */
  readonly papeis = toSignal(
    inject(Store)
      .select(CadastroState.usuario)
      .pipe(
        map((usuario) => usuario?.id ?? null),
        distinctUntilChanged(),
        switchMap((id) => {
          // Roles kept from another person's session must not show up for this user.
          const papeis$ = this.papeis$.pipe(filter(({ usuario }) => usuario === id));
          // The first matching roles stop the timer, so a late null cannot replace them. Roles
          // that arrive after 3 seconds still replace the null.
          const demorou$ = timer(ESPERA_PAPEIS).pipe(takeUntil(papeis$));
          // Starting with undefined clears the previous user's roles as soon as the id changes.
          return merge(of(undefined), papeis$, demorou$.pipe(map(() => null)));
        }),
      ),
  );
}
