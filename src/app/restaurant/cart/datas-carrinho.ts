/*
 * Turns the items, the way of handing over and the delivery option into the dates on offer, and
 * the chosen date into its times. Both streams also write to the form: they make date and time
 * required or clear them. Nothing comes out until the items have a category and a way of handing
 * over is set. It has to be called in an injection context.
 */
import { inject } from '@angular/core';
import { combineLatest, filter, map, of, switchMap, tap, type Observable } from 'rxjs';
import type { FormaRetirada } from '../../core/enums/pedido';
import { compartilhar, distintos } from '../../core/utils/fluxos';
import { CardapioService } from '../cardapio.service';
import { comData, proximasDatas, type DatasPedido } from '../datas-entrega.rules';
import { HorariosService } from '../horarios.service';
import { categoriasDosItens } from '../itens-pedido.rules';
import { RestaurantesService } from '../restaurantes.service';
import { EscolhasPorForma, valorAtual } from '../widgets/campos-retirada/formulario-retirada';
import { acompanhar, exigirOuLimpar, type FormularioCarrinho } from './formulario-carrinho';

/** The dates and times for which everything in the order can be had; null where none is asked for. */
export function observarDatas({ controls: campos }: FormularioCarrinho) {
  const horarios = inject(HorariosService);
  const escolhas = new EscolhasPorForma(() => [campos.data, campos.horario]);
  // Told one after the other, but read at once: half of a cart that has just arrived would clear its date.
  const escolhas$ = combineLatest([
    acompanhar(campos.itens),
    acompanhar(campos.formaRetirada),
    acompanhar(campos.teleEntrega.controls.opcao),
    inject(CardapioService).obterOpcoesCardapio(),
  ]).pipe(
    map(([, , , cardapio]) => ({
      categorias: categoriasDosItens(campos.itens.value, cardapio),
      forma: valorAtual<FormaRetirada>(campos.formaRetirada),
      opcao: valorAtual<string>(campos.teleEntrega.controls.opcao),
    })),
    filter(({ categorias, forma }) => !!categorias.length && !!forma),
    distintos(),
  );
  // A newer choice drops the request still running for the older one. An answer without content
  // becomes an empty list with qtd 0, which is not the same as null.
  const datas$: Observable<DatasPedido | null> = combineLatest([
    escolhas$,
    inject(RestaurantesService).obterConfiguracoes(),
  ]).pipe(
    switchMap(([{ categorias, forma, opcao }, config]) =>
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
    tap((datas) => {
      // Comes before the clearing below, while both fields still hold what was chosen; going from
      // Local to Mesa and back then gives the same date and time again.
      escolhas.trocar(valorAtual<FormaRetirada>(campos.formaRetirada)!);
      // An empty list of dates still counts as asked for: the date stays required though there is
      // none to pick. Only null clears it.
      exigirOuLimpar(campos.data, !!datas);
    }),
    compartilhar(),
  );
  return {
    datas: datas$,
    horarios: combineLatest([datas$, acompanhar(campos.data)]).pipe(
      map(([datas]) => {
        const data = valorAtual<string>(campos.data);
        const opcao = datas?.opcoes.find(({ valor }) => valor === data);
        // A day without times gives null, as does a date that is not on offer, and the time is
        // then cleared and no longer required.
        return opcao?.extras?.horarios?.length ? opcao.extras.horarios : null;
      }),
      tap((doDia) => exigirOuLimpar(campos.horario, !!doDia)),
    ),
  };
}
