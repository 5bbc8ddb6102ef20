/*
 * Edits a client's file for the staff, on top of a base screen that reads, tracks and saves the
 * form. The stored file is read into the form with its birthday joined into one value, and that
 * value is split again when the changes are collected for saving. A new client is first looked up
 * by phone, so that an existing file isn't written over. For a stored client the phone is locked
 * and goes through a dialog of its own, after which the resulting file is opened.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { callOutline, createOutline } from 'ionicons/icons';
import { filter, firstValueFrom, map, switchMap, tap } from 'rxjs';
import {
  OpcoesEstadoCivil,
  OpcoesSexo,
  type EstadoCivil,
  type Sexo,
} from '../../core/enums/cliente';
import { MostrarBotaoAgendeAgora } from '../../core/enums/estabelecimento';
import { OpcoesSimNao } from '../../core/enums/geral';
import { PermissoesProfissional } from '../../core/enums/profissional';
import { EstabelecimentosService } from '../../core/establishment/estabelecimentos.service';
import { ProfissionaisService } from '../../core/establishment/profissionais.service';
import type { Imagem } from '../../core/files/imagem.model';
import { FormatarDados } from '../../core/format/formatar-dados';
import type { Endereco } from '../../core/location/endereco.model';
import { NavegarPara } from '../../core/navigation/navegacao.actions';
import { juntarDiaMesAno, separarDiaMesAno, type DiaMesAno } from '../../core/utils/dia-mes-ano';
import { mudanca } from '../../core/utils/mudanca';
import { escolha } from '../../forms/escolha';
import { FormCampoDiaMesAnoComponent } from '../../forms/form-campo-dia-mes-ano/form-campo-dia-mes-ano.component';
import { FormCampoMarcarComponent } from '../../forms/form-campo-marcar/form-campo-marcar.component';
import { FormCampoRadioComponent } from '../../forms/form-campo-radio/form-campo-radio.component';
import { FormCampoTelefoneComponent } from '../../forms/form-campo-telefone/form-campo-telefone.component';
import { FormCampoTextoComponent } from '../../forms/form-campo-texto/form-campo-texto.component';
import { FormMascaraDirective } from '../../forms/form-mascara.directive';
import { IMPORTS_EDICAO } from '../../forms/imports-formulario';
import { TelaEdicao } from '../../forms/tela-edicao';
import { Validadores } from '../../forms/validadores';
import { ArqCampoImagemComponent } from '../../media/files/arq-campo-imagem/arq-campo-imagem.component';
import { GeoCampoEnderecoComponent } from '../../media/maps/geo-campo-endereco/geo-campo-endereco.component';
import type { Cliente } from '../cliente.model';
import { textoIdade, type TrocaTelefone } from '../cliente.rules';
import { ClientesService } from '../clientes.service';

/**
 * Starts at null, so an untouched field differs from one holding empty text. The parameter's type
 * is borrowed from the CPF validator, and other validators of the same shape fit too.
 */
const texto = (validador?: (typeof Validadores)['cpf']) =>
  new FormControl<string | null>(null, validador);

const NAO_SALVO =
  'As alterações deste cadastro ainda não foram salvas, e serão perdidas ao atualizar o telefone. Deseja continuar?';

/** A client's file, with the birthday as it is typed. */
type ClienteEditado = Cliente & { dataNascimento?: DiaMesAno | null };

