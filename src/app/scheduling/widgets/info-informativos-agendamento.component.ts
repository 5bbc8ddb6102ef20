/*
 * Shows a list of answers in one of two layouts. The short one prints title and value on one line,
 * for answers that are marked `mostrar` and have text; the full one adds a heading and puts the
 * question's own description under each title. `respostas` feeds both, and both turn an answer
 * into text through `texto`. The questions are requested only while `completo` holds, so the short
 * layout and an empty list cause no request.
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
import { of, switchMap, take } from 'rxjs';
import { EstabelecimentosService } from '../../core/establishment/estabelecimentos.service';
import type { RespostaInformativo } from '../../core/establishment/servico.model';
import { FormatarDados } from '../../core/format/formatar-dados';
import { PermissoesService } from '../../core/identity/permissoes.service';
import type { Endereco } from '../../core/location/endereco.model';
import { ExibirTextoLinksComponent } from '../../media/content/exibir-texto-links/exibir-texto-links.component';
import { TIPO_MOMENTO } from '../informativos.rules';

/** By the kind of the question; everything else is shown as it was typed. */
const PADROES_DATA = new Map([
  ['data', 'dd/MM/yyyy'],
  [TIPO_MOMENTO, 'dd/MM/yyyy HH:mm'],
]);

/** What the client answered to the questions of the services, each with what the establishment says about it. */
@Component({
  selector: 'app-info-informativos-agendamento',
  imports: [ExibirTextoLinksComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (simplificado()) {
      @for (resposta of respostas(); track resposta.id) {
        @let valor = texto(resposta);
        @if (resposta.mostrar && valor) {
          <p>
            <strong>{{ resposta.titulo }}:</strong> {{ valor }}
          </p>
        }
      }
    } @else if (descricoes(); as descricoes) {
      <h3>Mais Informações</h3>
      @for (resposta of respostas(); track resposta.id) {
        <p>
          <strong>{{ resposta.titulo }}</strong>
        </p>
        @if (descricoes.get(resposta.id); as descricao) {
          <p><app-exibir-texto-links [texto]="descricao" /></p>
        }
        @if (texto(resposta); as valor) {
          <p class="valor">{{ valor }}</p>
        }
      }
    }
  `,
  styles: `
    h3 {
      margin: 0 0 8px;
      font-size: 1rem;
      font-weight: 600;
    }
    p {
      margin: 0;
    }
    p + p:has(strong) {
      margin-top: 8px;
    }
    .valor {
      white-space: pre-line;
      overflow-wrap: anywhere;
    }
  `,
})
export class InfoInformativosAgendamentoComponent {
  private readonly estabelecimentos = inject(EstabelecimentosService);
  private readonly formatar = inject(FormatarDados);
  /**
   * Each subscription uses the first id that arrives, so a later change of establishment does not
   * by itself fetch other questions under the same answers.
   */
  private readonly estabelecimento$ = inject(PermissoesService).estabelecimento$.pipe(take(1));

  readonly informativos = input<RespostaInformativo[] | null>();
  /** Only what stands beside the services, as it was answered. */
  readonly simplificado = input(false, { transform: booleanAttribute });

  /** The staff's records may hold anything. */
  protected readonly respostas = computed(() => (this.informativos() ?? []).filter(Boolean));
  /**
   * A computed boolean notifies only when it flips: replacing one filled list by another does not
   * request the questions again.
   */
  private readonly completo = computed(() => !this.simplificado() && !!this.respostas().length);
  /**
   * Undefined until something arrives, null when there is nothing to ask for. When `completo`
   * turns false, `switchMap` also drops a request that is still under way.
   */
  private readonly perguntas = toSignal(
    toObservable(this.completo).pipe(
      switchMap((completo) => (completo ? this.estabelecimento$ : of(null))),
      switchMap((id) => (id ? this.estabelecimentos.obterInformativosServicos(id) : of(null))),
    ),
  );
  /** By the question's id, once they are known. */
  protected readonly descricoes = computed(() => {
    // `completo` is read again because the signal keeps the last questions until the observable
    // has caught up with the inputs.
    const perguntas = this.completo() && this.perguntas();
    // Until the questions are there the result is falsy, which holds back the whole full layout,
    // answers included. An empty list of questions still gives a Map, which is truthy, so the
    // answers then appear without descriptions.
    return perguntas && new Map(perguntas.map(({ id, descricao }) => [id, descricao]));
  });

  /**
   * Tries a date first, then a plain value, then an address. Zero becomes the text "0", which is
   * truthy and therefore still shown, while a missing value becomes an empty text and is left out.
   */
  protected texto({ tipo, valor }: RespostaInformativo): string {
    const padrao = PADROES_DATA.get(tipo ?? '');
    const data = padrao && this.formatar.formatarData(valor, padrao);
    // When the formatting yields nothing, the value goes on to the steps below and is shown as it
    // was stored.
    if (data) return data;
    // An address comes with its place on the map.
    if (typeof valor !== 'object') return String(valor ?? '');
    // `typeof null` is also "object", so null gets this far; the empty object in its place makes
    // the destructuring work and ends in an empty text.
    const { endereco, pontoReferencia } = (valor ?? {}) as Partial<Endereco>;
    // "Rua A, 10" with the reference "praça" gives "Rua A, 10 (Ponto Ref.: praça)". Filtering
    // first avoids a stray space when one of the two is missing.
    return [endereco, pontoReferencia && `(Ponto Ref.: ${pontoReferencia})`]
      .filter(Boolean)
      .join(' ');
  }
}
