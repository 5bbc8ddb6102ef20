/*
 * Shows a single cash-book entry that reaches it in one of two ways: as a row the parent already
 * holds, or as an id that is read through `FinanceiroService`. Both ways meet in `reg`, and the
 * remainder, the payment state and the client are all computed from it. A change of either input
 * therefore runs through to each derived value without any subscription kept by hand.
 */
import {
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  computed,
  inject,
  input,
} from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { addIcons } from 'ionicons';
import { createOutline } from 'ionicons/icons';
import { of, switchMap } from 'rxjs';
import { BotaoIconeDirective } from '../../../core/display/botao-icone.directive';
import { UtilsFormatarDataPipe } from '../../../core/display/utils-formatar-data.pipe';
import { UtilsFormatarValorPipe } from '../../../core/display/utils-formatar-valor.pipe';
import { CoresTiposLancamento } from '../../../core/enums/financeiro';
import { NavLinkDirective } from '../../../core/navigation/nav-link.directive';
import { FinanceiroService } from '../../../finance/financeiro.service';
import { restoAReceber } from '../../../finance/registro-financeiro.rules';
import type { LinhaLancamento } from '../../../scheduling/horario.model';
import { InfoAgendamentosComponent } from '../../../scheduling/widgets/info-agendamentos.component';
import { DadosLinhasService } from '../../dados-linhas.service';
import { pagamentoLancamento } from '../../situacao-pagamento.rules';
import { BotaoPagamentoComponent } from '../botao-pagamento.component';
import { LinkClienteComponent } from '../link-cliente.component';

// Runs once when the module loads, so the icon is registered under its name before the first row
// is drawn.
addIcons({ createOutline });

/** An entry of the cash book among the bookings, whose payment is changed here. */
@Component({
  selector: 'app-registro-entrada-saida',
  imports: [
    BotaoIconeDirective,
    BotaoPagamentoComponent,
    InfoAgendamentosComponent,
    LinkClienteComponent,
    NavLinkDirective,
    UtilsFormatarDataPipe,
    UtilsFormatarValorPipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './registro-entrada-saida.component.html',
  styleUrls: [
    '../linhas.css',
    '../../../core/display/acoes.css',
    './registro-entrada-saida.component.css',
  ],
})
export class RegistroEntradaSaidaComponent {
  private readonly financeiro = inject(FinanceiroService);

  readonly registro = input<LinhaLancamento | null>();
  /** In place of the row: the id of an entry, which is read. */
  readonly lancamento = input<string | null>();
  readonly mostrarData = input(false, { transform: booleanAttribute });

  /**
   * A new id makes `switchMap` drop the read still running for the previous one, so a late answer
   * cannot replace the newer entry. Without an id it yields null, which lets the row take over
   * again.
   */
  private readonly lido = toSignal(
    toObservable(this.lancamento).pipe(
      switchMap((id) => (id ? this.financeiro.obterLancamento(id) : of(null))),
    ),
  );
  /**
   * The entry that was read wins. While that read is pending or has found nothing, the row's own
   * record stands in, and with neither of them the result is undefined.
   */
  protected readonly reg = computed(() => this.lido() ?? this.registro()?.registro);
  protected readonly resto = computed(() => restoAReceber(this.reg() ?? {}));
  protected readonly pagavel = computed(() => {
    const reg = this.reg();
    return reg && pagamentoLancamento(reg);
  });

  protected readonly dados = toSignal(inject(DadosLinhasService).dados$);
  /**
   * Depends on two sources that arrive independently, the shared data and the entry, and is
   * computed again when either changes. It stays undefined until the data holds the client the
   * entry names.
   */
  protected readonly cliente = computed(() =>
    this.dados()?.clientes?.get(this.reg()?.cliente ?? ''),
  );
  protected readonly cores = CoresTiposLancamento;
}
