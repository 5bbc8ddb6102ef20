import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { personRemove } from 'ionicons/icons';
import { of, switchMap } from 'rxjs';
import { PetshopService } from '../../../clients/petshop.service';
import { UtilsFormatarDataPipe } from '../../../core/display/utils-formatar-data.pipe';
import { NavLinkDirective } from '../../../core/navigation/nav-link.directive';
import { ImagemComponent } from '../../../media/files/imagem/imagem.component';
import type { Agendamento } from '../../../scheduling/agendamento.model';
import { DadosLinhasService } from '../../dados-linhas.service';
import { LinkClienteComponent } from '../link-cliente.component';

/** For whom a booking is: the pet with its client, the client, or a name without a file. */
@Component({
  selector: 'app-cliente-agendamento',
  imports: [
    ImagemComponent,
    IonIcon,
    LinkClienteComponent,
    NavLinkDirective,
    UtilsFormatarDataPipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @let registro = agendamento();
    @let cliente = this.cliente();
    @if (pet(); as pet) {
      <button
        type="button"
        class="pessoa"
        [navLink]="'/e/' + registro.estabelecimento + '/pets/' + pet.id"
      >
        <app-imagem class="avatar" iconePadrao="assets/pets.svg" [imagem]="pet.foto" />
        <span>
          <strong>{{ pet.nome }}</strong>
          <span>{{ cliente?.label }}</span>
          <span>{{ cliente?.extras?.apelido }}</span>
        </span>
      </button>
    } @else if (cliente) {
      <app-link-cliente
        [cliente]="cliente"
        [estabelecimento]="registro.estabelecimento"
        [pendente]="!!dados()?.pendentes?.[cliente.valor]"
        [aniversario]="
          cliente.extras?.diaMesAniversario === (registro.data | utilsFormatarData: 'dd/MM')
        "
      >
        <strong>{{ registro.extras?.nomePessoa }}</strong>
      </app-link-cliente>
    } @else if (registro.cliente; as semCadastro) {
      <div class="pessoa">
        <ion-icon name="person-remove" color="danger" aria-label="Cliente sem cadastro" />
        <strong>{{ semCadastro.nome }}</strong>
      </div>
    }
  `,
  styleUrl: '../link-cliente.css',
})
export class ClienteAgendamentoComponent {
  private readonly petshop = inject(PetshopService);

  readonly agendamento = input.required<Agendamento>();

  protected readonly dados = toSignal(inject(DadosLinhasService).dados$);
  protected readonly cliente = computed(() =>
    this.dados()?.clientes?.get(this.agendamento().usuario ?? ''),
  );
  protected readonly pet = toSignal(
    toObservable(computed(() => this.agendamento().pet)).pipe(
      switchMap((id) => (id ? this.petshop.obterPet(id) : of(null))),
    ),
  );

  constructor() {
    addIcons({ personRemove });
  }
}
