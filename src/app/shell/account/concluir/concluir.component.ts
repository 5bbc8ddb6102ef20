/*
 * Collects the last data of a sign-up, completes it and then makes the new user a client of the
 * current establishment. The steps of `concluir` depend on each other: the evidence of acceptance
 * goes into the action that completes the sign-up, and `tornarCliente` reads from the store the
 * user who is there afterwards. The answers to the establishment's questions are not part of that
 * action; they are written separately in the last step. `dados$` brings the terms and those
 * questions to the template.
 */
import { AsyncPipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonCard } from '@ionic/angular/ion-card';
import { IonCheckbox } from '@ionic/angular/ion-checkbox';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonInput } from '@ionic/angular/ion-input';
import { Store } from '@ngxs/store';
import { combineLatest, firstValueFrom } from 'rxjs';
import { ClientesService } from '../../../clients/clientes.service';
import { UtilsEtapasComponent } from '../../../core/display/utils-etapas.component';
import type { RespostaInformativo } from '../../../core/establishment/servico.model';
import type { Arquivo } from '../../../core/files/arquivo.model';
import type { Imagem } from '../../../core/files/imagem.model';
import { NavCabecalhoComponent } from '../../../core/navigation/nav-cabecalho/nav-cabecalho.component';
import { type DiaMesAno, separarDiaMesAno } from '../../../core/utils/dia-mes-ano';
import { FormCampoDiaMesAnoComponent } from '../../../forms/form-campo-dia-mes-ano/form-campo-dia-mes-ano.component';
import { IMPORTS_FORMULARIO } from '../../../forms/imports-formulario';
import { ArqCampoImagemComponent } from '../../../media/files/arq-campo-imagem/arq-campo-imagem.component';
import { ConfiguracoesService } from '../../../platform/configuracoes.service';
import { CampoInformativosAgendamentoComponent } from '../../../scheduling/widgets/campo-informativos-agendamento/campo-informativos-agendamento.component';
import { ConcluirCadastro } from '../../states/cadastro.actions';
import { CadastroState } from '../../states/cadastro.state';
import { EstabelecimentosState } from '../../states/estabelecimentos.state';
import { registrarAceitacao } from '../aceitacao-termos';
import { perguntasEstabelecimento } from '../perguntas-estabelecimento';
import { TextoTermosComponent } from '../texto-termos/texto-termos.component';

/** Last step of the sign-up. */
@Component({
  selector: 'app-concluir',
  imports: [
    IMPORTS_FORMULARIO,
    ArqCampoImagemComponent,
    AsyncPipe,
    CampoInformativosAgendamentoComponent,
    FormCampoDiaMesAnoComponent,
    IonButton,
    IonCard,
    IonCheckbox,
    IonContent,
    IonFooter,
    IonInput,
    NavCabecalhoComponent,
    TextoTermosComponent,
    UtilsEtapasComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './concluir.component.html',
  styleUrls: ['../account.css', './concluir.component.css'],
})
export class ConcluirComponent {
  private readonly store = inject(Store);
  private readonly clientes = inject(ClientesService);

  /**
   * True from the start of the submission until the sign-up action has ended, well or badly.
   */
  protected readonly enviando = signal(false);

  protected readonly formulario = new FormGroup({
    nome: new FormControl('', Validators.required),
    foto: new FormControl<Imagem | Arquivo | null>(null),
    dataNascimento: new FormControl<DiaMesAno | null>(null, Validators.required),
    informativos: new FormControl<RespostaInformativo[] | null>(null),
    termos: new FormControl(false, Validators.requiredTrue),
  });

  /**
   * Emits only when both sources have delivered, so the template gets terms and questions
   * together. The questions' helper receives the control of the answers itself, not its value.
   */
  protected readonly dados$ = combineLatest({
    termos: inject(ConfiguracoesService).obterConfigTermosUso(),
    perguntas: perguntasEstabelecimento(this.formulario.controls.informativos),
  });

  constructor() {
    // Read once, as a start for the form: later changes in the store do not overwrite what the
    // person types.
    const facebook = this.store.selectSnapshot(CadastroState.facebook);
    if (facebook) {
      // Only the photo's address is known here, so the image is an object with nothing but `url`;
      // without a photo the field stays null.
      const foto = facebook.foto ? ({ url: facebook.foto } as Imagem) : null;
      this.formulario.patchValue({ nome: facebook.nome, foto });
    }
  }

  protected async concluir(): Promise<void> {
    // A second tap during the submission ends here. The flag is set before the first `await`, so
    // two calls cannot both get past this line.
    if (this.enviando()) return;
    this.enviando.set(true);
    try {
      // Read before the waiting starts, so later edits do not reach these three fields. The
      // answers are read only in `tornarCliente`.
      const { nome, foto, dataNascimento } = this.formulario.getRawValue();
      const termosUso = await registrarAceitacao(this.store);
      // The birth date is not sent as one value: the fields that `separarDiaMesAno` returns are
      // spread beside the name and the photo.
      const dados = { nome: nome!, foto, ...separarDiaMesAno(dataNascimento), termosUso };
      await firstValueFrom(this.store.dispatch(new ConcluirCadastro(dados)));
    } finally {
      // Runs after a failure as well, so that the person can try again; the error itself passes on
      // and `tornarCliente` is not reached.
      this.enviando.set(false);
    }
    await this.tornarCliente();
  }

  /** Who signs up on an establishment's pages becomes its client. */
  private async tornarCliente(): Promise<void> {
    // The snapshot has to be taken after the action. If there is still no user, nobody is made a
    // client.
    const usuario = this.store.selectSnapshot(CadastroState.usuario);
    if (!usuario) return;
    const estabelecimento = this.store.selectSnapshot(EstabelecimentosState.estabelecimento);
    const { informativos } = this.formulario.getRawValue();
    // One after the other: if saving the answers fails, `cadastrarCliente` is not called.
    await this.clientes.atualizarCamposCadastroClienteInformativos(usuario.id, informativos);
    await this.clientes.cadastrarCliente(estabelecimento, usuario);
  }
}
