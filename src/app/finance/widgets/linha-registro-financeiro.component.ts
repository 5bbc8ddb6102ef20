import {
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  computed,
  input,
} from '@angular/core';
import { UtilsFormatarDataPipe } from '../../core/display/utils-formatar-data.pipe';
import { UtilsFormatarValorPipe } from '../../core/display/utils-formatar-valor.pipe';
import { UtilsMascaraPipe } from '../../core/display/utils-mascara.pipe';
import { InfoAgendamentoComponent } from '../../scheduling/widgets/info-agendamento.component';
import { InfoAgendamentosComponent } from '../../scheduling/widgets/info-agendamentos.component';
import { InfoAgendasComponent } from '../../scheduling/widgets/info-agendas.component';
import { InfoConfirmacaoPresencaComponent } from '../../scheduling/widgets/info-confirmacao-presenca.component';
import { InfoInformativosAgendamentoComponent } from '../../scheduling/widgets/info-informativos-agendamento.component';
import { InfoServicosComponent } from '../../scheduling/widgets/info-servicos.component';
import type { RegistroFinanceiro } from '../registro-financeiro.model';
import { valoresMostrados } from '../registro-financeiro.rules';
import { DestinoFinanceiroComponent } from './destino-financeiro.component';
import { InfoFidelizacaoComponent } from './info-fidelizacao/info-fidelizacao.component';
import { InfoPacoteComponent } from './info-pacote.component';

/** One booking, entry or order in a list of what is to be paid: its date at the left, what it is beside it. */
@Component({
  selector: 'app-linha-registro-financeiro',
  imports: [
    DestinoFinanceiroComponent,
    InfoAgendamentoComponent,
    InfoAgendamentosComponent,
    InfoAgendasComponent,
    InfoConfirmacaoPresencaComponent,
    InfoFidelizacaoComponent,
    InfoInformativosAgendamentoComponent,
    InfoPacoteComponent,
    InfoServicosComponent,
    UtilsFormatarDataPipe,
    UtilsFormatarValorPipe,
    UtilsMascaraPipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './linha-registro-financeiro.component.html',
  styleUrl: './linha-registro-financeiro.component.css',
})
export class LinhaRegistroFinanceiroComponent {
  readonly item = input.required<RegistroFinanceiro>();
  /** With what is the house's own business: the price of a visit, and whether an agenda gets an entry's money. */
  readonly completo = input(true, { transform: booleanAttribute });
  /** Before the description of an entry; its kind, when nothing is given. */
  readonly rotuloDescricao = input<string | null>(null);

  protected readonly mostrarValor = computed(
    () => !!this.item().valor && (this.completo() || this.item().tipo !== 'agendamento'),
  );
  protected readonly usouCashback = computed(() => valoresMostrados(this.item()).usouCashback);
}
