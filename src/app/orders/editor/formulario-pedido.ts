import { computed, inject, Injectable, signal } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { map } from 'rxjs';
import type { FormaRetirada } from '../../core/enums/pedido';
import type { RespostaInformativo } from '../../core/establishment/servico.model';
import { FormatarDados } from '../../core/format/formatar-dados';
import { I18N } from '../../core/tokens';
import { copiar } from '../../core/utils/copiar';
import { diffObjetos, iguais } from '../../core/utils/diff-objetos';
import { escolha, valoresGravados } from '../../forms/escolha';
import type { Pedido } from '../../restaurant/pedido.model';
import { RestaurantesService } from '../../restaurant/restaurantes.service';
import { criarCamposRetirada } from '../../restaurant/widgets/campos-retirada/formulario-retirada';
import {
  momentoEscolhido,
  momentoMostrado,
  montarPedido,
  semTaxaEntrega,
  type Momento,
  type Produtos,
  type ValoresPedido,
} from './registro-pedido.rules';

const texto = () => new FormControl<string | null>(null);

const criarFormulario = () =>
  new FormGroup({
    ...criarCamposRetirada(),
    cadastrado: escolha<boolean>(true),
    cliente: escolha<string>(),
    clienteNaoCadastrado: new FormGroup({ nome: texto(), telefone: texto() }),
    data: new FormControl<string | null>(null, Validators.required),
    horario: escolha<string>(),
    comanda: escolha<string>(),
    agenda: escolha<string>(),
    observacoes: texto(),
    informativos: new FormControl<RespostaInformativo[] | null>(null),
  });

/** The order that is being written. The parts of the dialog share it; nothing is stored before somebody saves. */
@Injectable()
export class FormularioPedido {
  private readonly formatar = inject(FormatarDados);
  private readonly i18n = inject(I18N);

  private readonly restaurantes = inject(RestaurantesService);
  private readonly formas$ = this.restaurantes
    .obterOpcoesRetiradaPedidos()
    .pipe(takeUntilDestroyed());

  readonly formulario = criarFormulario();
  readonly campos = this.formulario.controls;

  /** As it was opened. */
  readonly inicial = signal<Partial<Pedido>>({});
  private readonly valores = toSignal(this.formulario.valueChanges.pipe(map(() => this.ler())), {
    initialValue: this.ler(),
  });
  readonly cadastrado = computed(() => !!this.valores().cadastrado);
  /** As it would be stored. */
  readonly pedido = computed(() => ({
    ...montarPedido(this.valores(), this.inicial()),
    ...momentoEscolhido(this.valores(), this.momento(), this.inicial(), (texto) =>
      this.formatar.parseDate(texto),
    ),
  }));

  private readonly momento = signal<Momento>({});
  /** What the fields held when it was opened. */
  private base = this.ler();

  constructor() {
    // Read by now, they are there for an order that is saved without a connection: it has tickets, too.
    this.restaurantes.obterConfigImpressao().pipe(takeUntilDestroyed()).subscribe();
  }

  abrir(pedido: Partial<Pedido>): void {
    this.inicial.set(pedido);
    const momento = momentoMostrado(pedido, this.i18n.obterHorarioAtual(), (valor, padrao) =>
      this.formatar.formatarData(valor, padrao),
    );
    this.momento.set(momento);
    const { clienteNaoCadastrado, teleEntrega, ...campos } = copiar(pedido);
    this.formulario.patchValue({
      ...campos,
      // Of a registered client, a tab may name here for whom it is.
      cadastrado: !clienteNaoCadastrado?.nome && !clienteNaoCadastrado?.telefone,
      ...momento,
      clienteNaoCadastrado: clienteNaoCadastrado ?? {},
      teleEntrega: teleEntrega ?? {},
    });
    this.base = this.ler();
    this.formas$.subscribe(([primeira]) => {
      const { formaRetirada } = this.campos;
      if (primeira && !formaRetirada.value) {
        formaRetirada.setValue(primeira.valor as FormaRetirada);
      }
    });
  }

  mudarProdutos(mudar: (produtos: Produtos) => Produtos): void {
    const { itens, areas, valor } = this.ler();
    this.formulario.patchValue(mudar({ itens, areas, valor }));
    // No field does it: the items have none.
    this.formulario.markAsDirty();
    this.formulario.markAsTouched();
  }

  /** Whether somebody has changed it: what the app fills in by itself does not count. */
  mudanca(): boolean {
    const atual = this.ler();
    const mexidos = Object.entries(this.campos).filter(([, campo]) => campo.dirty);
    return (
      diffObjetos(semTaxaEntrega(atual).itens, semTaxaEntrega(this.base).itens) ||
      mexidos.some(
        ([campo]) =>
          !iguais(atual[campo as keyof ValoresPedido], this.base[campo as keyof ValoresPedido]),
      )
    );
  }

  private ler(): ValoresPedido {
    return copiar(valoresGravados(this.formulario)) as unknown as ValoresPedido;
  }
}
