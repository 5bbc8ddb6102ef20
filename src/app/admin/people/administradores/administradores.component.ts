/*
 * Names a client as administrator of the establishment, or shows and removes an existing one. The
 * record is identified by the user in the route, and once it is found the user field is locked, so
 * another person can't be put in its place. While adding, picking somebody in the search fills in
 * the name through the subscription made in the constructor.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { tap } from 'rxjs';
import { ClientesService } from '../../../clients/clientes.service';
import type { Administrador } from '../../../core/establishment/estabelecimento.model';
import { EstabelecimentosService } from '../../../core/establishment/estabelecimentos.service';
import { isOp } from '../../../core/utils/opcoes';
import { escolha } from '../../../forms/escolha';
import { FormCampoAutocompleteComponent } from '../../../forms/form-campo-autocomplete/form-campo-autocomplete.component';
import { IMPORTS_EDICAO } from '../../../forms/imports-formulario';
import { TelaEdicao } from '../../../forms/tela-edicao';

/** Who runs the establishment. The platform names one of its clients, or takes the role away again. */
@Component({
  selector: 'app-administradores',
  imports: [FormCampoAutocompleteComponent, IMPORTS_EDICAO],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './administradores.component.html',
})
export class AdministradoresComponent extends TelaEdicao<Administrador> {
  private readonly estabelecimentos = inject(EstabelecimentosService);

  /**
   * Limits the search to registered clients through its option.
   */
  protected readonly fnBuscaUsuarios = inject(ClientesService).buscaClientes({
    somenteCadastrados: true,
  });

  /**
   * The user is the only thing to choose. The name is disabled so that it can't be typed, and code
   * sets it instead.
   */
  readonly formulario = new FormGroup({
    usuario: escolha<string>(null, Validators.required),
    /** Follows the person that is picked. */
    nome: new FormControl<string | null>({ value: null, disabled: true }),
  });

  protected readonly dados$ = this.formUtils.combineLatestObj({
    administrador: this.lerRegistro('usuario', (usuario) =>
      this.estabelecimentos
        .obterAdministrador(this.estabelecimento, usuario)
        .pipe(tap((administrador) => administrador && this.bloquear('usuario'))),
    ),
  });

  constructor() {
    super();
    const { usuario, nome } = this.formulario.controls;
    // Subscribed in the constructor for the injection context that takeUntilDestroyed() needs.
    usuario.valueChanges.pipe(takeUntilDestroyed()).subscribe((escolhido) => {
      // Only a picked option carries a label. A bare value or a cleared field leaves the name as
      // it was.
      if (isOp(escolhido)) nome.setValue(escolhido.label);
    });
  }

  protected salvar() {
    // Sends what registro() returns, together with the establishment, which must be set by then.
    return this.salvarRegistro(() =>
      this.estabelecimentos.salvarAdministrador(this.estabelecimento!, this.registro()),
    );
  }

  protected excluir() {
    return this.excluirRegistro(
      'Você tem certeza que deseja excluir este Administrador?',
      (usuario) => this.estabelecimentos.excluirAdministrador(this.estabelecimento!, usuario),
    );
  }
}
