/*
 * Connects the section of a client's coming bookings to its template. The client's id becomes an
 * observable that drives the `AgendamentosFuturos` object, which the template reads alongside two
 * permission signals for deleting and for generating in bulk. The class holds no booking data of
 * its own.
 */
import { AsyncPipe, NgTemplateOutlet } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonCheckbox } from '@ionic/angular/ion-checkbox';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { list, refresh, removeCircleOutline, trashOutline } from 'ionicons/icons';
import { UtilsClickDirective } from '../../core/display/utils-click.directive';
import { UtilsFormatarDataPipe } from '../../core/display/utils-formatar-data.pipe';
import { Funcionalidades } from '../../core/enums/estabelecimento';
import { PermissoesProfissional } from '../../core/enums/profissional';
import { ProfissionaisService } from '../../core/establishment/profissionais.service';
import { PermissoesService } from '../../core/identity/permissoes.service';
import { InfoLancamentoComponent } from '../../finance/widgets/info-lancamento.component';
import { ConteudoAccordionComponent } from '../../media/collapsible-list/conteudo-accordion.component';
import { InfoAgendamentosComponent } from '../../scheduling/widgets/info-agendamentos.component';
import { AgendamentosFuturos } from './agendamentos-futuros';

/** A client's bookings of this month and later, by month and by package. */
@Component({
  selector: 'app-secao-agendamentos-futuros',
  imports: [
    AsyncPipe,
    ConteudoAccordionComponent,
    InfoAgendamentosComponent,
    InfoLancamentoComponent,
    IonButton,
    IonCheckbox,
    IonIcon,
    NgTemplateOutlet,
    UtilsClickDirective,
    UtilsFormatarDataPipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './secao-agendamentos-futuros.component.html',
  styleUrl: './secao-agendamentos-futuros.component.css',
})
export class SecaoAgendamentosFuturosComponent {
  /**
   * Has to be declared before `futuros`, because fields are initialised in order and the next one
   * reads this one.
   */
  readonly cliente = input.required<string>();

  /**
   * Created in a field initialiser because toObservable needs an injection context. The object
   * gets a stream and not a fixed id, so it is told when the client changes.
   */
  protected readonly futuros = new AgendamentosFuturos(toObservable(this.cliente));
  /**
   * Undefined until the permission is known, which counts as not allowed in a truth test.
   */
  protected readonly podeExcluir = toSignal(
    inject(ProfissionaisService).possuiPermissao(
      PermissoesProfissional.agendaPodeExcluirAgendamento,
    ),
  );
  /**
   * A feature of the establishment, unlike the permission above, which belongs to the
   * professional.
   */
  protected readonly gerarEmMassa = toSignal(
    inject(PermissoesService).funcionalidadeHabilitada(Funcionalidades.agendamentosGerarEmMassa),
  );

  constructor() {
    // The template lies in its own file and names these icons by string, so a new icon there needs
    // an entry here.
    addIcons({ list, refresh, removeCircleOutline, trashOutline });
  }
}
