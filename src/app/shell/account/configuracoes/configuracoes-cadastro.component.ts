/*
 * Shows the signed-in person's profile in a form and writes the changes back. `dados$` brings
 * together what is loaded: the profile, the pinned establishment and the questions of the current
 * one, and on the way it puts answers known from the client's file into the form. `salvar` hands
 * its work to the inherited `salvarRegistro`: the profile goes to the store first, then the
 * answers go to the client's records. The birthday is a single value in the form and separate
 * fields in the profile, so it is joined on loading and split on saving.
 */
import { AsyncPipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonCard } from '@ionic/angular/ion-card';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonInput } from '@ionic/angular/ion-input';
import { combineLatest, firstValueFrom, map, switchMap } from 'rxjs';
import { ClientesService } from '../../../clients/clientes.service';
import { UtilsClickDirective } from '../../../core/display/utils-click.directive';
import type { RespostaInformativo } from '../../../core/establishment/servico.model';
import type { Arquivo } from '../../../core/files/arquivo.model';
import type { Imagem } from '../../../core/files/imagem.model';
import type { CadastroEditado } from '../../../core/identity/cadastro.model';
import { PermissoesService } from '../../../core/identity/permissoes.service';
import type { Endereco } from '../../../core/location/endereco.model';
import { NavCabecalhoComponent } from '../../../core/navigation/nav-cabecalho/nav-cabecalho.component';
import { NavLinkDirective } from '../../../core/navigation/nav-link.directive';
import { NavegarParaTelaInicial } from '../../../core/navigation/navegacao.actions';
import {
  type Aniversario,
  type DiaMesAno,
  juntarDiaMesAno,
  separarDiaMesAno,
} from '../../../core/utils/dia-mes-ano';
import { FormUtils } from '../../../core/utils/form-utils';
import { abrirCartoes } from '../../../finance/modals';
import { FormCampoDiaMesAnoComponent } from '../../../forms/form-campo-dia-mes-ano/form-campo-dia-mes-ano.component';
import { FormCampoTelefoneComponent } from '../../../forms/form-campo-telefone/form-campo-telefone.component';
import { IMPORTS_FORMULARIO } from '../../../forms/imports-formulario';
import { TelaEdicao } from '../../../forms/tela-edicao';
import { ArqCampoImagemComponent } from '../../../media/files/arq-campo-imagem/arq-campo-imagem.component';
import { GeoCampoEnderecoComponent } from '../../../media/maps/geo-campo-endereco/geo-campo-endereco.component';
import { CampoInformativosAgendamentoComponent } from '../../../scheduling/widgets/campo-informativos-agendamento/campo-informativos-agendamento.component';
import { AtualizarCadastro } from '../../states/cadastro.actions';
import { CadastroState } from '../../states/cadastro.state';
import { SetarEstabelecimentoTarvo } from '../../states/estabelecimentos.actions';
import { EstabelecimentosState } from '../../states/estabelecimentos.state';
import { perguntasEstabelecimento } from '../perguntas-estabelecimento';
import { completarRespostas } from '../perguntas.rules';

/** A profile as its form has it. */
interface Perfil extends Omit<CadastroEditado, keyof Aniversario> {
  /**
   * Stands in for the keys of `Aniversario`, which `Omit` takes out, so a profile cannot hold the
   * date in both shapes.
   */
  dataNascimento: DiaMesAno | null;
}

