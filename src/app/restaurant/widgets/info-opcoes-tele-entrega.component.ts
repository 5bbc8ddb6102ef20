/*
 * Shows the labels of delivery options. The inherited entreOpcoes receives the chosen strings and
 * the options of TeleEntregasService, and its result goes to the template in tplInfo or, without
 * one, is joined after the label.
 */
import { NgTemplateOutlet } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { InfoCard } from '../../core/display/info-card';
import type { Opcao } from '../../core/utils/opcao.model';
import { TeleEntregasService } from '../tele-entregas.service';

@Component({
  selector: 'app-info-opcoes-tele-entrega',
  imports: [NgTemplateOutlet],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (dados(); as opcoes) {
      @if (tplInfo(); as tplInfo) {
        <ng-container *ngTemplateOutlet="tplInfo; context: { opcoes }" />
      } @else {
        @if (label()) {
          <strong>{{ label() }}</strong>&ngsp;
        }
        <span>{{ nomes(opcoes) }}</span>
      }
    }
  `,
})
export class InfoOpcoesTeleEntregaComponent extends InfoCard {
  readonly opcoes = input<string[] | null>();
  readonly label = input('Opções p/ Entrega:');

  /**
   * The options are requested once, when the component is created, since inject works in a field
   * initialiser but not in a later callback.
   */
  protected readonly dados = this.entreOpcoes(
    this.opcoes,
    inject(TeleEntregasService).obterOpcoesTeleEntregas(),
  );

  protected nomes(opcoes: (Opcao | undefined)[]): string {
    return opcoes.map((opcao) => opcao?.label ?? '').join(' & ');
  }
}
