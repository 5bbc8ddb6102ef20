import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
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

  readonly formulario = new FormGroup({
    nome: new FormControl<string | null>(null, Validators.required),
    duracao: new FormControl('', [Validators.required, Validadores.duracao]),
    ocupaQuantasAgendas: new FormControl<number | null>(1, Validators.required),
    agendasObrigatorias: escolha<string[]>(),
    agendas: escolha<string[]>(),
  });

  protected readonly dados$ = this.formUtils.combineLatestObj({
    etapa: this.lerRegistro('etapa', (id) =>
      this.estabelecimentos.obterEtapaServico(this.estabelecimento, id),
    ),
    agendas: inject(AgendasService).obterOpcoesAgenda().pipe(map(seExistem)),
    administradorGeral: inject(PermissoesService).possuiPermissaoAdministradorGeral(),
  });

  protected salvar() {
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
