import { Directive, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { debounceTime, filter, Subject } from 'rxjs';
import { ModaisService } from '../../core/dialogs/modais.service';
import type { Localizacao } from '../../core/location/endereco.model';
import { ValueControl } from '../../forms/value-control';
import { GoogleMapsService } from './google-maps.service';

const PAUSA = 50;

/** What the address and the position field share: a point, picked on a map, and one report for a burst of changes. */
@Directive()
export abstract class CampoComMapa<T> extends ValueControl<T> {
  protected readonly modais = inject(ModaisService);
  protected readonly semMapas = !inject(GoogleMapsService).configurado;

  protected readonly ponto = signal<Localizacao | null>(null);
  private readonly alteracoes$ = new Subject<boolean>();

  constructor() {
    super();
    this.alteracoes$
      .pipe(debounceTime(PAUSA), filter(Boolean), takeUntilDestroyed())
      .subscribe(() => this.salvarAlteracoes());
  }

  /** Reports to the form what the inputs hold now, if it is something new. */
  protected abstract salvarAlteracoes(): void;

  protected alterar(): void {
    this.alteracoes$.next(true);
  }

  override writeValue(valor: unknown): void {
    // What the form writes replaces a change that it has not been told yet.
    this.alteracoes$.next(false);
    super.writeValue(valor);
  }

  protected marcar(ponto: Localizacao | null): void {
    this.anunciarResultado();
    this.ponto.set(ponto);
    this.alterar();
  }

  protected readonly abrirModalMapa = async (): Promise<void> => {
    if (this.desabilitado()) return;
    const { role, data } = await this.modais.abrirModal<Localizacao | null>(
      () =>
        import('./geo-mapa/geo-modal-campo-endereco.component').then(
          (m) => m.GeoModalCampoEnderecoComponent,
        ),
      { localizacao: this.ponto() },
    );
    if (role === 'salvar') this.marcar(data ?? null);
  };
}
