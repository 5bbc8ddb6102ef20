/*
 * A modal form that opens a comanda or changes a stored one. ngOnInit fills the form from the
 * record given as input, and two signals, cadastrado and comDependente, follow the choices made
 * and adjust the client's fields. Saving turns the form back into a record, compares it with what
 * is stored by now and asks before it replaces a disputed value. Saving and deleting both close
 * the modal only after they have succeeded, each with its own role.
 */
import {
  ChangeDetectionStrategy,
  Component,
  inject,
  input,
  type OnInit,
  signal,
  viewChild,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonInput } from '@ionic/angular/ion-input';
import { addIcons } from 'ionicons';
import { removeCircleOutline } from 'ionicons/icons';
import { firstValueFrom, map } from 'rxjs';
import { ClientesService } from '../../clients/clientes.service';
import { CampoClienteComponent } from '../../clients/widgets/campo-cliente.component';
import { comLoading } from '../../core/dialogs/com-loading';
import { type FecharModal, ModaisService } from '../../core/dialogs/modais.service';
import { NavModalComponent } from '../../core/dialogs/nav-modal/nav-modal.component';
import { BotaoIconeDirective } from '../../core/display/botao-icone.directive';
import { UtilsClickDirective } from '../../core/display/utils-click.directive';
import { Funcionalidades } from '../../core/enums/estabelecimento';
import { PermissoesProfissional } from '../../core/enums/profissional';
import { AgendasService } from '../../core/establishment/agendas.service';
import { ProfissionaisService } from '../../core/establishment/profissionais.service';
import { PermissoesService } from '../../core/identity/permissoes.service';
import { converterOptionValor } from '../../core/utils/opcoes';
import { aoMudar } from '../../forms/ao-mudar';
import { disputados } from '../../forms/edicao-simultanea';
import { escolha, valoresGravados } from '../../forms/escolha';
import { manterForaDeOferta } from '../../forms/fora-de-oferta';
import { FormCampoDataComponent } from '../../forms/form-campo-data/form-campo-data.component';
import { FormCampoMarcarComponent } from '../../forms/form-campo-marcar/form-campo-marcar.component';
import { FormCampoTextoComponent } from '../../forms/form-campo-texto/form-campo-texto.component';
import { FormFormularioDirective } from '../../forms/form-formulario.directive';
import { IMPORTS_FORMULARIO } from '../../forms/imports-formulario';
import { exigir } from '../../forms/regras-campos';
import { perguntaSubstituir } from '../../forms/tela-edicao';
import type { Comanda } from '../comanda.model';
import { comandaParaSalvar, type FormularioComanda } from '../comandas.rules';
import { GestaoComandasService } from '../gestao-comandas.service';

/**
 * cadastrado only steers the form; salvar takes it out before the record is built.
 */
type Valores = FormularioComanda & { cadastrado?: string };

