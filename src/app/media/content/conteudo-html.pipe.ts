import { inject, Pipe, type PipeTransform } from '@angular/core';
import { DomSanitizer, type SafeHtml } from '@angular/platform-browser';
import type { BlocoConteudo } from '../../core/content/bloco-conteudo.model';
import { limparHtml } from '../../core/format/html';

/** Kept HTML, or a block of it, cleaned for display: `[innerHTML]="texto | conteudoHtml | async"`. */
@Pipe({ name: 'conteudoHtml' })
export class ConteudoHtmlPipe implements PipeTransform {
  private readonly sanitizer = inject(DomSanitizer);

  async transform(conteudo: string | BlocoConteudo | null | undefined): Promise<SafeHtml | null> {
    const html = typeof conteudo === 'string' ? conteudo : conteudo?.html;
    // The framework's own cleaning would take away the styles that ours allows.
    return html ? this.sanitizer.bypassSecurityTrustHtml(await limparHtml(html)) : null;
  }
}