/** The signed-in person's own profile. */
@Component({
  selector: 'app-configuracoes',
  imports: [
    IMPORTS_FORMULARIO,
    ArqCampoImagemComponent,
    AsyncPipe,
    CampoInformativosAgendamentoComponent,
    FormCampoDiaMesAnoComponent,
    FormCampoTelefoneComponent,
    GeoCampoEnderecoComponent,
    IonButton,
    IonCard,
    IonContent,
    IonFooter,
    IonInput,
    NavCabecalhoComponent,
    NavLinkDirective,
    UtilsClickDirective,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './configuracoes-cadastro.component.html',
  styleUrl: '../account.css',
})
export class ConfiguracoesCadastroComponent extends TelaEdicao<Perfil> {
  private readonly clientes = inject(ClientesService);

  /**
   * Angular leaves a disabled control such as `telefone` out of `value`, though not out of
   * `getRawValue()`. `informativos` has no validator here: `perguntasEstabelecimento` sets one as
   * soon as it knows the questions.
   */
  readonly formulario = new FormGroup({
    id: new FormControl('', { nonNullable: true }),
    nome: new FormControl('', { nonNullable: true, validators: Validators.required }),
    // The number is that of the sign-in.
    telefone: new FormControl<string | null>({ value: null, disabled: true }),
    dataNascimento: new FormControl<DiaMesAno | null>(null, Validators.required),
    foto: new FormControl<Imagem | Arquivo | null>(null),
    localizacao: new FormControl<Endereco | null>(null),
    informativos: new FormControl<RespostaInformativo[] | null>(null),
  });

  /**
   * Read once, while the screen is created, so a profile must be in the state by then. It has to
   * stand above `dados$`, whose initializer passes it to `ler`.
   */
  private readonly usuario = this.store.selectSnapshot(CadastroState.usuario)!.id;
  /**
   * When the permissions change, `switchMap` drops the lookup under way, so a late answer for the
   * earlier user cannot arrive after the new one. `dados$` uses this field in its initializer, so
   * it must stay above it.
   */
  private readonly cliente$ = inject(PermissoesService).permissoes$.pipe(
    switchMap((permissoes) => this.clientes.obterCliente(permissoes?.usuario)),
  );

  /**
   * Built in a field initializer because `inject` and `perguntasEstabelecimento` work only while
   * the component is created. A missing profile passes through `lido &&` as it is and never
   * reaches `juntarDiaMesAno`.
   */
  protected readonly dados$ = inject(FormUtils).combineLatestObj({
    fixado: this.store.select(EstabelecimentosState.estabelecimentoTarvo),
    usuario: this.ler(this.usuario, () =>
      this.store
        .select(CadastroState.usuario)
        .pipe(map((lido) => lido && { ...lido, dataNascimento: juntarDiaMesAno(lido) })),
    ),
    perguntas: combineLatest([
      perguntasEstabelecimento(this.formulario.controls.informativos),
      this.cliente$,
    ]).pipe(
      map(([perguntas, cliente]) => {
        // Not those of the form, which may come from the file as it was before.
        const dadas = this.guardado()?.informativos;
        // With a question tied to `cpf` and '1' in the client's file, the result holds '1' if
        // nothing was given, but a given '2' stays '2'. Questions are null when the establishment
        // asks nothing, hence the empty list.
        const respostas = completarRespostas(perguntas ?? [], cliente, dadas);
        // Null means that the file adds nothing, and the form is then left alone. This runs after
        // the `tap` in `perguntasEstabelecimento`, which has by then set the validator or emptied
        // the control.
        if (respostas) this.completar({ informativos: respostas });
        return perguntas;
      }),
    ),
  });

  /**
   * The key `informativos` is left out altogether when its value is null, instead of being passed
   * on as null. An empty list counts as a value and stays.
   */
  protected override registro(): Perfil {
    const { informativos, ...campos } = super.registro();
    // Where nobody asks, the answers given elsewhere stay.
    return { ...campos, ...(informativos && { informativos }) };
  }

  protected salvar(): Promise<boolean> {
    // Read before the save begins, so that the callback passes on the answers as they were then,
    // whatever happens to `guardado()` meanwhile.
    const antigas = this.guardado()?.informativos;
    return this.salvarRegistro(async ({ dataNascimento, ...alteracoes }) => {
      // Undefined means that the date is not among the changes: the result is false, and spreading
      // false below adds no fields. A null date is still a change and goes through
      // `separarDiaMesAno`.
      const aniversario = dataNascimento !== undefined && separarDiaMesAno(dataNascimento);
      const cadastro = { ...alteracoes, ...aniversario };
      // Awaited before the answers are written: if the action fails, the promise rejects and the
      // client's records are not touched.
      await firstValueFrom(this.store.dispatch(new AtualizarCadastro(cadastro)));
      await this.clientes.atualizarCamposCadastroClienteInformativos(
        this.usuario,
        alteracoes.informativos,
        antigas,
      );
      // Reached only when both writes have gone through.
      return true;
    });
  }

  protected override sair(): void {
    this.store.dispatch(new NavegarParaTelaInicial());
  }

  /**
   * The bare name inside is the imported function, since a method is reached only through `this`;
   * there is no recursion. `void` marks that nobody waits for the dialog.
   */
  protected abrirCartoes(): void {
    void abrirCartoes(this.modais);
  }

  protected verTodos(): void {
    this.store.dispatch(new SetarEstabelecimentoTarvo(null));
  }
}
