import { inject } from '@angular/core';
import { combineLatest, map, of, switchMap, tap, type Observable } from 'rxjs';
import type { FormaRetirada } from '../../core/enums/pedido';
import { compartilhar, distintos } from '../../core/utils/fluxos';
import { CardapioService } from '../cardapio.service';
import { comData, proximasDatas, type DatasPedido } from '../datas-entrega.rules';
import { HorariosService } from '../horarios.service';
import { categoriasDosItens } from '../itens-pedido.rules';
import type { Pedido } from '../pedido.model';
import { RestaurantesService } from '../restaurantes.service';
import { acompanhar, exigirOuLimpar, type FormularioCarrinho } from './formulario-carrinho';

/** The dates and times for which everything in the order can be had; null where none is asked for. */
export function observarDatas({ controls: campos }: FormularioCarrinho) {
  const horarios = inject(HorariosService);
  const categorias$ = combineLatest([
    acompanhar<Pedido['itens']>(campos.itens),
    inject(CardapioService).obterOpcoesCardapio(),
  ]).pipe(
    map(([itens, cardapio]) => categoriasDosItens(itens, cardapio)),
    distintos(),
  );
  const datas$: Observable<DatasPedido | null> = combineLatest([
    categorias$,
    acompanhar<FormaRetirada>(campos.formaRetirada),
    acompanhar<string>(campos.teleEntrega.controls.opcao),
    inject(RestaurantesService).obterConfiguracoes(),
  ]).pipe(
    switchMap(([categorias, forma, opcao, config]) =>
      comData(forma, config)
        ? horarios.buscarOpcoesDataEntrega(categorias, forma, opcao).pipe(
            map((datas) => ({
              mensagem: datas?.mensagem ?? '',
              qtd: datas?.qtd ?? 0,
              opcoes: proximasDatas(datas?.opcoes ?? [], config?.quantidadeOpcoesProximosDias),
            })),
          )
        : of(null),
    ),
    tap((datas) => exigirOuLimpar(campos.data, !!datas)),
    compartilhar(),
  );
  return {
    datas: datas$,
    horarios: combineLatest([datas$, acompanhar<string>(campos.data)]).pipe(
      map(([datas, data]) => {
        const opcao = datas?.opcoes.find(({ valor }) => valor === data);
        return opcao?.extras?.horarios?.length ? opcao.extras.horarios : null;
      }),
      tap((doDia) => exigirOuLimpar(campos.horario, !!doDia)),
    ),
  };
}
