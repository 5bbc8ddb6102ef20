/*
 * Puts the shared bill on screen and passes what people do back to it. The bill holds the state:
 * its split becomes one column for each person, and the number of people runs both ways between
 * its signal and a form control. Paying goes through the sender, and only a falsy answer triggers
 * the form's submit. The bill comes from an injector above, since this component provides none.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  inject,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { FormControl } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { checkmark, walletOutline } from 'ionicons/icons';
import { switchMap } from 'rxjs';
import { Funcionalidades } from '../../core/enums/estabelecimento';
import { SituacoesPagamento } from '../../core/enums/financeiro';
import { reais } from '../../core/format/money';
import { PermissoesService } from '../../core/identity/permissoes.service';
import type { Opcao } from '../../core/utils/opcao.model';
import { converterOptionValor } from '../../core/utils/opcoes';
import { FormasPagamentoService } from '../../finance/formas-pagamento.service';
import { FormCampoMarcarComponent } from '../../forms/form-campo-marcar/form-campo-marcar.component';
import { FormCampoNumericoComponent } from '../../forms/form-campo-numerico/form-campo-numerico.component';
import { FormCampoSegmentosComponent } from '../../forms/form-campo-segmentos/form-campo-segmentos.component';
import { FormFormularioDirective } from '../../forms/form-formulario.directive';
import { IMPORTS_FORMULARIO } from '../../forms/imports-formulario';
import { RestaurantesService } from '../../restaurant/restaurantes.service';
import { ItemPedidoComponent } from '../widgets/item-pedido/item-pedido.component';
import { ContaPagamento } from './conta-pagamento';
import { EnvioPagamento } from './envio-pagamento';
import { perguntarPrecosFaltantes } from './precos-faltantes';

const PESSOAS: Opcao<number>[] = [1, 2, 3, 4, 5].map((valor) => ({
  valor,
  label: valor === 1 ? '1 pessoa' : `${valor} pessoas`,
}));

/** The chosen items among up to five people, who pay one after the other. */
@Component({
  selector: 'app-dividir-conta',
  imports: [
    FormCampoMarcarComponent,
    FormCampoNumericoComponent,
    FormCampoSegmentosComponent,
    IMPORTS_FORMULARIO,
    IonButton,
    IonIcon,
    ItemPedidoComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './dividir-conta.component.html',
  styleUrl: './dividir-conta.component.css',
})
export class DividirContaComponent {
  protected readonly conta = inject(ContaPagamento);
  private readonly pagamento = inject(EnvioPagamento);
  private readonly envio = viewChild.required(FormFormularioDirective);

  protected readonly opcoesPessoas = PESSOAS;
  protected readonly cPessoas = new FormControl<Opcao<number> | number>(1);

  /**
   * Holds undefined until the first answer. The call needs an injection context such as this
   * initializer, as the method calls inject itself.
   */
  protected readonly formasPagamento = toSignal(
    this.obterFormasPagamento(inject(FormasPagamentoService), inject(RestaurantesService)),
  );

  /** One column for each person. */
  protected readonly partes = computed(() => {
    // The rows are no signal: this runs again when divisao is set, which the bill does after it
    // has filled lancamentos, so at(pessoa) finds the new row.
    const { partes, fixados } = this.conta.divisao();
    return partes.map((parte, pessoa) => ({
      parte,
      lancamento: this.conta.lancamentos.at(pessoa),
      itens: this.conta.registros().flatMap(({ id, item }) => {
        // Parts are in cents, so 2000 becomes 20. An item without a part for this person, or with
        // 0, is left out of the column.
        const valor = parte.itens[id];
        return valor ? { id, item, valor: reais(valor), inteiro: fixados[id] === pessoa } : [];
      }),
    }));
  });

  constructor() {
    addIcons({ checkmark, walletOutline });
    perguntarPrecosFaltantes(this.conta);
    // Without emitEvent: false the control would call dividir, which drops the parts kept for the
    // others, just when concluir lowers the number of people after a payment.
    effect(() => this.cPessoas.setValue(this.conta.pessoas(), { emitEvent: false }));
    // Only a choice on screen comes through here and splits anew in equal parts; the control may
    // hold a whole option or its number.
    this.cPessoas.valueChanges
      .pipe(takeUntilDestroyed())
      .subscribe((pessoas) => this.conta.dividir(converterOptionValor(pessoas) as number));
  }

  /** Or leads to the wrong amount. */
  protected async confirmarPagamento(pagante: number): Promise<void> {
    if (!(await this.pagamento.pagar(pagante))) this.envio().triggerSubmit();
  }

  private obterFormasPagamento(formas: FormasPagamentoService, restaurantes: RestaurantesService) {
    // Should the permission change, switchMap drops the former list and takes the options from the
    // other service.
    return inject(PermissoesService)
      .funcionalidadeHabilitada(Funcionalidades.financeiroFormasPagamento)
      .pipe(
        switchMap((habilitada) =>
          habilitada
            ? formas.obterOpcoesSituacaoPagamento([SituacoesPagamento.Pendente])
            : restaurantes.obterOpcoesFormasPagamento(),
        ),
      );
  }
}
