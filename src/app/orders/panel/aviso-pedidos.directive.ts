import { DestroyRef, Directive, ElementRef, inject, input, type OnInit } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { PedidosService } from '../../restaurant/pedidos.service';

/**
 * A collapsible list whose header blinks, with a beep, while an order waits to be confirmed. It changes a class and
 * nothing else: the orders below are not drawn anew each second.
 */
@Directive({ selector: 'conteudo-accordion[appAvisoPedidos]' })
export class AvisoPedidosDirective implements OnInit {
  readonly appAvisoPedidos = input.required<boolean>();

  private readonly destroyRef = inject(DestroyRef);
  private readonly elemento = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly pedidos = inject(PedidosService);

  ngOnInit(): void {
    if (!this.appAvisoPedidos()) return;
    this.pedidos
      .notificarPedidosAguardandoConfirmacao()
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe((cor) => this.elemento.classList.toggle('alerta', cor === 'secondary'));
  }
}
