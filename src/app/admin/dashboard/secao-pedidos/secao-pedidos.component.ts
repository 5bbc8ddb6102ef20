/*
 * Prepares the lists of the order section and three signals that say when its setup is incomplete.
 * The signals join settings with lists or permissions, and are undefined until their sources have
 * answered, so nothing is reported while loading. areas$ joins areas with staff by user id: ids
 * [u1, u2] with just u1 among the staff give the name of u1 alone, and an area without ids gives
 * an empty text.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { combineLatest, map } from 'rxjs';
import { UtilsFormatarValorPipe } from '../../../core/display/utils-formatar-valor.pipe';
import { Funcionalidades } from '../../../core/enums/estabelecimento';
import { FormaRetirada } from '../../../core/enums/pedido';
import { ProfissionaisService } from '../../../core/establishment/profissionais.service';
import { FormatarDados } from '../../../core/format/formatar-dados';
import { PermissoesService } from '../../../core/identity/permissoes.service';
import { AreasService } from '../../../restaurant/areas.service';
import { HorariosService } from '../../../restaurant/horarios.service';
import { LocaisRetiradaService } from '../../../restaurant/locais-retirada.service';
import { MesasService } from '../../../restaurant/mesas.service';
import { RestaurantesService } from '../../../restaurant/restaurantes.service';
import { TeleEntregasService } from '../../../restaurant/tele-entregas.service';
import { InfoCategoriasPedidoComponent } from '../../../restaurant/widgets/info-categorias-pedido.component';
import { InfoOpcoesTeleEntregaComponent } from '../../../restaurant/widgets/info-opcoes-tele-entrega.component';
import { descreverHorarios } from '../horarios-semana.rules';
import { Secao, SECAO } from '../secao';
import { ListasCardapioComponent } from './listas-cardapio.component';

/** How orders are taken, prepared and handed over, and the menu. */
@Component({
  selector: 'app-secao-pedidos',
  imports: [
    InfoCategoriasPedidoComponent,
    InfoOpcoesTeleEntregaComponent,
    ListasCardapioComponent,
    SECAO,
    UtilsFormatarValorPipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './secao-pedidos.component.html',
  styleUrl: '../painel.css',
})
export class SecaoPedidosComponent extends Secao {
  private readonly formatar = inject(FormatarDados);
  /**
   * Gives the settings to all three checks below. Missing settings count as no way to hand over:
   * with null both lengths are undefined, so semRetirada is true. One entry in either list makes
   * it false. For entregaSemTaxa null means that delivery is not offered, so it stays false.
   */
  private readonly restaurantes = inject(RestaurantesService);

  /** Nobody can order until it is known how orders are handed over. */
  protected readonly semRetirada = toSignal(
    this.restaurantes
      .obterConfiguracoes()
      .pipe(
        map(
          (config) =>
            !config?.opcoesRetiradaPedidosCliente?.length && !config?.opcoesRetiradaPedidos?.length,
        ),
      ),
  );

  /** The phone with the printer gets no tickets before the settings say which. */
  protected readonly semTickets = toSignal(
    combineLatest([
      inject(PermissoesService).funcionalidadeHabilitada(Funcionalidades.pedidosImpressaoBluetooth),
      this.restaurantes.obterConfigImpressao(),
    ]).pipe(map(([bluetooth, config]) => bluetooth && !config)),
  );

  /**
   * Described by the same rule as the hours of the booking section, so both lists read and sort
   * alike.
   */
  protected readonly horarios$ = inject(HorariosService)
    .obterHorariosAtendimento()
    .pipe(map((horarios) => descreverHorarios(horarios, this.formatar.diasSemana())));
  protected readonly mesas$ = inject(MesasService).obterMesas();
  protected readonly locais$ = inject(LocaisRetiradaService).obterLocaisRetirada();
  /**
   * Stands above entregaSemTaxa, which reads it while the fields are being set. That check needs
   * both facts: an empty list here with TeleEntrega among the customer's options gives true, and a
   * single entry here, or no such option, gives false.
   */
  protected readonly entregas$ = inject(TeleEntregasService).obterTeleEntregas();
  /** Customers can have orders delivered, and nothing says for how much. */
  protected readonly entregaSemTaxa = toSignal(
    combineLatest([this.restaurantes.obterConfiguracoes(), this.entregas$]).pipe(
      map(
        ([config, entregas]) =>
          !entregas.length &&
          !!config?.opcoesRetiradaPedidosCliente?.includes(FormaRetirada.TeleEntrega),
      ),
    ),
  );

  /** With the names of their staff, without those who have left. */
  protected readonly areas$ = combineLatest([
    inject(AreasService).obterAreas(),
    inject(ProfissionaisService).obterProfissionais(),
  ]).pipe(
    map(([areas, equipe]) =>
      areas.map((area) => ({
        ...area,
        equipe: (area.profissionais ?? [])
          .flatMap((id) => equipe.find(({ usuario }) => usuario === id)?.nome ?? [])
          .join(', '),
      })),
    ),
  );
}
