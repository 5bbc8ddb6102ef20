/*
 * Edits one assessment of the client named in the route, or starts a new one. The stored record
 * comes in through `dados$`, which fills the form by way of the base class and keeps an untouched
 * copy in `atual` for saving. Signals for the user, the rights and the offered professionals then
 * decide which controls are enabled, whether a professional is required and whose name is
 * suggested. A chosen text model is added to the diagnosis while the form is open.
 */
import { AsyncPipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { ActivatedRoute } from '@angular/router';
import { map, tap } from 'rxjs';
import { Funcionalidades } from '../../core/enums/estabelecimento';
import { ProfissionaisService } from '../../core/establishment/profissionais.service';
import type { Imagem } from '../../core/files/imagem.model';
import { PermissoesService } from '../../core/identity/permissoes.service';
import { I18N } from '../../core/tokens';
import type { Opcao } from '../../core/utils/opcao.model';
import { aoMudar } from '../../forms/ao-mudar';
import { escolha } from '../../forms/escolha';
import { FormCampoDataHoraComponent } from '../../forms/form-campo-data-hora/form-campo-data-hora.component';
import { FormCampoMarcarComponent } from '../../forms/form-campo-marcar/form-campo-marcar.component';
import { FormCampoTextoComponent } from '../../forms/form-campo-texto/form-campo-texto.component';
import { IMPORTS_EDICAO } from '../../forms/imports-formulario';
import { TelaEdicao } from '../../forms/tela-edicao';
import { ArqCampoImagemComponent } from '../../media/files/arq-campo-imagem/arq-campo-imagem.component';
import type { Avaliacao } from '../avaliacao.model';
import { ClientesService } from '../clientes.service';
import { ProntuariosService } from '../prontuarios.service';
import { acrescentarModelo, podeEditarRegistro } from '../registro-clinico.rules';

/** With its pictures in a list, as the form holds them. */
type AvaliacaoEditada = Omit<Avaliacao, 'imagens'> & { imagens?: Imagem[] | null };

/** What a member of the staff found out about a client. Only the author and administrators change it. */
@Component({
  selector: 'app-avaliacoes',
  imports: [
    ArqCampoImagemComponent,
    AsyncPipe,
    FormCampoDataHoraComponent,
    FormCampoMarcarComponent,
    FormCampoTextoComponent,
    IMPORTS_EDICAO,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './avaliacoes.component.html',
  styles: '.atencao { color: var(--ion-color-danger); }',
})
export class AvaliacoesComponent extends TelaEdicao<AvaliacaoEditada> {
  private readonly clientes = inject(ClientesService);
  private readonly permissoes = inject(PermissoesService);
  private readonly cliente = inject(ActivatedRoute).snapshot.params['cliente'] as string;
  /** As it is stored by now, with the numbers of its pictures. */
  private atual: Avaliacao | null = null;

  /**
   * The date starts at the current time, so a new assessment lacks only the professional and the
   * diagnosis to be valid.
   */
  readonly formulario = new FormGroup({
    profissional: escolha<string>(null, Validators.required),
    dataAvaliacao: new FormControl<Date | null>(
      inject(I18N).obterHorarioAtual(),
      Validators.required,
    ),
    diagnostico: new FormControl<string | null>(null, Validators.required),
    queixaPrincipal: new FormControl<string | null>(null),
    imagens: new FormControl<Imagem[] | null>(null),
  });
  /** Its text goes into the diagnosis; the choice itself is not kept. */
  protected readonly modelo = new FormControl<Opcao | null>(null);

  /**
   * The order of `tap` and `map` matters: `atual` must keep the pictures keyed as they are stored,
   * while the form takes a plain list. A record with pictures under 'a' and 'b' becomes a list of
   * two, and one without pictures an empty list. A null record passes through as null.
   */
  protected readonly dados$ = this.formUtils.combineLatestObj({
    avaliacao: this.lerRegistro('id', (id) =>
      this.clientes.obterAvaliacaoCliente(this.cliente, id).pipe(
        tap((avaliacao) => (this.atual = avaliacao)),
        map(
          (avaliacao) =>
            avaliacao && { ...avaliacao, imagens: Object.values(avaliacao.imagens ?? {}) },
        ),
      ),
    ),
    imagens: this.permissoes.funcionalidadeHabilitada(Funcionalidades.amazonS3),
    modelos: inject(ProntuariosService).obterOpcoesModelos(),
    mostrarAvaliacoes: this.permissoes.funcionalidadeHabilitada(
      Funcionalidades.mostrarAvaliacoesCliente,
    ),
  });
  protected readonly profissionais = toSignal(
    inject(ProfissionaisService).obterOpcoesProfissional(),
  );

  private readonly admin = toSignal(this.permissoes.possuiPermissaoEstabelecimento(true));
  private readonly usuario = toSignal(this.permissoes.idUsuario$);
  /**
   * A new assessment has nothing stored, so both id and author are undefined and
   * `podeEditarRegistro` has to decide from that. Until the rights are known, the user counts as
   * no administrator.
   */
  protected readonly podeEditar = computed(() => {
    const { id, profissional: autor } = this.guardado() ?? {};
    return podeEditarRegistro({ id, autor }, this.usuario(), !!this.admin());
  });

  constructor() {
    super();
    const { profissional } = this.formulario.controls;
    // Enabling, disabling and validating again would otherwise emit `valueChanges`, as if somebody
    // had typed.
    const semEvento = { emitEvent: false };
    const direitos = () => [this.podeEditar(), this.admin()];
    aoMudar(direitos, ([podeEditar, admin]) => {
      // Enabling the group enables every control in it, the professional too. Locking that one for
      // everybody but administrators must therefore come afterwards, or it would be undone at
      // once.
      if (podeEditar) this.formulario.enable(semEvento);
      else this.formulario.disable(semEvento);
      if (!admin) profissional.disable(semEvento);
    });
    // Whoever has left the staff is no longer offered, and stays the author all the same.
    const aEscolher = () => !this.guardado()?.profissional && this.profissionais()?.length !== 0;
    // A choice is demanded unless an author is already stored or the list has arrived empty. While
    // the list is still undefined the comparison with 0 holds, so the field stays required until
    // the answer is there. A disabled control does not count towards the validity of the group, so
    // the rule only holds back those who can choose.
    aoMudar(aEscolher, (exigido) => {
      profissional.setValidators(exigido ? Validators.required : null);
      // `setValidators` does not check the current value again; without this call the old error or
      // validity would remain until the next edit.
      profissional.updateValueAndValidity(semEvento);
    });
    // Gives null while the screen is loading, so the signed-in user is suggested as professional
    // only after the stored record has had its turn.
    const usuario = () => (this.carregando() ? null : this.usuario());
    aoMudar(usuario, (id) => {
      if (id) this.completarAusentes({ profissional: id });
    });
    // Also runs when the choice is cleared; the description is then undefined, and
    // `acrescentarModelo` has to cope with that.
    this.modelo.valueChanges.pipe(takeUntilDestroyed()).subscribe((modelo) => {
      const { diagnostico } = this.formulario.controls;
      diagnostico.setValue(acrescentarModelo(diagnostico.value, modelo?.extras?.['descricao']));
    });
  }

  protected salvar() {
    // `atual` is read when the callback runs, not when the screen opens, so the pictures are
    // compared with the latest stored state. For a new assessment it is null.
    return this.salvarRegistro((avaliacao) =>
      this.clientes.salvarAvaliacaoCliente(this.cliente, avaliacao, this.atual),
    );
  }

  protected excluir() {
    return this.excluirRegistro('Você tem certeza que deseja excluir esta Avaliação?', (id) =>
      this.clientes.excluirAvaliacaoCliente(this.cliente, id),
    );
  }
}
