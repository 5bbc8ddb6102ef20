/*
 * Chooses whom the row of a booking shows. The block for the person is written once as a template
 * and placed either inside the pet's component, which shows it while it has no pet, or alone when
 * the booking names no pet. That block prefers the client found in the shared row data and falls
 * back to the name kept in the booking itself. With neither, it stays empty.
 */
import { NgTemplateOutlet } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { personRemove } from 'ionicons/icons';
import { diaMes } from '../../../core/format/dates';
import type { Agendamento } from '../../../scheduling/agendamento.model';
import { DadosLinhasService } from '../../dados-linhas.service';
import { LinkClienteComponent } from '../link-cliente.component';
import { PetAgendamentoComponent } from './pet-agendamento.component';

// Marks a person who has no file.
addIcons({ personRemove });

/** For whom a booking is: the pet with its client, the client, or a name without a file. */
@Component({
  selector: 'app-cliente-agendamento',
  imports: [IonIcon, LinkClienteComponent, NgTemplateOutlet, PetAgendamentoComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @let registro = agendamento();
    <ng-template #pessoa>
      @if (cliente(); as cliente) {
        <app-link-cliente
          [cliente]="cliente"
          [estabelecimento]="registro.estabelecimento"
          [pendente]="!!dados()?.pendentes?.[cliente.valor]"
          [aniversario]="aniversario()"
        >
          <strong>{{ registro.extras?.nomePessoa }}</strong>
          <span>{{ registro.cliente?.pet }}</span>
        </app-link-cliente>
      } @else if (registro.cliente; as semCadastro) {
        <div class="pessoa">
          <ion-icon name="person-remove" color="danger" aria-label="Cliente sem cadastro" />
          <span>
            <strong>{{ semCadastro.nome }}</strong>
            <span>{{ semCadastro.pet }}</span>
          </span>
        </div>
      }
    </ng-template>
    @if (registro.pet; as pet) {
      <app-pet-agendamento
        [pet]="pet"
        [cliente]="cliente()"
        [estabelecimento]="registro.estabelecimento"
      >
        <ng-container [ngTemplateOutlet]="pessoa" />
      </app-pet-agendamento>
    } @else {
      <ng-container [ngTemplateOutlet]="pessoa" />
    }
  `,
  styleUrl: '../link-cliente.css',
})
export class ClienteAgendamentoComponent {
  readonly agendamento = input.required<Agendamento>();

  /**
   * Until this arrives no client is found, so a booking that carries its own `cliente` shows that
   * name first.
   */
  protected readonly dados = toSignal(inject(DadosLinhasService).dados$);
  protected readonly cliente = computed(() =>
    this.dados()?.clientes?.get(this.agendamento().usuario ?? ''),
  );
  /**
   * Compares with the day of the booking and not with today: a client born on 14 January is marked
   * on a booking for 2027-01-14 whenever the row is looked at.
   */
  protected readonly aniversario = computed(
    () => this.cliente()?.extras?.diaMesAniversario === diaMes(this.agendamento().data),
  );
}
