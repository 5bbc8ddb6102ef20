import { Directive, ElementRef, inject } from '@angular/core';
import type { FormGroup } from '@angular/forms';
import { Store } from '@ngxs/store';
import { comLoading } from '../core/dialogs/com-loading';
import { ModaisService } from '../core/dialogs/modais.service';
import { VoltarParaTelaAnterior } from '../core/navigation/navegacao.actions';
import { diffObjetos } from '../core/utils/diff-objetos';
import type { TelaComAlteracoes } from './alteracoes-pendentes.guard';
import { valoresSimples } from './valores-simples';

/**
 * The base of the screens that edit one record. A screen gives its form, fills it with `preencher` for every stored
 * version that arrives, and saves with `salvarRegistro`:
 *
 *     protected readonly dados$ = this.formUtils.combineLatestObj({
 *       mesa: this.mesas.obterMesa(this.id).pipe(tap((mesa) => mesa && this.preencher(mesa))),
 *     });
 *     protected salvar() {
 *       return this.salvarRegistro(() => this.mesas.salvarMesa(this.registro()));
 *     }
 *
 * Its route carries the leave question, which asks `mudanca`.
 */
@Directive()
export abstract class TelaEdicao<
  T extends object = Record<string, unknown>,
> implements TelaComAlteracoes {
  abstract readonly formulario: FormGroup;
  submit = false;

  protected readonly modais = inject(ModaisService);
  protected readonly store = inject(Store);
  protected readonly comLoading = comLoading();

  /**
   * What the form held when somebody first touched the screen after it was filled. Until then, whatever changes is the
   * work of controls that look up their options or choose the only one, and not a change.
   */
  private valorAtual: Record<string, unknown> | null = null;

  constructor() {
    // Ahead of use: who loses the connection here must still be able to leave.
    import('./alteracoes-pendentes.guard').catch(() => undefined);

    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    const tocar = () => (this.valorAtual ??= this.valores());
    for (const evento of ['pointerdown', 'keydown', 'input']) {
      // Before the control sees it.
      host.addEventListener(evento, tocar, { capture: true });
    }
  }

  /** True when there is something to lose. */
  mudanca(): boolean {
    return this.valorAtual !== null && diffObjetos(this.valorAtual, this.valores());
  }

  /** The record as it is saved: the form's values, disabled fields included. Screens turn their options back here. */
  protected registro(): T {
    return this.formulario.getRawValue() as T;
  }

  /** Takes a stored version into the form, unless somebody has changed it meanwhile: live data never overwrites typing. */
  protected preencher(registro: object): void {
    if (this.submit || this.mudanca()) return;
    this.formulario.patchValue(registro);
    this.valorAtual = null;
  }

  /** Takes defaults and answers that arrive later into fields that nobody has changed; they are no change of the user's. */
  protected completar(campos: Record<string, unknown>): void {
    const atuais = this.valores();
    for (const [campo, valor] of Object.entries(campos)) {
      const base = this.valorAtual;
      if (base && diffObjetos({ campo: base[campo] }, { campo: atuais[campo] })) continue;
      this.formulario.get(campo)?.setValue(valor);
      if (base) base[campo] = this.valores()[campo];
    }
  }

  /** Saves and goes back. When it was not saved, the screen stays with all that was typed, and the reason is shown. */
  protected async salvarRegistro(
    salvar: () => Promise<unknown>,
    mensagem = 'Salvando...',
  ): Promise<boolean> {
    if ((await this.comLoading(mensagem, salvar)) === null) return false;
    this.submit = true;
    this.sair();
    return true;
  }

  /** Asks first; for deleting and for taking out of use. */
  protected async excluirRegistro(
    pergunta: string,
    excluir: () => Promise<unknown>,
    mensagem = 'Excluindo...',
  ): Promise<boolean> {
    if (!(await this.modais.confirmacao(pergunta, 'Atenção'))) return false;
    return this.salvarRegistro(excluir, mensagem);
  }

  /** Where the screen leads once it has saved. */
  protected sair(): void {
    this.store.dispatch(new VoltarParaTelaAnterior());
  }

  private valores(): Record<string, unknown> {
    return valoresSimples(this.registro()) as Record<string, unknown>;
  }
}
