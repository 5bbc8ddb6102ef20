import { inject } from '@angular/core';
import {
  combineLatest,
  concatMap,
  debounceTime,
  distinctUntilChanged,
  filter,
  map,
  switchMap,
} from 'rxjs';
import { ClientesService } from '../../clients/clientes.service';
import type { Cadastro } from '../../core/identity/cadastro.model';
import { PermissoesService } from '../../core/identity/permissoes.service';
import { clienteAutomatico } from '../../clients/widgets/ja-sou-cliente/cliente-automatico';

/**
 * Registers the signed-in person as a client of the establishment whose app this is, and keeps the file of who is a
 * client of the current one up to date.
 */
export function cadastrarCliente() {
  const permissoes = inject(PermissoesService);
  const clientes = inject(ClientesService);

  const perfil$ = permissoes
    .obterUsuarioLogin()
    .pipe(
      switchMap((perfil) =>
        clientes
          .obterCliente(perfil?.id)
          .pipe(map((cliente) => ({ perfil: perfil as Cadastro | null, cliente }))),
      ),
    );

  return combineLatest([clienteAutomatico(), perfil$]).pipe(
    map(([estabelecimento, { perfil, cliente }]) => ({ estabelecimento, perfil, cliente })),
    filter(({ estabelecimento, perfil }) => !!estabelecimento && !!perfil?.id),
    distinctUntilChanged(
      (antes, agora) =>
        antes.estabelecimento === agora.estabelecimento &&
        antes.perfil?.id === agora.perfil?.id &&
        antes.perfil?.foto === agora.perfil?.foto &&
        antes.cliente?.foto?.doc === agora.cliente?.foto?.doc,
    ),
    debounceTime(2_000),
    concatMap(({ estabelecimento, perfil }) => clientes.cadastrarCliente(estabelecimento, perfil)),
  );
}
