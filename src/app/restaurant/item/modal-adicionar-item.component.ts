/*
 * Lets the staff choose the parts of an item and, where allowed, type its price and points. The
 * choice lives in the MontagemItem provided here, which the form inside shares, while price and
 * points are two separate controls. Calculated prices flow from the choice into the price control,
 * and from there, with the quantity, into the points and the total. Saving passes through the form
 * first: `salvar` submits it, and only its `enviar` event closes the dialog with the item.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  DestroyRef,
  inject,
  input,
  type OnInit,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed, toObservable, toSignal } from '@angular/core/rxjs-interop';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { combineLatest, filter, skip } from 'rxjs';
import { type FecharModal, ModaisService } from '../../core/dialogs/modais.service';
import { NavModalComponent } from '../../core/dialogs/nav-modal/nav-modal.component';
import { UtilsClickDirective } from '../../core/display/utils-click.directive';
import { PermissoesProfissional } from '../../core/enums/profissional';
import { ProfissionaisService } from '../../core/establishment/profissionais.service';
import { centavos, reais } from '../../core/format/money';
import { FormCampoNumericoComponent } from '../../forms/form-campo-numerico/form-campo-numerico.component';
import { FormLinhaComponent } from '../../forms/form-linha/form-linha.component';
import type { NovoItem } from '../itens-pedido.rules';
import { pontosItem, SEM_PRECO } from '../precos.rules';
import { RestaurantesService } from '../restaurantes.service';
import { FormularioItemComponent } from './formulario-item.component';
import { MontagemItem } from './montagem-item';
import { PrecosItemComponent } from './precos-item.component';

/** The staff puts an item together for an order, which is left to whoever opened the dialog. */
@Component({
  selector: 'app-modal-adicionar-item',
  imports: [
    FormCampoNumericoComponent,
    FormLinhaComponent,
    FormularioItemComponent,
    IonButton,
    NavModalComponent,
    PrecosItemComponent,
    ReactiveFormsModule,
    UtilsClickDirective,
  ],
  providers: [MontagemItem],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <nav-modal titulo="Item Pedido" (sair)="fechar()({ role: 'fechar' })">
      <app-formulario-item class="coluna" equipe (enviar)="enviar()">
        <form-linha rotulo="Valor">
          <form-campo-numerico tipo="valor" [formControl]="valor" />
        </form-linha>
        @if (montagem.pontuacao(); as pontuacao) {
          <form-linha [rotulo]="pontuacao.cashback ? 'Cashback' : 'Pontos / Fidelização'">
            <form-campo-numerico
              btnNegativoPositivo
              [formControl]="pontos"
              [tipo]="pontuacao.cashback ? 'valor' : 'inteiro'"
            />
          </form-linha>
        }
      </app-formulario-item>
      <app-precos-item acao [combo]="montagem.valorCombo()" [total]="total()" />
      <ng-container acao>
        @if (montagem.original()?.id) {
          <ion-button fill="outline" color="danger" (utilsClick)="excluir()">Remover</ion-button>
        }
        <ion-button (utilsClick)="salvar()">
          {{ montagem.original()?.id ? 'Salvar' : 'Adicionar' }}
        </ion-button>
      </ng-container>
    </nav-modal>
  `,
})
export class ModalAdicionarItemComponent implements OnInit {
  static readonly classeModal = 'modal-adicionar-item';

  /** With an id, one of the order; else it is added to it. */
  readonly itemPedido = input.required<NovoItem>();
  /**
   * The input holds a function: `fechar()` reads it, and the second pair of brackets calls it.
   */
  readonly fechar = input.required<FecharModal<NovoItem>>();

  protected readonly montagem = inject(MontagemItem);
  private readonly destroyRef = inject(DestroyRef);
  private readonly modais = inject(ModaisService);
  private readonly formulario = viewChild(FormularioItemComponent);

  /** Of one unit, as the staff may have typed it. */
  protected readonly valor = new FormControl<number | null>({ value: null, disabled: true });
  /**
   * Undefined until `ngOnInit` first sets the control, which the calculation of the points takes
   * as not ready.
   */
  private readonly valorAtual = toSignal(this.valor.valueChanges);
  protected readonly pontos = new FormControl<number | null>(null);
  /**
   * Multiplied in whole centavos, so that no fractions creep in: 30 for each of 3 units is 3000 *
   * 3 = 9000, shown as 90.
   */
  protected readonly total = computed(() =>
    reais(centavos(this.valorAtual()) * this.montagem.valores().quantidade),
  );

  private readonly valorCalculado$ = toObservable(
    computed(() => {
      const montado = this.montagem.montado();
      // Null means that the menu gives no price, and empties the field. Undefined means that there
      // is no item to price yet; it is filtered out, so that it cannot wipe the price that the
      // order came with.
      return montado?.semPreco ? null : montado?.valor;
    }),
  ).pipe(filter((valor) => valor !== undefined));
  private readonly pontosCalculados$ = toObservable(
    computed(() => {
      const { pontuacao, no, valores } = this.montagem;
      const [regra, valor] = [pontuacao(), this.valorAtual()];
      // The loyalty rule, the price and the menu's item arrive at different times, and nothing is
      // emitted before all three are there. A rule of null is an answer and not a delay: it goes
      // on to the next line, which clears the points.
      if (regra === undefined || valor === undefined || !no()) return undefined;
      if (!regra || regra.apenasCliente) return null;
      return pontosItem(valores().quantidade, valor, no(), regra.percentual);
    }),
  ).pipe(filter((pontos) => pontos !== undefined));

  constructor() {
    const permissao = PermissoesProfissional.restaurantesPodeAtualizarValoresPedido;
    // Waits for both, so the field stays disabled, as it was created, until configuration and
    // permission are known. Each later change of either decides anew.
    combineLatest([
      inject(RestaurantesService).obterConfiguracoes(),
      inject(ProfissionaisService).possuiPermissao(permissao),
    ])
      .pipe(takeUntilDestroyed())
      .subscribe(([config, pode]) => {
        // What changes is whether the price can be typed, not the price, so `valueChanges` is kept
        // quiet.
        if (config?.permiteAtualizacaoValores && pode) this.valor.enable({ emitEvent: false });
        else this.valor.disable({ emitEvent: false });
      });
  }

  ngOnInit(): void {
    const original = this.itemPedido();
    this.montagem.editar(original);
    // Even null has to be set: it makes `valueChanges` emit, which is what turns `valorAtual` from
    // undefined into a price, or the lack of one.
    this.valor.setValue(original.valor ?? null);
    this.pontos.setValue(original.fidelizacao?.pontos ?? null);
    // What stands in the order may have been typed: it stays until a part of the item changes.
    const prontos = original.id ? 1 : 0;
    // For an item of the order the first calculated price is dropped. Later ones come only when
    // the result differs, so another quantity alone leaves a typed unit price standing.
    this.valorCalculado$
      .pipe(skip(prontos), takeUntilDestroyed(this.destroyRef))
      .subscribe((valor) => this.valor.setValue(valor));
    // Points depend on the quantity and on the price in the field, so typing a price or changing
    // the quantity can replace points that were typed.
    this.pontosCalculados$
      .pipe(skip(prontos), takeUntilDestroyed(this.destroyRef))
      .subscribe((pontos) => this.pontos.setValue(pontos));
  }

  /** Closes the dialog with the item, or leads to what is missing. */
  protected salvar(): void {
    this.formulario()?.submeter();
  }

  /** What the menu gives no price may have one that the staff typed. */
  protected enviar(): void {
    // The comparison is with null, so a typed 0 counts as a price and lets the item through.
    if (this.montagem.montado()?.semPreco && this.valor.value === null) {
      this.modais.mostrarErro(new Error(SEM_PRECO));
    } else void this.responder('salvar');
  }

  protected async excluir(): Promise<void> {
    const pergunta = 'Você tem certeza que deseja excluir esta ítem do seu pedido?';
    if (await this.modais.confirmacao(pergunta)) await this.responder('excluir');
  }

  protected responder(role: 'salvar' | 'excluir'): Promise<void> {
    // Read from the controls and not from the calculation, so typed figures win, and a disabled
    // price still counts. The id of an item of the order comes along from `original`, for either
    // role; the caller must go by the role to know whether to store or remove it.
    const data = this.montagem.produzir(this.valor.value, this.pontos.value);
    return this.fechar()({ role, data });
  }
}
