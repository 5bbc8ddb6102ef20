import {
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  computed,
  inject,
  input,
  output,
} from '@angular/core';
import { takeUntilDestroyed, toObservable, toSignal } from '@angular/core/rxjs-interop';
import { ReactiveFormsModule } from '@angular/forms';
import {
  combineLatest,
  debounceTime,
  distinctUntilChanged,
  map,
  of,
  startWith,
  switchMap,
} from 'rxjs';
import type { Cliente } from '../../../clients/cliente.model';
import { ModaisService } from '../../../core/dialogs/modais.service';
import { Funcionalidades } from '../../../core/enums/estabelecimento';
import { FormaRetirada } from '../../../core/enums/pedido';
import { PermissoesService } from '../../../core/identity/permissoes.service';
import { I18N } from '../../../core/tokens';
import { iguais } from '../../../core/utils/diff-objetos';
import { aoMudar } from '../../../forms/ao-mudar';
import { FormCampoFormularioDirective } from '../../../forms/form-campo-formulario.directive';
import { FormCampoMarcarComponent } from '../../../forms/form-campo-marcar/form-campo-marcar.component';
import { FormCampoSegmentosComponent } from '../../../forms/form-campo-segmentos/form-campo-segmentos.component';
import { FormLinhaComponent } from '../../../forms/form-linha/form-linha.component';
import { exigir } from '../../../forms/regras-campos';
import { GeoCampoEnderecoComponent } from '../../../media/maps/geo-campo-endereco/geo-campo-endereco.component';
import { ValidadoresGeo } from '../../../media/maps/validadores-geo';
import { cobrarEntrega } from '../../itens-pedido.rules';
import { LocaisRetiradaService } from '../../locais-retirada.service';
import { MesasService } from '../../mesas.service';
import type { Pedido } from '../../pedido.model';
import { PedidosService } from '../../pedidos.service';
import { taxaEntrega } from '../../precos.rules';
import { RestaurantesService } from '../../restaurantes.service';
import { enderecoCliente, escolherDestino, exigirDestino, mesaAtual } from '../../retirada.rules';
import { TeleEntregasService } from '../../tele-entregas.service';
import {
  EscolhasPorForma,
  type FormularioRetirada,
  seguirCampo,
  valorAtual,
} from './formulario-retirada';

const PAUSA_TAXA = 300;

/**
 * How an order is handed over: its way, the table, the place or the delivery, with the fee that this puts among the items.
 * What follows from a choice is written into the form. The client's block goes between the place and the delivery:
 *
 *     <app-campos-retirada [formulario]="formulario" [cliente]="cliente">...</app-campos-retirada>
 */
