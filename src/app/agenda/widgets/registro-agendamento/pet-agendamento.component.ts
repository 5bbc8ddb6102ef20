/*
 * Reads a pet by its id and draws it as a link to its file, with the client's name and nickname
 * below. The id goes from input to stream and the answer back to a signal, so the template follows
 * both.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { switchMap } from 'rxjs';
import type { OpcaoCliente } from '../../../clients/cliente.model';
import { PetshopService } from '../../../clients/petshop.service';
import { NavLinkDirective } from '../../../core/navigation/nav-link.directive';
import { ImagemComponent } from '../../../media/files/imagem/imagem.component';

/** The pet that a booking is for, with its client. What goes in is shown while there is no such pet. */
@Component({
  selector: 'app-pet-agendamento',
  imports: [ImagemComponent, NavLinkDirective],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (registro(); as pet) {
      <button
        type="button"
        class="pessoa"
        [navLink]="'/e/' + estabelecimento() + '/pets/' + pet.id"
      >
        <app-imagem class="avatar" iconePadrao="assets/pets.svg" [imagem]="pet.foto" />
        <span>
          <strong>{{ pet.nome }}</strong>
          <span>{{ cliente()?.label }}</span>
          <span>{{ cliente()?.extras?.apelido }}</span>
        </span>
      </button>
    } @else {
      <ng-content />
    }
  `,
  styleUrl: '../link-cliente.css',
})
export class PetAgendamentoComponent {
  private readonly petshop = inject(PetshopService);

  readonly pet = input.required<string>();
  /**
   * May be missing, in which case the pet is shown without the client's lines.
   */
  readonly cliente = input<OpcaoCliente>();
  readonly estabelecimento = input.required<string>();

  /**
   * `switchMap` drops the read of an earlier id, so its late answer cannot replace the newer pet.
   * The signal starts undefined, which shows the projected content.
   */
  protected readonly registro = toSignal(
    toObservable(this.pet).pipe(switchMap((id) => this.petshop.obterPet(id))),
  );
}
