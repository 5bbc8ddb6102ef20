/*
 * Asks which pet and which person a booking is for. The pet goes straight into the form group,
 * while the choice between oneself and another person lives in a control of its own. A change of
 * that control passes the group and a boolean to criarCamposParaTerceiros, and the name field is
 * shown while extras contains nomePessoa.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonInput } from '@ionic/angular/ion-input';
import { addIcons } from 'ionicons';
import { paw } from 'ionicons/icons';
import { NavLinkDirective } from '../../core/navigation/nav-link.directive';
import type { Opcao } from '../../core/utils/opcao.model';
import { converterOptionValor } from '../../core/utils/opcoes';
import { FormCampoFormularioDirective } from '../../forms/form-campo-formulario.directive';
import { FormCampoMarcarComponent } from '../../forms/form-campo-marcar/form-campo-marcar.component';
import { FormCampoSegmentosComponent } from '../../forms/form-campo-segmentos/form-campo-segmentos.component';
import { FormLinhaComponent } from '../../forms/form-linha/form-linha.component';
import type { VisaoAgendeAgora } from './dados-agende-agora';
import { criarCamposParaTerceiros } from './formulario-solicitacao';
import type { FormularioSolicitacao } from './solicitacao-agendamento.model';

/** For whom the booking is: which pet, and which person. */
@Component({
  selector: 'app-secao-para-quem',
  imports: [
    FormCampoFormularioDirective,
    FormCampoMarcarComponent,
    FormCampoSegmentosComponent,
    FormLinhaComponent,
    IonButton,
    IonInput,
    NavLinkDirective,
    ReactiveFormsModule,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  styleUrl: './secoes.css',
  template: `
    <ng-container [formGroup]="formulario()">
      @if (dados().pets; as pets) {
        <form-linha rotulo="Meus Pets">
          @if (!dados().escolhas?.pet) {
            <small formLinhaExtra>(Selecione um)</small>
          }
          @if (!pets.length) {
            <ion-button
              expand="block"
              fill="outline"
              [navLink]="'/e/' + dados().estabelecimento?.id + '/pets/adicionar'"
            >
              Cadastre seu(s) Pet(s)
            </ion-button>
          }
          <form-campo-marcar
            formControlName="pet"
            formCampoFormulario
            marcarPrimeiro
            iconeAvatarPadrao="paw"
            [opcoes]="pets"
          />
        </form-linha>
      }
      @if (dados().paraTerceiros) {
        <form-campo-segmentos [formControl]="paraQuem" [opcoes]="opcoesParaQuem" />
        @if (formulario().controls.extras.contains('nomePessoa')) {
          <form-linha formGroupName="extras" rotulo="Nome pessoa / dependente">
            <ion-input
              formControlName="nomePessoa"
              formCampoFormulario
              autocapitalize="words"
              clearInput
            />
          </form-linha>
        }
      }
    </ng-container>
  `,
})
export class SecaoParaQuemComponent {
  /**
   * Besides binding to this group, the section hands it on to be changed when the person switches,
   * so the caller's own group is affected.
   */
  readonly formulario = input.required<FormularioSolicitacao>();
  /**
   * Null pets hide the whole row. An empty list keeps it, with a button for adding a pet above a
   * field without options.
   */
  readonly dados = input.required<VisaoAgendeAgora>();

  /**
   * The values are real booleans, and the first one equals the initial value of paraQuem, so "Para
   * mim" matches the starting state.
   */
  protected readonly opcoesParaQuem: Opcao<boolean>[] = [
    { valor: false, label: 'Para mim' },
    { valor: true, label: 'Para outra pessoa / dependente' },
  ];
  /**
   * Not part of formulario: its value does not appear in the form's value, and a reset of the form
   * leaves it alone. The type leaves open what the segments write, hence the conversion before the
   * comparison with true.
   */
  protected readonly paraQuem = new FormControl<unknown>(false);

  constructor() {
    // The template names the icon by the string "paw", which can be found only after it has been
    // registered.
    addIcons({ paw });
    // This has to be set up in the constructor, because takeUntilDestroyed without an argument
    // needs the injection context. The required input is read inside the callback, as it has no
    // value yet while the constructor runs. The initial false is not emitted, so nothing is called
    // until the first change.
    this.paraQuem.valueChanges
      .pipe(takeUntilDestroyed())
      .subscribe((quem) =>
        criarCamposParaTerceiros(this.formulario(), converterOptionValor(quem) === true),
      );
  }
}
