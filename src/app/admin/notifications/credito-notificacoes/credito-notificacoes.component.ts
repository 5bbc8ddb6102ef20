/*
 * Grants message credits to an establishment through a form that serves both to add one and to
 * look at one. A credit read by id locks all the fields as it arrives, so editing is possible only
 * while adding. Saving and deleting go through the inherited helpers, which are given the matching
 * call of NotificacoesService.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { map, tap } from 'rxjs';
import { MetodoNotificacao, OpcoesMetodo } from '../../../core/enums/notificacao';
import { I18N } from '../../../core/tokens';
import { escolha } from '../../../forms/escolha';
import { FormCampoDataHoraComponent } from '../../../forms/form-campo-data-hora/form-campo-data-hora.component';
import { FormCampoMarcarComponent } from '../../../forms/form-campo-marcar/form-campo-marcar.component';
import { FormCampoNumericoComponent } from '../../../forms/form-campo-numerico/form-campo-numerico.component';
import { IMPORTS_EDICAO } from '../../../forms/imports-formulario';
import { TelaEdicao } from '../../../forms/tela-edicao';
import type { CreditoNotificacao } from '../../../core/notifications/notificacao.model';
import { NotificacoesService } from '../../../core/notifications/notificacoes.service';

/** Messages that the platform grants to an establishment. Once granted, they can only be looked at or deleted. */
@Component({
  selector: 'app-credito-notificacoes',
  imports: [
    FormCampoDataHoraComponent,
    FormCampoMarcarComponent,
    FormCampoNumericoComponent,
    IMPORTS_EDICAO,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './credito-notificacoes.component.html',
})
export class CreditoNotificacoesComponent extends TelaEdicao<CreditoNotificacao> {
  private readonly notificacoes = inject(NotificacoesService);

  protected readonly metodos = OpcoesMetodo;

  /**
   * The initial date is taken once, when the component is created, and doesn't move on while the
   * screen is open. The quantity begins empty and required, so a new credit can't be valid until
   * it is filled in.
   */
  readonly formulario = new FormGroup({
    metodo: escolha<MetodoNotificacao>(MetodoNotificacao.Whatsapp, Validators.required),
    dataCadastro: new FormControl<Date | null>(
      inject(I18N).obterHorarioAtual(),
      Validators.required,
    ),
    quantidade: new FormControl<number | null>(null, Validators.required),
    ativo: escolha<boolean>(true, Validators.required),
  });

  /**
   * Any falsy answer is turned into null, so the stream has a single value for a credit that
   * doesn't exist.
   */
  protected readonly dados$ = this.formUtils.combineLatestObj({
    credito: this.lerRegistro('id', (id) =>
      this.notificacoes.obterCreditoNotificacoes(id).pipe(
        map((credito) => credito || null),
        tap((credito) => {
          // Locks only when a credit was really found. The names must be those of the form's
          // controls, and a field added to the form has to be added here too if it shouldn't
          // change after the grant.
          if (credito) this.bloquear('metodo', 'dataCadastro', 'quantidade', 'ativo');
        }),
      ),
    ),
  });

  protected salvar() {
    return this.salvarRegistro((credito) =>
      this.notificacoes.salvarCreditoNotificacoes(credito as Partial<CreditoNotificacao>),
    );
  }

  protected excluir() {
    return this.excluirRegistro('Você tem certeza que deseja excluir este crédito?', (id) =>
      this.notificacoes.excluirCreditoNotificacoes(id),
    );
  }
}
