/*
 * Shows one assessment, looked up by the client and its own id. A template supplied as tplInfo
 * takes over the display; without one, the date and the diagnosis appear. Nothing is rendered
 * while there is no record.
 */
import { NgTemplateOutlet } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { startWith, switchMap } from 'rxjs';
import { InfoCard } from '../../core/display/info-card';
import { UtilsFormatarDataPipe } from '../../core/display/utils-formatar-data.pipe';
import { ClientesService } from '../clientes.service';

@Component({
  selector: 'app-info-avaliacao',
  imports: [NgTemplateOutlet, UtilsFormatarDataPipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (dados(); as avaliacao) {
      @if (tplInfo(); as tplInfo) {
        <ng-container *ngTemplateOutlet="tplInfo; context: { avaliacao }" />
      } @else {
        {{ avaliacao.dataAvaliacao | utilsFormatarData: 'dd/MM/yyyy HH:mm' }}<br />
        {{ avaliacao.diagnostico }}
      }
    }
  `,
  styles: `
    :host {
      display: block;
      break-inside: avoid;
    }
  `,
})
export class InfoAvaliacaoComponent extends InfoCard {
  readonly cliente = input<string | null>();
  readonly avaliacao = input<string | null>();

  private readonly clientes = inject(ClientesService);
  /**
   * toObservable needs an injection context, so it is called here and not inside the callback
   * below.
   */
  private readonly cliente$ = toObservable(this.cliente);
  /**
   * When the client changes, switchMap drops the earlier read and startWith(null) empties the card
   * until the new one answers.
   */
  protected readonly dados = this.registro(this.avaliacao, (id) =>
    this.cliente$.pipe(
      switchMap((cliente) =>
        this.clientes.obterAvaliacaoCliente(cliente, id).pipe(startWith(null)),
      ),
    ),
  );
}
