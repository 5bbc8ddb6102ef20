/*
 * Backs a page that shows the installed and the available version with the progress of an update,
 * and that sends a message from a contact form. Versions, progress and user are read from the
 * store as signals. `preencherUsuario` copies the user into the form once the profile has loaded,
 * and again after each message sent. `enviar` sends the form's values behind a loading notice,
 * confirms with an alert and then prepares the form for another message.
 */
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonCard } from '@ionic/angular/ion-card';
import { IonContent } from '@ionic/angular/ion-content';
import { IonInput } from '@ionic/angular/ion-input';
import { IonProgressBar } from '@ionic/angular/ion-progress-bar';
import { Store } from '@ngxs/store';
import { switchMap } from 'rxjs';
import { comLoading } from '../../core/dialogs/com-loading';
import { ModaisService } from '../../core/dialogs/modais.service';
import { EstabelecimentosService } from '../../core/establishment/estabelecimentos.service';
import { FormatarDados } from '../../core/format/formatar-dados';
import { NavCabecalhoComponent } from '../../core/navigation/nav-cabecalho/nav-cabecalho.component';
import { NavLinkDirective } from '../../core/navigation/nav-link.directive';
import { AMBIENTE } from '../../core/tokens';
import { FormCampoTelefoneComponent } from '../../forms/form-campo-telefone/form-campo-telefone.component';
import { FormCampoTextoComponent } from '../../forms/form-campo-texto/form-campo-texto.component';
import { IMPORTS_FORMULARIO } from '../../forms/imports-formulario';
import { CadastroService } from '../../core/identity/cadastro.service';
import { perfilCarregado } from '../account/perfil-carregado';
import { CadastroState } from '../states/cadastro.state';
import { EstabelecimentosState } from '../states/estabelecimentos.state';
import { VersaoAplicativoState } from '../states/versao-aplicativo.state';

/** Which version runs, and a way to write to the people behind the app. */
@Component({
  selector: 'app-sobre-aplicativo',
  imports: [
    IMPORTS_FORMULARIO,
    FormCampoTelefoneComponent,
    FormCampoTextoComponent,
    IonButton,
    IonCard,
    IonContent,
    IonInput,
    IonProgressBar,
    NavCabecalhoComponent,
    NavLinkDirective,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './sobre-aplicativo.component.html',
  styleUrls: ['../account/account.css', './sobre-aplicativo.component.css'],
})
export class SobreAplicativoComponent {
  private readonly store = inject(Store);
  private readonly cadastro = inject(CadastroService);
  private readonly estabelecimentos = inject(EstabelecimentosService);
  private readonly formatar = inject(FormatarDados);
  private readonly modais = inject(ModaisService);
  private readonly comLoading = comLoading();

  protected readonly empresa = inject(AMBIENTE).empresa;
  protected readonly usuario = this.store.selectSignal(CadastroState.usuario);
  protected readonly versaoInstalada = this.store.selectSignal(
    VersaoAplicativoState.versaoInstalada,
  );
  protected readonly versaoDisponivel = this.store.selectSignal(
    VersaoAplicativoState.versaoDisponivel,
  );
  private readonly percentual = this.store.selectSignal(
    VersaoAplicativoState.percentualAtualizacao,
  );
  /**
   * Turns a percentage into the fractions from 0 to 1 that `ion-progress-bar` expects, with the
   * buffer 0.2 ahead but never past the end: 50 gives 0.5 and 0.7, 90 gives 0.9 and 1. Null is
   * passed on as null, so that it can be told from a progress of 0.
   */
  protected readonly progresso = computed(() => {
    const percentual = this.percentual();
    return percentual === null
      ? null
      : { percentual: percentual / 100, buffer: Math.min(percentual / 100 + 0.2, 1) };
  });
  /**
   * On a change of establishment `switchMap` lets go of the previous one, so a late answer for it
   * cannot replace the current one.
   */
  protected readonly estabelecimento = toSignal(
    this.store
      .select(EstabelecimentosState.estabelecimento)
      .pipe(switchMap((id) => this.estabelecimentos.obterEstabelecimento(id))),
  );

  /**
   * `nonNullable` makes `reset()` return to empty texts instead of null. `usuario` is the one
   * field without a validator, because somebody who is not signed in has no id to give.
   */
  protected readonly formulario = new FormGroup({
    usuario: new FormControl('', { nonNullable: true }),
    nome: new FormControl('', { nonNullable: true, validators: Validators.required }),
    telefone: new FormControl('', { nonNullable: true, validators: Validators.required }),
    mensagem: new FormControl('', { nonNullable: true, validators: Validators.required }),
  });

  constructor() {
    // The profile may arrive after the page has opened, so the form is filled on this signal and
    // not directly in the constructor.
    perfilCarregado()
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.preencherUsuario());
  }

  protected async enviar(): Promise<void> {
    // Taken once, before the waiting starts: the alert then names the phone number that was really
    // sent, even if the form has changed meanwhile.
    const mensagem = this.formulario.getRawValue();
    const enviada = await this.comLoading('Enviando mensagem...', () =>
      this.cadastro.enviarMensagemAplicativo(mensagem),
    );
    // Leaves the form as it was typed, so that the person can try again without writing everything
    // anew.
    if (!enviada) return;

    const telefone = this.formatar.formatarInformacao('celular', mensagem.telefone);
    await this.modais.alerta(
      `A sua mensagem foi enviada para o nosso e-mail: ${this.empresa?.email ?? ''}, ` +
        `caso necessário, entraremos em contato com você através do seu telefone '${telefone}', ` +
        'desde já agradecemos por entrar em contato.',
      'Obrigado',
    );
    // The order matters: the reset empties every field and clears the touched state, then the
    // person's own data is put back. For a signed-in person only the message stays empty.
    this.formulario.reset();
    this.preencherUsuario();
  }

  private preencherUsuario(): void {
    const usuario = this.usuario();
    // Without a signed-in person, whatever was typed by hand stays in place.
    if (!usuario?.id) return;
    const { id, nome, telefone } = usuario;
    // `patchValue` touches only the fields named here, so a message already begun is kept. A
    // missing phone becomes an empty text because the control does not take null.
    this.formulario.patchValue({ usuario: id, nome, telefone: telefone ?? '' });
  }
}
