/*
 * Edits a combo: its items, its price and, for items that have variations, the one that belongs to
 * it. The fields for variations are not fixed: when the chosen items change, `dados$` looks them
 * up in the menu and has `criarCamposVariacoes` add the controls that are missing. Controls are
 * not taken away again, so the form may hold more choices than the combo has items. `registro`
 * settles that on saving, by joining the stored and the typed choices and keeping those of the
 * chosen items.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { combineLatest, map, startWith, tap } from 'rxjs';
import type { Imagem } from '../../../core/files/imagem.model';
import { mudanca } from '../../../core/utils/mudanca';
import { escolha } from '../../../forms/escolha';
import { FormCampoMarcarComponent } from '../../../forms/form-campo-marcar/form-campo-marcar.component';
import { FormCampoNumericoComponent } from '../../../forms/form-campo-numerico/form-campo-numerico.component';
import { IMPORTS_EDICAO } from '../../../forms/imports-formulario';
import { TelaEdicao } from '../../../forms/tela-edicao';
import { ArqCampoImagemComponent } from '../../../media/files/arq-campo-imagem/arq-campo-imagem.component';
import type { Combo, VariacaoEscolhida } from '../../../restaurant/cardapio.model';
import type { NoItem } from '../../../restaurant/cardapio-publicado.model';
import { filtrarCardapio } from '../../../restaurant/cardapio.rules';
import { CardapioService } from '../../../restaurant/cardapio.service';
import { obterItem } from '../../../restaurant/precos.rules';
import { CampoVariacoesComponent } from '../../../restaurant/widgets/campo-variacoes.component';

/** Items that are offered together with another one, each in the variation that belongs to the combo. */
@Component({
  selector: 'app-combos',
  imports: [
    ArqCampoImagemComponent,
    CampoVariacoesComponent,
    FormCampoMarcarComponent,
    FormCampoNumericoComponent,
    IMPORTS_EDICAO,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './combos.component.html',
})
export class CombosComponent extends TelaEdicao<Combo> {
  private readonly cardapio = inject(CardapioService);

  /** By item. Of one that was taken out the choice stays, in case it comes back. */
  private readonly variacoes = new FormGroup<Record<string, FormControl<VariacaoEscolhida | null>>>(
    {},
  );

  /**
   * `variacoes` is empty at first and grows with the items. The price is required but may be 0.
   */
  readonly formulario = new FormGroup({
    nome: new FormControl('', { nonNullable: true, validators: Validators.required }),
    foto: new FormControl<Imagem | null>(null),
    itens: escolha<string[]>(null, Validators.required),
    variacoes: this.variacoes,
    valor: new FormControl<number | null>(null, [Validators.required, Validators.min(0)]),
    ativo: escolha<boolean>(true, Validators.required),
    ordem: new FormControl<number | null>(null),
  });

  /**
   * An item that the combo holds but the menu no longer publishes is added to the choices; one out
   * of use that the combo does not hold stays out. `startWith(null)` lets the list of items with
   * variations begin empty instead of waiting for a first choice. Its `tap` comes last, so the
   * controls exist before the list is passed on to whoever shows a field for each item.
   */
  protected readonly dados$ = this.formUtils.combineLatestObj({
    combo: this.lerRegistro('combo', (id) => this.cardapio.obterCombo(id)),
    cardapio: combineLatest([
      this.cardapio.obterCategoriasCardapio(),
      this.cardapio.obterOpcoesCardapio(),
      this.cardapio.obterOpcoesItem(),
      toObservable(this.guardado),
    ]).pipe(
      // What the combo holds already can be out of use by now, and still belongs to it.
      map(([cardapio, publicados, itens, combo]) => [
        // An empty category would be taken for an item.
        ...filtrarCardapio(cardapio),
        ...itens.filter(
          ({ valor }) => combo?.itens?.includes(`${valor}`) && !publicados.has(`${valor}`),
        ),
      ]),
    ),
    comVariacoes: combineLatest([
      mudanca<string[] | null>(this.formulario.controls.itens, true, true).pipe(startWith(null)),
      this.cardapio.obterOpcoesCardapio(),
    ]).pipe(
      map(([itens, cardapio]) =>
        (itens ?? [])
          .map((id) => obterItem(cardapio, id))
          .filter((item): item is NoItem => !!item?.extras.variacoes),
      ),
      tap((itens) => this.criarCamposVariacoes(itens)),
    ),
  });

  protected override registro(): Combo {
    // The typed choices are spread over the stored ones further down, so a field that was emptied
    // wins over what was stored.
    const combo = super.registro();
    // Without a field there is nothing to choose from at the moment: what was chosen stays.
    const variacoes = { ...this.guardado()?.variacoes, ...combo.variacoes };
    // With items a and b, stored choices for a and c, and an empty field for b, only a remains: c
    // is not in the combo, and b has nothing chosen.
    const escolhidas = (combo.itens ?? [])
      .map((id) => [id, variacoes[id]])
      .filter(([, variacao]) => variacao);
    return { ...combo, variacoes: Object.fromEntries(escolhidas) };
  }

  protected salvar() {
    return this.salvarRegistro((combo) => this.cardapio.salvarCombo(combo));
  }

  protected excluir() {
    return this.excluirRegistro('Você tem certeza que deseja excluir este Combo?', (id) =>
      this.cardapio.excluirCombo(id),
    );
  }

  /**
   * Runs again whenever the items or the menu change, so it must be harmless to repeat.
   */
  private criarCamposVariacoes(itens: NoItem[]): void {
    for (const { valor: id } of itens) {
      // Replacing the control would lose what was chosen in it since.
      if (this.variacoes.contains(id)) continue;
      // Starts from the stored choice; null for a new combo or an item just added.
      const guardada = this.guardado()?.variacoes?.[id] ?? null;
      // Adding a field is not an edit, so the form emits no change for it.
      this.variacoes.addControl(id, new FormControl(guardada), { emitEvent: false });
    }
  }
}
