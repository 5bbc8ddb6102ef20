/*
 * Edits one delivery option. The key 'id' matches the parameter of the route 'tele-entrega/:id';
 * the record read under it reaches the template through `dados$`, and TelaEdicao passes the record
 * or its id back to the callbacks that save or deactivate it.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { escolha } from '../../forms/escolha';
import { FormCampoNumericoComponent } from '../../forms/form-campo-numerico/form-campo-numerico.component';
import { IMPORTS_EDICAO } from '../../forms/imports-formulario';
import { TelaEdicao } from '../../forms/tela-edicao';
import type { TeleEntrega } from '../../restaurant/restaurante.model';
import { TeleEntregasService } from '../../restaurant/tele-entregas.service';

/** A delivery fee by its name, and from which value of an order on it is waived. */
@Component({
  selector: 'app-tele-entrega',
  imports: [FormCampoNumericoComponent, IMPORTS_EDICAO],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './tele-entrega.component.html',
})
export class TeleEntregaComponent extends TelaEdicao<TeleEntrega> {
  private readonly entregas = inject(TeleEntregasService);

  /**
   * `Validators.min` accepts an empty field, so `required` is needed beside it: null and -1 are
   * refused, while 0 is a valid fee. The minimum and the message in `gratis` may both stay empty.
   */
  readonly formulario = new FormGroup({
    nome: new FormControl('', { nonNullable: true, validators: Validators.required }),
    valor: new FormControl<number | null>(null, [Validators.required, Validators.min(0)]),
    gratis: new FormGroup({
      valorMinimo: new FormControl<number | null>(null),
      mensagem: new FormControl<string | null>(null),
    }),
    publica: escolha<boolean>(true),
    ordem: new FormControl<number | null>(null),
  });

  protected readonly dados$ = this.formUtils.combineLatestObj({
    entrega: this.lerRegistro('id', (id) => this.entregas.obterTeleEntrega(id)),
  });

  protected salvar() {
    return this.salvarRegistro((entrega) => this.entregas.salvarTeleEntrega(entrega));
  }

  /**
   * The question is handed over with the callback, which is given only the id and not the edited
   * values.
   */
  protected inativar() {
    return this.excluirRegistro(
      'Você tem certeza que deseja inativar/excluir esta opção de Tele Entrega?',
      (id) => this.entregas.inativarTeleEntrega(id),
    );
  }
}