@Component({
  selector: 'app-campos-retirada',
  imports: [
    FormCampoFormularioDirective,
    FormCampoMarcarComponent,
    FormCampoSegmentosComponent,
    FormLinhaComponent,
    GeoCampoEnderecoComponent,
    ReactiveFormsModule,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './campos-retirada.component.html',
  styleUrl: './campos-retirada.component.css',
})
export class CamposRetiradaComponent {
  readonly formulario = input.required<FormularioRetirada>();
  /** Whose order it is: one with an open order at a table is served there, and deliveries go to the client's address. */
  readonly cliente = input<Cliente | null>();
  /** `usuario` of the client whose address the form began with. */
  readonly enderecoDe = input<string | null>();
  /** The stored order that is being corrected: its own way and table are always offered. */
  readonly guardado = input<Partial<Pedido> | null>();
  /** A point on the map does not do; where the establishment wants it, every part of the address is asked for. */
  readonly exigirEndereco = input(false, { transform: booleanAttribute });
  /** The fee has changed the items. */
  readonly taxaCobrada = output<void>();

  private readonly i18n = inject(I18N);
  private readonly locais = inject(LocaisRetiradaService);
  private readonly mesas = inject(MesasService);
  private readonly modais = inject(ModaisService);
  private readonly pedidos = inject(PedidosService);
  private readonly permissoes = inject(PermissoesService);
  private readonly restaurantes = inject(RestaurantesService);
  private readonly teleEntregas = inject(TeleEntregasService);

  protected readonly FormaRetirada = FormaRetirada;

  private readonly oferecidas = toSignal(this.restaurantes.obterOpcoesRetiradaPedidos());
  protected readonly formas = computed(() => {
    const [formas, propria] = [this.oferecidas(), this.guardado()?.formaRetirada];
    return !formas || !propria || formas.some(({ valor }) => valor === propria)
      ? formas
      : [...formas, { valor: propria, label: propria }];
  });
  protected readonly formasPagamento = toSignal(this.restaurantes.obterOpcoesFormasPagamento());
  private readonly comEnderecoCompleto = toSignal(
    this.permissoes.funcionalidadeHabilitada(Funcionalidades.pedidosEnderecoCompleto),
  );
  protected readonly enderecoCompleto = computed(
    () => this.exigirEndereco() && !!this.comEnderecoCompleto(),
  );

  private readonly usuario = computed(() => this.cliente()?.usuario ?? null);
  private readonly mesaAberta$ = toObservable(this.usuario).pipe(
    switchMap((usuario) => (usuario ? this.pedidos.obterPedidosCliente(usuario, false) : of(null))),
    map((abertos) => abertos?.at(-1)),
    map((aberto) =>
      aberto?.id === this.guardado()?.id ? null : mesaAtual(aberto, this.i18n.obterHorarioAtual()),
    ),
    // Most clients have none: nothing else waits for it.
    startWith(null),
    distinctUntilChanged(),
  );
  /** Undefined until all of it is known. */
  protected readonly oferta = toSignal(
    combineLatest({
      mesas: combineLatest([this.mesas.obterOpcoesMesas(), this.mesaAberta$]).pipe(
        map(([mesas, aberta]) => {
          if (!mesas.some(({ valor }) => valor === aberta)) return mesas;
          const propria = this.guardado()?.mesa;
          return mesas.filter(({ valor }) => valor === aberta || valor === propria);
        }),
      ),
      locais: this.locais.obterOpcoesLocaisRetirada(),
      teleEntregas: this.permissoes
        .possuiPermissaoEstabelecimento(false, true)
        .pipe(switchMap((equipe) => this.teleEntregas.obterOpcoesTeleEntregas(!equipe))),
      quantidadeOpcoesTeleEntrega: this.restaurantes
        .obterConfiguracoes()
        .pipe(map((config) => config?.quantidadeOpcoesTeleEntrega)),
    }),
  );

  protected readonly forma = seguirCampo<FormaRetirada>(this.formulario, (c) => c.formaRetirada);
  private readonly idOpcao = seguirCampo<string>(
    this.formulario,
    (c) => c.teleEntrega.controls.opcao,
  );
  private readonly itens = seguirCampo<Pedido['itens']>(this.formulario, (c) => c.itens);
  /** The delivery that is charged; null for none, undefined while that is not known. */
  private readonly opcao = computed(() => {
    const oferta = this.oferta();
    if (!oferta || !this.forma()) return undefined;
    if (this.forma() !== FormaRetirada.TeleEntrega) return null;
    return oferta.teleEntregas.find(({ valor }) => valor === this.idOpcao()) ?? null;
  });
  /** With what each costs for this order. */
  protected readonly entregas = computed(
    () =>
      this.oferta()?.teleEntregas.map((opcao) =>
        opcao.extras?.valor && !taxaEntrega(opcao, this.itens()).valor
          ? { ...opcao, extras: { ...opcao.extras, strValor: 'Grátis' } }
          : opcao,
      ),
    { equal: iguais },
  );
  /** What makes the delivery free. */
  protected readonly mensagem = computed(() => {
    const opcao = this.opcao();
    return opcao && taxaEntrega(opcao, this.itens()).mensagem;
  });

  private readonly escolhas = new EscolhasPorForma(() => {
    const { mesa, localRetirada, teleEntrega } = this.formulario().controls;
    return [mesa, localRetirada, teleEntrega];
  });
  private donoEndereco?: string | null;

  constructor() {
    aoMudar(
      () => ({ forma: this.forma(), oferta: this.oferta(), pagamento: this.formasPagamento() }),
      () => this.escolher(),
    );
    aoMudar(
      () => ({ forma: this.forma(), formas: this.formas() }),
      ({ forma, formas }, antes) => {
        // The field takes the first of several by itself.
        if (forma && formas?.length === 0) this.formulario().controls.formaRetirada.setValue(null);
        const outra = forma && antes?.forma && forma !== antes.forma;
        if (outra && formas && !formas.some(({ valor }) => valor === antes.forma)) {
          void this.modais.alerta(
            `'${antes.forma}' não está mais disponível. Este pedido ficou em '${forma}'!`,
          );
        }
      },
    );
    aoMudar(
      () => ({ forma: this.forma(), usuario: this.usuario() }),
      () => this.preencherEndereco(),
    );
    toObservable(computed(() => ({ opcao: this.opcao(), itens: this.itens() })))
      .pipe(debounceTime(PAUSA_TAXA), takeUntilDestroyed())
      .subscribe(() => this.cobrar());
  }

  private escolher(): void {
    const oferta = this.oferta();
    const { formaRetirada, mesa, localRetirada, teleEntrega } = this.formulario().controls;
    const { opcao, endereco, formaPagamento } = teleEntrega.controls;
    // What the form holds now: a choice is told a moment later.
    const forma = valorAtual<FormaRetirada>(formaRetirada);
    if (!oferta || !forma) return;
    this.escolhas.trocar(forma, this.usuario());

    const entrega = forma === FormaRetirada.TeleEntrega;
    const exigido = exigirDestino(forma, oferta);
    exigir(mesa, exigido.mesa);
    exigir(localRetirada, exigido.localRetirada);
    exigir(opcao, exigido.opcao);
    exigir(formaPagamento, entrega && !!this.formasPagamento()?.length);
    exigir(
      endereco,
      entrega,
      ...(this.exigirEndereco() ? [ValidadoresGeo.enderecoObrigatorio] : []),
    );

    const campos = { mesa, localRetirada, opcao };
    const atual = {
      mesa: valorAtual<string>(mesa),
      localRetirada: valorAtual<string>(localRetirada),
      opcao: valorAtual<string>(opcao),
    };
    const destino = escolherDestino(forma, atual, oferta);
    if (!entrega && Object.values(teleEntrega.value).some(Boolean)) teleEntrega.reset();
    for (const campo of ['mesa', 'localRetirada', 'opcao'] as const) {
      if (destino[campo] !== atual[campo]) campos[campo].setValue(destino[campo]);
    }
  }

  /** What was typed stays, unless it was for somebody else. */
  private preencherEndereco(): void {
    const cliente = this.cliente();
    if (!cliente || this.forma() !== FormaRetirada.TeleEntrega) return;
    const { endereco } = this.formulario().controls.teleEntrega.controls;
    const dono = this.donoEndereco ?? this.enderecoDe();
    this.donoEndereco = cliente.usuario;
    const daFicha = enderecoCliente(cliente);
    // The field would not show a text where it wants the parts.
    const dele = this.enderecoCompleto() && !daFicha?.completo ? null : daFicha;
    const fica = dono ? dono === cliente.usuario : !dele;
    if (!endereco.value || !fica) endereco.setValue(dele);
  }

  private cobrar(): void {
    const opcao = this.opcao();
    if (opcao === undefined) return;
    const { itens, areas, valor } = this.formulario().controls;
    const atual = { itens: itens.value, areas: areas.value, valor: valor.value ?? 0 };
    const { pedido } = cobrarEntrega(atual, opcao, this.pedidos.gerarIdItem);
    if (pedido === atual) return;
    this.formulario().patchValue(pedido);
    this.taxaCobrada.emit();
  }
}
