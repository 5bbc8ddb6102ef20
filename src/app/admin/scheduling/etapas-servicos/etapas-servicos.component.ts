/*
 * Edits one step of a service: how long it takes, how many agendas it occupies and which ones can
 * do it. The last two depend on each other, so the list of agendas has a validator that reads the
 * number beside it, and the constructor runs it again when that number changes. Reading, saving
 * and deleting go through the base class to EstabelecimentosService, under the current
 * establishment.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import {
  FormControl,
  FormGroup,
  Validators,
  type AbstractControl,
  type ValidationErrors,
} from '@angular/forms';
import { map } from 'rxjs';
import { AgendasService } from '../../../core/establishment/agendas.service';
import { EstabelecimentosService } from '../../../core/establishment/estabelecimentos.service';
import type { EtapaServico } from '../../../core/establishment/servico.model';
import { PermissoesService } from '../../../core/identity/permissoes.service';
import { escolha } from '../../../forms/escolha';
import { FormCampoMarcarComponent } from '../../../forms/form-campo-marcar/form-campo-marcar.component';
import { FormCampoNumericoComponent } from '../../../forms/form-campo-numerico/form-campo-numerico.component';
import { IMPORTS_EDICAO } from '../../../forms/imports-formulario';
import { TelaEdicao } from '../../../forms/tela-edicao';
import { Validadores } from '../../../forms/validadores';
import { seExistem } from '../se-existem';
import { LinhaDuracaoComponent } from '../linha-duracao.component';

/** Nobody could book a step that takes more agendas at once than do it. */
function agendasSuficientes({ parent, value }: AbstractControl): ValidationErrors | null {
  // A control is first validated before it belongs to a group. There is no parent then, so the
  // number counts as 0 and the check passes. An emptied number counts as 0 too.
  const ocupa = Number(parent?.get('ocupaQuantasAgendas')?.value ?? 0);
  // No choice counts as zero agendas. A pause that occupies 0 therefore needs none, while a step
  // that occupies 1 does.
  if ((value?.length ?? 0) >= ocupa) return null;
  const agendas = ocupa === 1 ? 'ao menos 1 agenda' : `ao menos ${ocupa} agendas`;
  // With 2 occupied and just ['a'] chosen, 1 >= 2 fails and the message asks for "ao menos 2
  // agendas".
  return { customizado: { mensagem: `Marque ${agendas}: é o que esta etapa ocupa!` } };
}

/** One stage of a service that is done in several, or the pause between two. */
@Component({
  selector: 'app-etapas-servicos',
  imports: [
    FormCampoMarcarComponent,
    FormCampoNumericoComponent,
    IMPORTS_EDICAO,
    LinhaDuracaoComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './etapas-servicos.component.html',
})
export class EtapasServicosComponent extends TelaEdicao<EtapaServico> {
  private readonly estabelecimentos = inject(EstabelecimentosService);

  /**
   * A new step occupies one agenda. The validator finds that number by the name
   * ocupaQuantasAgendas, so the two must be renamed together.
   */
  readonly formulario = new FormGroup({
    nome: new FormControl<string | null>(null, Validators.required),
    duracao: new FormControl('', [Validators.required, Validadores.duracao]),
    ocupaQuantasAgendas: new FormControl<number | null>(1, Validators.required),
    agendasObrigatorias: escolha<string[]>(),
    agendas: escolha<string[]>(null, agendasSuficientes),
  });

  protected readonly dados$ = this.formUtils.combineLatestObj({
    etapa: this.lerRegistro('etapa', (id) =>
      this.estabelecimentos.obterEtapaServico(this.estabelecimento, id),
    ),
    agendas: inject(AgendasService).obterOpcoesAgenda().pipe(map(seExistem)),
    administradorGeral: inject(PermissoesService).possuiPermissaoAdministradorGeral(),
  });

  constructor() {
    super();
    const { agendas, ocupaQuantasAgendas } = this.formulario.controls;
    // Angular validates a control when its own value changes, not when a sibling's does. Without
    // this, raising the number from 1 to 2 would leave a single chosen agenda marked as valid. The
    // validator reads the sibling control itself, which already has the new number at this point,
    // while the value of the group does not yet.
    ocupaQuantasAgendas.valueChanges
      .pipe(takeUntilDestroyed())
      .subscribe(() => agendas.updateValueAndValidity());
  }

  protected salvar() {
    // Steps are stored under their establishment, so one must be selected by now; the assertion
    // does not check it.
    return this.salvarRegistro((etapa) =>
      this.estabelecimentos.salvarEtapaServico(this.estabelecimento!, etapa),
    );
  }

  protected excluir() {
    return this.excluirRegistro(
      'Você tem certeza que deseja excluir esta Etapa de Serviço? Não exclua esta etapa, se estiver sendo utilizada em algum lugar, na dúvida consulte o desenvolvedor!',
      (id) => this.estabelecimentos.excluirEtapaServico(this.estabelecimento!, id),
    );
  }
}
