import { Injectable, Injector, inject, type ErrorHandler } from '@angular/core';
import { FN_REPORTAR_ERROS } from '../tokens';

/** Hands errors that nobody caught to the error report. */
@Injectable({ providedIn: 'root' })
export class ErrosService implements ErrorHandler {
  private readonly injector = inject(Injector);
  private reportar?: ((erro: unknown, info?: unknown) => void) | null;

  handleError(erro: unknown): void {
    // Looked up with the first error: whatever provides it may need an error handler itself.
    if (this.reportar === undefined) {
      this.reportar = this.injector.get(FN_REPORTAR_ERROS, null);
    }
    this.reportar?.(erro, { origem: 'ErrosService.handleError' });
  }
}
