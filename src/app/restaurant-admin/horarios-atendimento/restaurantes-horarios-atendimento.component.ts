/*
 * Edits one opening period: its weekdays, its start and end, and the categories, ways of pickup
 * and delivery options that go with it. `dados$` loads the stored record together with the choices
 * that come from services, while weekdays and ways of pickup are at hand without a subscription.
 * Saving and deleting are left to the inherited helpers, which receive the HorariosService calls
 * as callbacks.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { type FormaRetirada, OpcoesRetirada } from '../../core/enums/pedido';
import { FormatarDados } from '../../core/format/formatar-dados';
import { AMBIENTE } from '../../core/tokens';
import { escolha } from '../../forms/escolha';
import { FormCampoMarcarComponent } from '../../forms/form-campo-marcar/form-campo-marcar.component';
import { FormCampoNumericoComponent } from '../../forms/form-campo-numerico/form-campo-numerico.component';
import { FormCampoOcultarComponent } from '../../forms/form-campo-ocultar/form-campo-ocultar.component';
import { FormMascaraDirective } from '../../forms/form-mascara.directive';
import { IMPORTS_EDICAO } from '../../forms/imports-formulario';
import { TelaEdicao } from '../../forms/tela-edicao';
import { Validadores } from '../../forms/validadores';
import { CardapioService } from '../../restaurant/cardapio.service';
import { HorariosService } from '../../restaurant/horarios.service';
import type { HorarioAtendimentoRestaurante } from '../../restaurant/restaurante.model';
import { TeleEntregasService } from '../../restaurant/tele-entregas.service';

/** On which weekdays and between which hours orders are taken, and which. */
@Component({
  selector: 'app-restaurantes-horarios-atendimento',
  imports: [
    FormCampoMarcarComponent,
    FormCampoNumericoComponent,
    FormCampoOcultarComponent,
    FormMascaraDirective,
    IMPORTS_EDICAO,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './restaurantes-horarios-atendimento.component.html',
  styles: `
    .atencao {
      color: var(--ion-color-danger);
      font-size: 0.875rem;
      line-height: 1.45;
    }
  `,
})
export class RestaurantesHorariosAtendimentoComponent extends TelaEdicao<HorarioAtendimentoRestaurante> {
  private readonly horarios = inject(HorariosService);

  /**
   * Undefined when the environment names no `empresa`, so the template cannot count on an address.
   */
  protected readonly contato = inject(AMBIENTE).empresa?.email;
  protected readonly dias = inject(FormatarDados).opcoesDiasSemana();
  protected readonly formasRetirada = OpcoesRetirada;

  /**
   * `Validators.required` refuses an empty array as well as null, so at least one weekday has to
   * be ticked. One record can cover several days with the same hours: ticking three days still
   * saves a single period. `quantidadeOpcoes` and the three lists below it have no validator and
   * may stay empty.
   */
  readonly formulario = new FormGroup({
    dias: escolha<number[]>(null, Validators.required),
    inicio: new FormControl('', { nonNullable: true, validators: Validadores.horasMinutos }),
    termino: new FormControl('', { nonNullable: true, validators: Validadores.horasMinutos }),
    quantidadeOpcoes: new FormControl<number | null>(null),
    categorias: escolha<string[]>(),
    formasRetirada: escolha<FormaRetirada[]>(),
    teleEntregas: escolha<string[]>(),
  });

  /**
   * Joins the record with the categories and delivery options to choose from, so that one
   * subscription in the template covers all three.
   */
  protected readonly dados$ = this.formUtils.combineLatestObj({
    horario: this.lerRegistro('horario', (id) => this.horarios.obterHorarioAtendimento(id)),
    categorias: inject(CardapioService).obterOpcoesCategoria(),
    teleEntregas: inject(TeleEntregasService).obterOpcoesTeleEntregas(),
  });

  protected salvar() {
    return this.salvarRegistro((horario) => this.horarios.salvarHorarioAtendimento(horario));
  }

  /**
   * Unlike the deletion of an area, this looks for nothing that still depends on the record before
   * asking.
   */
  protected excluir() {
    return this.excluirRegistro('Você tem certeza que desejá excluir este Horário?', (id) =>
      this.horarios.excluirHorarioAtendimento(id),
    );
  }
}
