/*
 * Edits one item tied to services: either a text that is only shown, or a field for the customer
 * to fill in. The base class reads, saves and deletes the record through the callbacks given here,
 * while two subscriptions made in the constructor keep the controls in step with each other. The
 * choice in campoPreenchimento decides whether tipo and obrigatorio have to be filled; the choice
 * in campoCliente decides whether tipo is still open to the user.
 */
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { OpcoesCamposCadastro, OpcoesTiposCampo } from '../../../core/enums/informativo';
import { EstabelecimentosService } from '../../../core/establishment/estabelecimentos.service';
import type { InformativoServico } from '../../../core/establishment/servico.model';
import { PermissoesService } from '../../../core/identity/permissoes.service';
import { converterOptionValor } from '../../../core/utils/opcoes';
import { escolha } from '../../../forms/escolha';
import { FormCampoMarcarComponent } from '../../../forms/form-campo-marcar/form-campo-marcar.component';
import { FormCampoTextoComponent } from '../../../forms/form-campo-texto/form-campo-texto.component';
import { IMPORTS_EDICAO } from '../../../forms/imports-formulario';
import { exigir, permitir } from '../../../forms/regras-campos';
import { TelaEdicao } from '../../../forms/tela-edicao';

/** What a customer reads, or is asked, when a service is booked. */
@Component({
  selector: 'app-informativos-servicos',
  imports: [FormCampoMarcarComponent, FormCampoTextoComponent, IMPORTS_EDICAO],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './informativos-servicos.component.html',
})
export class InformativosServicosComponent extends TelaEdicao<InformativoServico> {
  private readonly estabelecimentos = inject(EstabelecimentosService);

  protected readonly camposCliente = OpcoesCamposCadastro;
  protected readonly tipos = OpcoesTiposCampo;
  protected readonly formas = [
    { valor: false, label: 'Texto Informativo' },
    { valor: true, label: 'Campo p/ Preenchimento' },
  ];

  readonly formulario = new FormGroup({
    campoPreenchimento: escolha<boolean>(false, Validators.required),
    campoCliente: escolha<string>(),
    tipo: escolha<string>('texto', Validators.required),
    obrigatorio: escolha<boolean>(),
    titulo: new FormControl<string | null>(null, Validators.required),
    descricao: new FormControl<string | null>(null),
    mostrarJuntoLabelServico: escolha<boolean>(),
  });

  /** It asks something, instead of only telling. */
  protected readonly pergunta = signal(false);
  /**
   * The key 'informativo' is the name of the parameter in the route; the path for adding has no
   * such parameter. The administrator flag travels along, so the template gets both from one
   * object.
   */
  protected readonly dados$ = this.formUtils.combineLatestObj({
    informativo: this.lerRegistro('informativo', (id) =>
      this.estabelecimentos.obterInformativoServico(this.estabelecimento, id),
    ),
    administradorGeral: inject(PermissoesService).possuiPermissaoAdministradorGeral(),
  });

  /**
   * Both subscriptions belong in the constructor: takeUntilDestroyed without an argument works in
   * an injection context and ends them with the component.
   */
  constructor() {
    super();
    const { campoPreenchimento, campoCliente, obrigatorio, tipo } = this.formulario.controls;
    campoPreenchimento.valueChanges.pipe(takeUntilDestroyed()).subscribe((forma) => {
      // Anything but true, null included, counts as a plain text.
      const pergunta = converterOptionValor(forma) === true;
      this.pergunta.set(pergunta);
      // Turning into a question keeps an answer already given and makes null a false, so the
      // control is not empty once it is required. Turning back into a text clears it: true becomes
      // null, and on the next switch false.
      obrigatorio.setValue(pergunta ? (obrigatorio.value ?? false) : null);
      // Out of sight it must not keep the form from being saved.
      exigir(tipo, pergunta);
      exigir(obrigatorio, pergunta);
    });
    campoCliente.valueChanges.pipe(takeUntilDestroyed()).subscribe((campo) => {
      const doCliente = OpcoesCamposCadastro.find(
        ({ valor }) => valor === converterOptionValor(campo),
      );
      // The type is copied before the control is locked. When the customer field is cleared later,
      // tipo keeps the copied value and is open again.
      if (doCliente) tipo.setValue(doCliente.extras!.tipo);
      permitir(tipo, !doCliente);
    });
  }

  protected salvar() {
    return this.salvarRegistro((informativo) =>
      this.estabelecimentos.salvarInformativoServico(this.estabelecimento!, informativo),
    );
  }

  protected excluir() {
    return this.excluirRegistro(
      'Você tem certeza que deseja excluir esta Informativo de Serviço? Não exclua esta informativo, se estiver sendo utilizada em algum lugar, na dúvida consulte o desenvolvedor!',
      (id) => this.estabelecimentos.excluirInformativoServico(this.estabelecimento!, id),
    );
  }
}
