/*
 * Edits one staff record that is keyed by the user it belongs to. The read joins the stored record
 * with the client list, and that list decides whether the user is locked or has to be picked
 * again. Picking a user copies that person's name and photo into the form. On saving, the picked
 * user is compared with the stored one to choose what is sent. Reading, saving and deleting go
 * through methods of the base class TelaEdicao, which take the service calls as callbacks.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { combineLatest, map, type Observable } from 'rxjs';
import { ClientesService } from '../../../clients/clientes.service';
import { Funcionalidades } from '../../../core/enums/estabelecimento';
import { OpcoesPermissoes } from '../../../core/enums/opcoes-permissoes';
import type { PermissoesProfissional } from '../../../core/enums/profissional';
import { AgendasService } from '../../../core/establishment/agendas.service';
import type { Profissional } from '../../../core/establishment/profissional.model';
import { ProfissionaisService } from '../../../core/establishment/profissionais.service';
import type { Imagem } from '../../../core/files/imagem.model';
import { PermissoesService } from '../../../core/identity/permissoes.service';
import { isOp } from '../../../core/utils/opcoes';
import { escolha } from '../../../forms/escolha';
import { FormCampoAutocompleteComponent } from '../../../forms/form-campo-autocomplete/form-campo-autocomplete.component';
import { FormCampoMarcarComponent } from '../../../forms/form-campo-marcar/form-campo-marcar.component';
import { FormCampoNumericoComponent } from '../../../forms/form-campo-numerico/form-campo-numerico.component';
import { FormCampoTreeviewComponent } from '../../../forms/form-campo-treeview/form-campo-treeview.component';
import { IMPORTS_EDICAO } from '../../../forms/imports-formulario';
import { TelaEdicao } from '../../../forms/tela-edicao';
import { ArqCampoImagemComponent } from '../../../media/files/arq-campo-imagem/arq-campo-imagem.component';

/** A member of the staff: the agendas that the person works on, and what the person may do. */
@Component({
  selector: 'app-profissionais',
  imports: [
    ArqCampoImagemComponent,
    FormCampoAutocompleteComponent,
    FormCampoMarcarComponent,
    FormCampoNumericoComponent,
    FormCampoTreeviewComponent,
    IMPORTS_EDICAO,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './profissionais.component.html',
  styles: `
    /* Some say in brackets what they are about: three lines have room. */
    .permissao {
      display: -webkit-box;
      overflow: hidden;
      font-size: 0.8125rem;
      line-height: 1.2;
      white-space: normal;
      -webkit-box-orient: vertical;
      -webkit-line-clamp: 3;
    }
  `,
})
export class ProfissionaisComponent extends TelaEdicao<Profissional> {
  private readonly profissionais = inject(ProfissionaisService);
  private readonly clientes = inject(ClientesService);

  protected readonly permissoes = OpcoesPermissoes;
  protected readonly fnBuscaUsuarios = this.clientes.buscaClientes({ somenteCadastrados: true });

  readonly formulario = new FormGroup({
    usuario: escolha<string>(null, Validators.required),
    nome: new FormControl<string | null>(null, Validators.required),
    foto: new FormControl<Imagem | null>(null),
    agendas: escolha<string[]>(),
    permissoes: escolha<PermissoesProfissional[]>(),
    ordem: new FormControl<number | null>(null),
  });

  /**
   * The inject calls work here because field initialisers run in Angular's injection context;
   * moved into a later callback they would throw.
   */
  protected readonly dados$ = this.formUtils.combineLatestObj({
    profissional: this.lerRegistro('usuario', (usuario) => this.obterProfissional(usuario)),
    agendamentos: inject(PermissoesService).funcionalidadeHabilitada(Funcionalidades.agendamentos),
    agendas: inject(AgendasService).obterOpcoesAgenda(true),
  });

  constructor() {
    super();
    const { usuario } = this.formulario.controls;
    // Called without an argument, takeUntilDestroyed needs the injection context, so the
    // subscription belongs in the constructor. It comes after super(), when the fields of this
    // class, formulario among them, have been set.
    usuario.valueChanges.pipe(takeUntilDestroyed()).subscribe((escolhido) => {
      // The control can also hold a bare id or null, and those have no label or avatar to copy.
      // Without this check they would break the patch below.
      if (!isOp(escolhido)) return;
      // Overwrites a name or photo that was already typed in. The patch leaves usuario alone, so
      // it does not trigger this subscription again.
      this.formulario.patchValue({ nome: escolhido.label, foto: escolhido.avatar as Imagem });
    });
  }

  protected salvar() {
    return this.salvarRegistro((alteracoes, registro) => {
      // The record of a person who is no client any more stays; the one picked instead gets a record of its own.
      const mesmaPessoa = this.guardado()?.usuario === registro.usuario;
      // With stored usuario 'u1' and 'u1' in the form, the alteracoes are sent; with 'u2' picked,
      // or nothing stored yet, the whole registro goes, since a new record cannot be built from
      // differences.
      return this.profissionais.salvarProfissional(mesmaPessoa ? alteracoes : registro);
    });
  }

  protected excluir() {
    return this.excluirRegistro(
      'Você tem certeza que deseja excluir este Profissional? Não exclua este profissional, se estiver sendo utilizado em algum lugar, na dúvida consulte o desenvolvedor!',
      (usuario) => this.profissionais.excluirProfissional(usuario),
    );
  }

  /** Without the person when that is no registered client any more: then somebody else has to be picked. */
  private obterProfissional(usuario: string): Observable<Profissional | null> {
    // Nothing is emitted until both reads have answered, so the record is not judged against a
    // client list that has yet to arrive.
    return combineLatest([
      this.profissionais.obterProfissional(usuario),
      this.clientes.obterOpcoesCliente(true),
    ]).pipe(
      map(([profissional, clientes]) => {
        // No record under this id: null is passed on, and the usuario field is not locked.
        if (!profissional) return null;
        if (clientes.some(({ valor }) => valor === usuario)) {
          // The id is the key of the record, so it may not change while its owner can still be
          // found among the clients.
          this.bloquear('usuario');
          return { ...profissional, usuario };
        }
        // The null leaves the required usuario field empty, which keeps the form invalid until
        // somebody is picked. The cast is needed because the model does not allow null there.
        return { ...profissional, usuario: null } as unknown as Profissional;
      }),
    );
  }
}