/** The staff's form for a new or a stored client. Its phone is part of who a client is, and changes on its own. */
@Component({
  selector: 'app-formulario',
  imports: [
    ArqCampoImagemComponent,
    FormCampoDiaMesAnoComponent,
    FormCampoMarcarComponent,
    FormCampoRadioComponent,
    FormCampoTelefoneComponent,
    FormCampoTextoComponent,
    FormMascaraDirective,
    GeoCampoEnderecoComponent,
    IMPORTS_EDICAO,
    IonIcon,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './formulario-cliente.component.html',
  // The field above keeps a line free for its error.
  styles: `
    .telefone {
      margin: 0 0 var(--espaco);
    }
  `,
})
export class FormularioClienteComponent extends TelaEdicao<ClienteEditado> {
  private readonly clientes = inject(ClientesService);
  private readonly estabelecimentos = inject(EstabelecimentosService);
  private readonly formatar = inject(FormatarDados);

  /**
   * Kept as a field of its own because `bloqueado` listens to the switch and changes the rules of
   * the message. The same instance is nested in the form below, so its values are part of the
   * file.
   */
  private readonly bloqueio = new FormGroup({ ativo: escolha<boolean>(false), mensagem: texto() });
  /**
   * Only the name is required from the start. The phone is open for a new client and gets locked
   * once a stored file has been read; the photo control begins disabled.
   */
  readonly formulario = new FormGroup({
    foto: new FormControl<Imagem | null>({ value: null, disabled: true }),
    nome: new FormControl<string | null>(null, Validators.required),
    telefone: texto(),
    dataNascimento: new FormControl<DiaMesAno | null>(null),
    apelido: texto(),
    email: texto(),
    telefone2: texto(Validadores.telefone),
    estadoCivil: escolha<EstadoCivil>(),
    sexo: escolha<Sexo>(),
    profissao: texto(),
    cpf: texto(Validadores.cpf),
    rg: texto(),
    cnpj: texto(Validadores.cnpj),
    endereco: texto(),
    numero: texto(),
    complemento: texto(),
    bairro: texto(),
    cep: texto(),
    cidade: texto(),
    localizacao: new FormControl<Endereco | null>(null),
    permiteAgendar: escolha<boolean>(),
    bloqueio: this.bloqueio,
  });

  protected readonly opcoesEstadoCivil = OpcoesEstadoCivil;
  protected readonly opcoesSexo = OpcoesSexo;
  protected readonly opcoesSimNao = OpcoesSimNao;

  /** As last read: whoever got no answer about a new phone asks again, though the file has moved. */
  protected readonly cliente = toSignal(
    this.lerRegistro('cliente', (id) =>
      this.clientes
        .obterCliente(id)
        .pipe(
          map((cliente) => cliente && { ...cliente, dataNascimento: juntarDiaMesAno(cliente) }),
        ),
    ).pipe(
      tap((cliente) => {
        // Runs on every read, ahead of the filter that keeps a null file from replacing the last
        // one. Both locks use `emitEvent: false`, so disabling a control isn't announced as a
        // value change.
        const { nome, telefone } = this.formulario.controls;
        // A stored client's phone is changed through `atualizarTelefone`, never by the ordinary
        // save.
        if (cliente) telefone.disable({ emitEvent: false });
        // The name comes from the person's own account.
        if (cliente?.dataUltimoAcesso) nome.disable({ emitEvent: false });
      }),
      filter((cliente) => cliente !== null),
    ),
  );
  /**
   * Follows the birthday control itself, so the age shown belongs to the typed date and not to the
   * stored one.
   */
  protected readonly idade = toSignal(
    mudanca<DiaMesAno | null>(this.formulario.controls.dataNascimento, true).pipe(
      map((data) => textoIdade(data, (dia) => this.formatar.calcularIdade(dia))),
    ),
  );
  /**
   * Besides giving the template its flag, this keeps the block's rule up to date. toSignal
   * subscribes at once, so the rule works even if nobody reads the signal.
   */
  protected readonly bloqueado = toSignal(
    mudanca<boolean | null>(this.bloqueio.controls.ativo, true, true).pipe(
      tap((ativo) => {
        const { mensagem } = this.bloqueio.controls;
        // The message is required only while the block is on. With the block off the validator is
        // removed, otherwise an empty message would keep the form invalid.
        mensagem.setValidators(ativo ? Validadores.obrigatorio : null);
        // setValidators doesn't check the current value; without this call the old validity would
        // remain until the next edit.
        mensagem.updateValueAndValidity();
      }),
    ),
  );
  /**
   * The choice of who may book matters only where the establishment shows its booking button to
   * enabled clients alone. For other settings, or an establishment that isn't found, this is
   * false.
   */
  protected readonly mostrarPermiteAgendar = toSignal(
    this.clientes.estabelecimento$.pipe(
      switchMap((id) => this.estabelecimentos.obterEstabelecimento(id)),
      map((e) => e?.mostrarBotaoAgendeAgora === MostrarBotaoAgendeAgora.SomenteClientesHabilitados),
    ),
  );
  protected readonly podeAtualizarTelefone = toSignal(
    inject(ProfissionaisService).possuiPermissao(
      PermissoesProfissional.clientesPodeAtualizarTelefone,
    ),
  );

  constructor() {
    super();
    addIcons({ callOutline, createOutline });
  }

  protected async salvar(): Promise<void> {
    // Just a file not yet stored is checked for a known phone. If one is found the save ends here,
    // whether or not the user goes on to open the other file.
    if (!this.guardado() && (await this.jaExiste())) return;
    await this.salvarRegistro((cliente) => this.clientes.salvarCliente(cliente));
  }

  /** The client's file may move with the phone: what was typed here can't be saved afterwards. */
  protected async atualizarTelefone(): Promise<void> {
    // Without unsaved changes no question is asked. Declining leaves the form as it was.
    if (this.mudanca() && !(await this.modais.confirmacao(NAO_SALVO, 'Atenção'))) return;
    // Needs a file that has been read: the assertion holds only once `cliente` has a value, so the
    // action must not be offered earlier.
    const { usuario, nome, telefone, dataUltimoAcesso } = this.cliente()!;
    // The dialog gets just the three fields it needs, plus whether the person has ever used the
    // app, derived from the last access.
    const { role, data } = await this.modais.abrirModal<TrocaTelefone>(
      () =>
        import('./modal-cliente-telefone.component').then((m) => m.ModalClienteTelefoneComponent),
      { cliente: { usuario, nome, telefone }, comApp: !!dataUltimoAcesso },
    );
    // A cancelled dialog, or a result without a client id, ends here before anything is sent.
    if (role !== 'atualizar' || !data?.usuario) return;
    // Added after the dialog's data is spread, so the current establishment takes precedence over
    // one in that data.
    const estabelecimento = (await firstValueFrom(this.clientes.estabelecimento$))!;
    const resposta = await this.comLoading('Atualizando telefone...', () =>
      this.clientes.atualizarTelefoneCliente({ ...data, estabelecimento }),
    );
    // Without an answer the user stays on this form, and `cliente` keeps the last file read so
    // that the change can be tried again.
    if (!resposta) return;
    // Set ahead of the navigation, as in `jaExiste`: the user has already agreed to lose what was
    // typed.
    this.submit = true;
    // Opens the id from the answer and not the one in the form, because the file may now be stored
    // under another id.
    await this.abrirCliente(resposta.novoCliente, -2);
  }

  /**
   * Turns the form's single birthday into the fields the file stores, so `salvarRegistro` doesn't
   * receive the typed form of it.
   */
  protected override alteracoes(): Partial<ClienteEditado> {
    const { dataNascimento, ...cliente } = super.alteracoes();
    // Undefined means the birthday wasn't changed, and nothing about it is written. Null is a
    // change as well: a cleared birthday passes through the split and its result is saved.
    return dataNascimento === undefined
      ? cliente
      : { ...cliente, ...separarDiaMesAno(dataNascimento) };
  }

  /** Saving would write into the file of whoever has this phone. */
  private async jaExiste(): Promise<boolean> {
    // getRawValue includes disabled controls, which `value` would leave out.
    const { telefone } = this.formulario.getRawValue();
    const existente = await this.modais.aguardar(this.clientes.obterClienteDoTelefone(telefone));
    if (!existente) return false;
    // The option's label names the other client in the question, and its `valor` is the id to
    // open.
    const abrir = await this.modais.confirmacao(
      `Este telefone já está no cadastro de ${existente.label}. Deseja abrir este cadastro? O que foi digitado aqui não será salvo!`,
      'Atenção',
    );
    if (abrir) {
      this.submit = true;
      await this.abrirCliente(existente.valor, -1);
    }
    // True also when the user declines, so the caller stops either way and the typed data stays on
    // screen for a different phone.
    return true;
  }

  private async abrirCliente(id: string, nivel: number): Promise<void> {
    // Takes the establishment current at this moment; a later change doesn't navigate again.
    const e = await firstValueFrom(this.clientes.estabelecimento$);
    // For establishment 'e' and client 'ana' the path is /e/e/clientes/ana. The caller chooses the
    // level: -1 from the check of a new client, -2 after a phone change.
    this.store.dispatch(new NavegarPara({ caminho: `/e/${e}/clientes/${id}`, nivel }));
  }
}
