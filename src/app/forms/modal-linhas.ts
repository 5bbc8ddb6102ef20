import { Directive, inject, input, type OnInit } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormArray, FormGroup } from '@angular/forms';
import { map } from 'rxjs';
import { type FecharModal, ModaisService } from '../core/dialogs/modais.service';
import { diffObjetos } from '../core/utils/diff-objetos';
import { valoresGravados } from './escolha';

/**
 * The base of dialogs that edit a list as rows, which can be added, moved and removed (`form-botoes-ordem-campos`). A
 * dialog says what a row is made of; the list is null when no row is left.
 */
@Directive()
export abstract class ModalLinhas<T extends object> implements OnInit {
  private readonly modais = inject(ModaisService);

  readonly valor = input<readonly T[] | null>();
  readonly fechar = input.required<FecharModal<T[] | null>>();

  protected readonly itens = new FormArray<FormGroup>([]);
  protected readonly formulario = new FormGroup({ itens: this.itens });
  protected readonly linhas = toSignal(
    this.itens.valueChanges.pipe(map(() => [...this.itens.controls])),
    { initialValue: [] },
  );
  /** The rows as the dialog opened with them. */
  private valorAtual: unknown;

  /** The controls of one row, for a stored item or a new one. */
  protected abstract criarLinha(item?: T): FormGroup;

  ngOnInit(): void {
    for (const item of this.valor() ?? []) this.itens.push(this.criarLinha(item));
    this.comoAbriu();
  }

  /** What stands in the rows now is no change. */
  protected comoAbriu(): void {
    this.valorAtual = this.lista();
  }

  protected adicionarItem(): void {
    this.itens.push(this.criarLinha());
  }

  /** The rows as they are stored. */
  protected lista(): T[] {
    return this.itens.controls.map((linha) => valoresGravados(linha) as T);
  }

  protected async fecharModal(): Promise<void> {
    const mudou = diffObjetos(this.valorAtual, this.lista());
    const pergunta = 'Você tem certeza que deseja descartar estas alterações?';
    if (mudou && !(await this.modais.confirmacao(pergunta))) return;
    await this.fechar()({ role: 'fechar' });
  }

  protected salvar(): void {
    const lista = this.lista();
    void this.fechar()({ role: 'salvar', data: lista.length ? lista : null });
  }
}
