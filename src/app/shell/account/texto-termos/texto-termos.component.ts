import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { DomSanitizer } from '@angular/platform-browser';
import { switchMap } from 'rxjs';
import { limparHtml } from '../../../core/format/html';
import type { TermosUso } from '../../../platform/termos-uso.model';

/** The platform's terms, in a box that scrolls. */
@Component({
  selector: 'app-texto-termos',
  changeDetection: ChangeDetectionStrategy.OnPush,
  host: { role: 'region', tabindex: '0', 'aria-label': 'Termos de uso' },
  template: `<div [innerHTML]="html()"></div>`,
  styles: `
    :host {
      display: block;
      overflow: auto;
      padding: 0 14px;
      background: var(--ion-item-background);
      border: 1px solid var(--ion-border-color);
      border-radius: var(--raio);
      font-size: 0.9375rem;
    }
  `,
})
export class TextoTermosComponent {
  readonly termos = input.required<TermosUso>();

  private readonly sanitizer = inject(DomSanitizer);

  protected readonly html = toSignal(
    toObservable(this.termos).pipe(
      switchMap(async ({ texto }) => {
        const html = typeof texto === 'string' ? texto : texto?.html;
        return this.sanitizer.bypassSecurityTrustHtml(await limparHtml(html));
      }),
    ),
  );
}