/** Opens a tab for a client of a day, or changes one. */
@Component({
  selector: 'app-cadastro',
  imports: [
    BotaoIconeDirective,
    CampoClienteComponent,
    FormCampoDataComponent,
    FormCampoMarcarComponent,
    FormCampoTextoComponent,
    IMPORTS_FORMULARIO,
    IonButton,
    IonInput,
    NavModalComponent,
    UtilsClickDirective,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './cadastro-comanda.component.html',
})
export class CadastroComandaComponent implements OnInit {
  static readonly classeModal = 'modal-cadastro-comanda';

  /** A stored one, or what is known of a new one. */
  readonly comanda = input.required<Partial<Comanda>>();
  /**
   * An input that holds a function, hence the double call in fechar()(...): the first reads the
   * signal, the second closes the modal.
   */
  readonly fechar = input.required<FecharModal<never>>();

  private readonly comandas = inject(GestaoComandasService);
  private readonly modais = inject(ModaisService);
  private readonly comLoading = comLoading();

  /**
   * patchValue finds the controls by name, so these names have to match the fields of Comanda.
   * cadastrado is the exception and is worked out in ngOnInit.
   */
  protected readonly formulario = new FormGroup({
    data: new FormControl<string | null>(null, Validators.required),
    agendas: escolha<string[]>(),
    cadastrado: escolha<'sim' | 'nao'>('sim'),
    cliente: escolha<string>(),
    clienteNaoCadastrado: new FormGroup({
      nome: new FormControl<string | null>(null),
      telefone: new FormControl<string | null>(null),
      dependente: new FormControl<string | null>(null),
    }),
    observacoes: new FormControl<string | null>(null),
  });
  protected readonly form = viewChild(FormFormularioDirective);

  /**
   * valueChanges does not emit the value a control starts with, so the initial value has to agree
   * with the 'sim' above.
   */
  protected readonly cadastrado = toSignal(
    this.formulario.controls.cadastrado.valueChanges.pipe(
      map((valor) => converterOptionValor(valor) !== 'nao'),
    ),
    { initialValue: true },
  );
  protected readonly buscarClientes = inject(ClientesService).buscaClientes();
  /**
   * Undefined until the options have come, which salvar has to allow for.
   */
  protected readonly agendas = toSignal(inject(AgendasService).obterOpcoesAgenda(true));
  protected readonly paraTerceiros = toSignal(
    inject(PermissoesService).funcionalidadeHabilitada(Funcionalidades.agendamentosParaTerceiros),
  );
  protected readonly comDependente = signal(false);
  protected readonly podeExcluir = toSignal(
    inject(ProfissionaisService).possuiPermissao(PermissoesProfissional.comandaPodeExcluir),
  );

  constructor() {
    addIcons({ removeCircleOutline });
    const { cliente, clienteNaoCadastrado } = this.formulario.controls;
    // A client chosen before the switch to 'nao' would otherwise be saved along with the details
    // typed in for an unregistered one.
    aoMudar(this.cadastrado, (cadastrado) => {
      if (!cadastrado) cliente.setValue(null);
    });
    // The rule follows the flag both ways, so a dependant's field that was put away again is no
    // longer demanded.
    aoMudar(this.comDependente, (sim) => exigir(clienteNaoCadastrado.controls.dependente, sim));
  }

  ngOnInit(): void {
    const comanda = this.comanda();
    // A new comanda may bring only some of the fields. patchValue leaves the others as they are,
    // where setValue would throw.
    this.formulario.patchValue(comanda as object);
    this.comDependente.set(!!comanda.clienteNaoCadastrado?.dependente);
    // The rest is for a stored one. A new one without a client keeps 'sim' and may still choose
    // its day.
    if (!comanda.id) return;
    const { data, cadastrado } = this.formulario.controls;
    data.disable();
    // The choice is not read from a field of its own but derived: a stored comanda without cliente
    // belongs to somebody unregistered.
    if (!comanda.cliente) cadastrado.setValue('nao');
  }

  protected mostrarDependente(mostrar: boolean): void {
    // Emptied before it is hidden, so that a name nobody sees any more is not saved.
    if (!mostrar) this.formulario.controls.clienteNaoCadastrado.controls.dependente.reset();
    this.comDependente.set(mostrar);
  }

  protected async salvar(): Promise<void> {
    const { cadastrado: _, ...valores } = valoresGravados(this.formulario) as unknown as Valores;
    const antes = this.comanda();
    // The callback tells which stored agendas are no longer on offer. With 'a' and 'b' stored and
    // only 'a' among the options, it is true for 'b' and false for 'a'. While the options have not
    // come it is false for both, as nothing can be said about them yet.
    const agendas = manterForaDeOferta(
      valores.agendas ?? null,
      antes.agendas,
      (id) => !!this.agendas()?.every(({ valor }) => valor !== id),
    );
    const comanda = comandaParaSalvar({ ...valores, agendas }, antes);
    // Read again right before saving, as antes is from when the modal was opened and somebody may
    // have changed the comanda since.
    const agora = await firstValueFrom(this.comandas.obterComanda(antes.id));
    // meu is laid over antes, so that a field missing from the form's record keeps its old value
    // and does not look like a change.
    const versoes = { antes, meu: { ...antes, ...comanda }, agora };
    // One disputed field is enough for the question. Whoever declines stays in the modal with the
    // input untouched, and nothing is written.
    const substitui = disputados(this.formulario, versoes, []).length > 0;
    if (substitui && !(await this.modais.confirmacao(perguntaSubstituir()))) return;
    // Without a result the modal stays open, so that the input is not lost and saving can be tried
    // again.
    const salva = await this.comLoading('Salvando...', () => this.comandas.salvarComanda(comanda));
    if (salva) await this.fechar()({ role: 'fechar' });
  }

  protected async excluir(): Promise<void> {
    const confirmado = await this.modais.confirmacao(
      'Você tem certeza que deseja excluir esta Comanda?',
    );
    if (!confirmado) return;
    // The non-null mark holds only for a stored comanda, as a new one has no id yet.
    const excluida = await this.comLoading('Excluindo...', () =>
      this.comandas.excluirComanda(this.comanda().id!),
    );
    // A role of its own, so that whoever opened the modal can tell a deletion from a save.
    if (excluida) await this.fechar()({ role: 'excluir' });
  }
}
