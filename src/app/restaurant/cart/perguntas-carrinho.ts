import { inject } from '@angular/core';
import { combineLatest, map, switchMap, tap, type Observable } from 'rxjs';
import type { Cliente } from '../../clients/cliente.model';
import { Funcionalidades } from '../../core/enums/estabelecimento';
import { EstabelecimentosService } from '../../core/establishment/estabelecimentos.service';
import { PermissoesService } from '../../core/identity/permissoes.service';
import { compartilhar, distintos } from '../../core/utils/fluxos';
import {
  juntarRespostas,
  respostasDoCliente,
  validarInformativosObrigatorios,
} from '../../scheduling/informativos.rules';
import { criarCampoTermos } from '../../scheduling/widgets/termos-servicos.component';
import { RestaurantesService } from '../restaurantes.service';
import type { FormularioCarrinho } from './formulario-carrinho';

/** What the establishment asks with each order, answered as far as the client's file can, and its terms. */
export function observarPerguntas(
  formulario: FormularioCarrinho,
  cliente$: Observable<Cliente | null>,
) {
  const estabelecimentos = inject(EstabelecimentosService);
  const permissoes = inject(PermissoesService);
  const { informativos } = formulario.controls;

  const informativos$ = combineLatest([
    permissoes.estabelecimento$,
    inject(RestaurantesService).obterConfiguracoes(),
  ]).pipe(
    switchMap(([e, config]) =>
      estabelecimentos.obterInformativosServicos(e, config?.informativos ?? []),
    ),
    map((definicoes) => (definicoes?.length ? definicoes : null)),
    distintos(),
    tap((definicoes) => {
      informativos.setValidators(definicoes && validarInformativosObrigatorios(definicoes));
      if (definicoes) informativos.updateValueAndValidity();
      else informativos.setValue(null);
    }),
    compartilhar(),
  );
  return {
    informativos: informativos$,
    respostasCliente: combineLatest([informativos$, cliente$]).pipe(
      map(([definicoes, cliente]) => respostasDoCliente(definicoes, cliente)),
      distintos(),
      tap((respostas) => {
        if (!respostas.length) return;
        informativos.setValue(juntarRespostas(respostas, informativos.value));
      }),
    ),
    termos: combineLatest([
      permissoes.funcionalidadeHabilitada(Funcionalidades.termosServicos),
      permissoes.estabelecimento$,
    ]).pipe(
      switchMap(([habilitada, e]) => estabelecimentos.obterTermosServicos(habilitada ? e : null)),
      tap((termos) => criarCampoTermos(formulario, !!termos)),
    ),
  };
}
