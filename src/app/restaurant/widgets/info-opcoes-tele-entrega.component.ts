import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { InfoCard } from '../../core/display/info-card';
import type { Opcao } from '../../core/utils/opcao.model';
import { TeleEntregasService } from '../tele-entregas.service';

/** The delivery options that something holds for. */
@Component({
  selector: 'app-info-opcoes-tele-entrega',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (dados(); as opcoes) {
      <strong>Opções p/ Entrega:</strong> {{ nomes(opcoes) }}
    }
  `,
})
export class InfoOpcoesTeleEntregaComponent extends InfoCard {
  readonly opcoes = input<string[] | null>();

  protected readonly dados = this.entreOpcoes(
    this.opcoes,
    inject(TeleEntregasService).obterOpcoesTeleEntregas(),
  );

  protected nomes(opcoes: (Opcao | undefined)[]): string {
    return opcoes.map((opcao) => opcao?.label ?? '').join(' & ');
  }
}
