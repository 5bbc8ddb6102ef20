/*
 * Edits one way to pay in a form whose loading, saving and confirming come from TelaEdicao. The
 * class supplies the fields and hands the base three callbacks, which read, store and deactivate
 * the record through FormasPagamentoService. The kinds to choose from are the system's payment
 * situations without those that name no means of payment.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { OpcoesSituacoesPagamento, SituacoesPagamento } from '../../core/enums/financeiro';
import type { Opcao } from '../../core/utils/opcao.model';
import { escolha, opcoes } from '../../forms/escolha';
import { FormCampoCriarOpcoesComponent } from '../../forms/form-campo-criar-opcoes/form-campo-criar-opcoes.component';
import { FormCampoMarcarComponent } from '../../forms/form-campo-marcar/form-campo-marcar.component';
import { FormCampoNumericoComponent } from '../../forms/form-campo-numerico/form-campo-numerico.component';
import { FormCampoTextoComponent } from '../../forms/form-campo-texto/form-campo-texto.component';
import { IMPORTS_EDICAO } from '../../forms/imports-formulario';
import { TelaEdicao } from '../../forms/tela-edicao';
import { FormasPagamentoService } from '../formas-pagamento.service';
import type { FormaPagamento } from '../pagamento.model';

/**
 * Typed as unknown so that includes takes whatever valor an option has. Without these three, the
 * kinds from Dinheiro to Cheque remain.
 */
const SEM_FORMA: unknown[] = [
  SituacoesPagamento.Pendente,
  SituacoesPagamento.Pago,
  SituacoesPagamento.Pacote,
];

/** A way to pay that the establishment offers: which of the system's kinds it is, and what a customer needs for it. */
@Component({
  selector: 'app-formas-pagamento',
  imports: [
    FormCampoCriarOpcoesComponent,
    FormCampoMarcarComponent,
    FormCampoNumericoComponent,
    FormCampoTextoComponent,
    IMPORTS_EDICAO,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './formas-pagamento.component.html',
})
export class FormasPagamentoComponent extends TelaEdicao<FormaPagamento> {
  private readonly formasPagamento = inject(FormasPagamentoService);

  protected readonly formasPadrao = OpcoesSituacoesPagamento.filter(
    ({ valor }) => !SEM_FORMA.includes(valor),
  );

  /**
   * Only the kind is required. A new way begins as active, which is what obterFormasPagamento asks
   * for, and as public; formasParaClientes shows it to clients only if its kind takes a proof as
   * well, so a public Dinheiro is still left out.
   */
  readonly formulario = new FormGroup({
    formaPadrao: escolha<SituacoesPagamento>(null, Validators.required),
    nome: new FormControl<string | null>(null),
    descricao: new FormControl<string | null>(null),
    informacoes: opcoes<Opcao<string>[]>(),
    tarifa: new FormControl<number | null>(null),
    publica: escolha<boolean>(true),
    ativa: new FormControl(true),
  });

  protected readonly dados$ = this.formUtils.combineLatestObj({
    forma: this.lerRegistro('id', (id) => this.formasPagamento.obterFormaPagamento(id)),
  });

  protected salvar() {
    return this.salvarRegistro((forma) => this.formasPagamento.salvarFormaPagamento(forma));
  }

  /**
   * Goes through the base's way of deleting, but the callback only sets ativa to false, so entries
   * that name this way keep a record to point to.
   */
  protected inativar() {
    return this.excluirRegistro(
      'Você tem certeza que deseja inativar esta Forma Pagamento?',
      (id) => this.formasPagamento.inativarFormaPagamento(id),
      'Salvando...',
    );
  }
}
