import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { formatarMensagens } from './formatar-mensagens.rules';

/** A text that somebody wrote, with its line breaks; the addresses in it open outside the app. */
@Component({
  selector: 'app-exibir-texto-links',
  changeDetection: ChangeDetectionStrategy.OnPush,
  // Blanks between the tags would be shown.
  template: `@for (trecho of lista(); track $index) {
    @if (trecho.tipo === 'link') {
      <a [href]="trecho.url" target="_system" rel="noopener">{{ trecho.url }}</a>
    } @else {
      <span>{{ trecho.texto }}</span>
    }
  }`,
  styles: `
    :host {
      white-space: pre-line;
      overflow-wrap: anywhere;
    }
  `,
})
export class ExibirTextoLinksComponent {
  readonly texto = input<string | null>();

  protected readonly lista = computed(() => formatarMensagens(this.texto()));
}
