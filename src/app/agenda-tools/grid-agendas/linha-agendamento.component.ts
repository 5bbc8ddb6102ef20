/*
 * Draws one booking as a line of the grid. The booking and its optional stage come in as inputs,
 * the names of clients and services from the shared DadosLinhasService, and computed signals join
 * the two again whenever either changes. For the services the template takes the stage if there is
 * one, else the joined names, and if those come out empty it leaves the work to app-info-servicos.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { DadosLinhasService, juntarNomes } from '../../agenda/dados-linhas.service';
import {
  SituacoesAgendamentoCores,
  SituacoesAgendamentoIcones,
} from '../../core/enums/agendamento';
import {
  SituacoesPagamento,
  SituacoesPagamentoCores,
  SituacoesPagamentoIcones,
} from '../../core/enums/financeiro';
import type { Agendamento, EtapaAgendamento } from '../../scheduling/agendamento.model';
import { ehEtapa } from '../../scheduling/etapas.rules';
import { InfoServicosComponent } from '../../scheduling/widgets/info-servicos.component';
import { InfoComandaComponent } from '../../tabs/widgets/info-comanda.component';

/** A booking in one line: tab, client and services, then how it stands and whether it is paid. */
@Component({
  selector: 'app-linha-agendamento',
  imports: [InfoComandaComponent, InfoServicosComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @let registro = agendamento();
    @if (registro.comanda) {
      <app-info-comanda class="comanda" title="Comanda" [comanda]="registro.comanda" />
    }
    <span class="texto">
      <strong>{{ nome() }}</strong>
      <span>
        @if (etapa(); as etapa) {
          @if (ehEtapa(etapa)) {
            <strong class="etapa">{{ etapa.nome }}</strong>
          }
          {{ etapa.nomeServico }}
        } @else if (dados()?.servicos; as nomes) {
          @if (juntarNomes(registro.servicos, nomes); as servicos) {
            {{ servicos }}
          } @else {
            <app-info-servicos label="" [servicos]="registro.servicos" />
          }
        }
      </span>
    </span>
    @for (situacao of situacoes(); track $index) {
      <span
        role="img"
        [class]="'icone ion-color-' + situacao.cor"
        [attr.aria-label]="situacao.nome"
        [title]="situacao.nome"
        [style.mask-image]="'url(' + situacao.icone + ')'"
      ></span>
    }
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      gap: 4px;
      color: var(--ion-text-color);
    }
    .texto {
      flex: 1;
      min-width: 0;
    }
    .texto > * {
      display: block;
      overflow: hidden;
      text-overflow: ellipsis;
    }
    .etapa {
      font-style: italic;
    }
    .comanda {
      padding: 2px 4px;
      border: 1px solid var(--ion-border-color);
      border-radius: 4px;
      font-variant-numeric: tabular-nums;
    }
    .icone {
      flex: none;
      width: 18px;
      height: 18px;
      background: var(--ion-color-base);
      mask-size: contain;
    }
  `,
})
export class LinhaAgendamentoComponent {
  readonly agendamento = input.required<Agendamento>();
  /** The part of it that this agenda does. */
  readonly etapa = input<EtapaAgendamento | null>(null);

  /**
   * Undefined until the service has emitted; without a stage the services stay blank until then.
   */
  protected readonly dados = toSignal(inject(DadosLinhasService).dados$);
  /**
   * A template reaches members of its class but not imports, so both functions are kept as fields.
   */
  protected readonly ehEtapa = ehEtapa;
  protected readonly juntarNomes = juntarNomes;
  /** A name that was typed before the client's file was chosen stays in the booking, and may be somebody else's. */
  protected readonly nome = computed(() => {
    // With usuario set the name comes from the client's file alone: 'ana' shows "Ana Souza"
    // although "Marlene" was typed. Until the file is found the name stays empty rather than
    // showing the typed one.
    const { cliente, usuario } = this.agendamento();
    return usuario ? this.dados()?.clientes?.get(usuario)?.label : cliente?.nome;
  });
  /**
   * Up to two marks, the state of the booking before that of its payment. The icon serves as a
   * mask and cor picks the ion-color class that fills it, so an entry without an icon would have
   * no shape to show and is filtered out.
   */
  protected readonly situacoes = computed(() => {
    const { situacao, situacaoPagamento } = this.agendamento();
    // A booking that says nothing about payment is shown as pending.
    const pagamento = situacaoPagamento ?? SituacoesPagamento.Pendente;
    return [
      {
        nome: situacao,
        cor: SituacoesAgendamentoCores[situacao],
        icone: SituacoesAgendamentoIcones[situacao],
      },
      {
        nome: `Pagamento: ${pagamento}`,
        cor: SituacoesPagamentoCores[pagamento],
        icone: SituacoesPagamentoIcones[pagamento],
      },
    ].filter(({ icone }) => icone);
  });
}
