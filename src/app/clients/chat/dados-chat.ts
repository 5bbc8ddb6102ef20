import { inject } from '@angular/core';
import { Store } from '@ngxs/store';
import { combineLatest, filter, map, mergeMap, of, switchMap } from 'rxjs';
import { PermissoesService } from '../../core/identity/permissoes.service';
import { NavegacaoState } from '../../core/navigation/navegacao.state';
import { compartilhar } from '../../core/utils/fluxos';
import { FormUtils } from '../../core/utils/form-utils';
import { ClientesService } from '../clientes.service';
import { ehDoEstabelecimento, naoLidas } from '../conversa.rules';

/** What the chat with a client shows to whoever may take part: the client, and the staff. */
export class DadosChat {
  private readonly clientes = inject(ClientesService);
  private readonly permissoes = inject(PermissoesService);
  private readonly store = inject(Store);

  /** Null for somebody who is neither of them. */
  readonly leitor$ = combineLatest([
    this.permissoes.idUsuario$,
    this.permissoes.possuiPermissaoEstabelecimento(),
  ]).pipe(
    map(([usuario, equipe]) => {
      if (!usuario || (usuario !== this.cliente && !equipe)) return null;
      return { usuario, estabelecimento: ehDoEstabelecimento({ usuario }, this.cliente) };
    }),
    compartilhar(),
  );

  private readonly mensagens$ = this.leitor$.pipe(
    switchMap((leitor) => (leitor ? this.clientes.obterMensagensCliente(this.cliente) : of([]))),
    compartilhar(),
  );

  readonly dados$ = inject(FormUtils).combineLatestObj(
    {
      leitor: this.leitor$,
      mensagens: this.mensagens$,
    },
    true,
    50,
  );

  /** Of which the server is or was told: the list shows them as read a moment later. */
  private readonly marcadas = new Set<string>();

  /**
   * Marks what the other side wrote, as long as somebody listens. Not while another screen covers the chat, and not for
   * a platform administrator, who only looks in. What could not be marked is tried again with the next version of the
   * list.
   */
  readonly leitura$ = combineLatest([
    this.mensagens$,
    this.leitor$,
    this.permissoes.possuiPermissaoEstabelecimento(false, true),
    this.store.select(NavegacaoState.telaAtual),
  ]).pipe(
    filter(([, , , tela]) => tela === this.tela),
    mergeMap(async ([mensagens, leitor, equipe]) => {
      if (!leitor || (leitor.estabelecimento && !equipe)) return;
      const ids = naoLidas(mensagens, this.cliente, leitor.estabelecimento)
        .map(({ id }) => id)
        .filter((id) => !this.marcadas.has(id));
      if (!ids.length) return;
      for (const id of ids) this.marcadas.add(id);
      try {
        await this.clientes.setarVisualizacaoMensagens(this.cliente, ids);
      } catch (erro) {
        console.error('setarVisualizacaoMensagens', erro);
        for (const id of ids) this.marcadas.delete(id);
      }
    }),
  );

  private readonly tela = this.store.selectSnapshot(NavegacaoState.telaAtual);

  constructor(private readonly cliente: string) {}
}
