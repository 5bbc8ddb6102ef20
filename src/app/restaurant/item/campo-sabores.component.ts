/*
 * Keeps the chosen flavours as a list in which the same one may stand several times, so entries
 * are addressed by position and not by id. What the user does goes through `escolher`, which fits
 * the list to the offered flavours and to the maximum before it is stored and reported. An effect
 * does the same fitting when the value, the menu or the maximum changes from elsewhere. The form
 * may hold null while the page still shows a list that is too short.
 */
import { ChangeDetectionStrategy, Component, computed, effect, input } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { IonCard } from '@ionic/angular/ion-card';
import { UtilsFormatarValorPipe } from '../../core/display/utils-formatar-valor.pipe';
import { iguais } from '../../core/utils/diff-objetos';
import { FormOpcaoAvatarComponent } from '../../forms/form-opcao/form-opcao-avatar.component';
import { ValueControl } from '../../forms/value-control';
import type { NoSabor } from '../cardapio-publicado.model';
import type { SaborItem } from '../pedido.model';
import { escolherSabores } from '../precos.rules';
import { CampoIngredientesComponent } from '../widgets/campo-ingredientes.component';

/** The flavours of an item, each with its ingredients. The form gets them once there are enough. */
@Component({
  selector: 'app-campo-sabores',
  imports: [
    CampoIngredientesComponent,
    FormOpcaoAvatarComponent,
    FormsModule,
    IonCard,
    UtilsFormatarValorPipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './campo-sabores.component.html',
  styleUrl: './campo-sabores.component.css',
})
export class CampoSaboresComponent extends ValueControl<SaborItem[]> {
  /** As the published menu offers them. */
  readonly sabores = input<readonly NoSabor[] | null>();
  /** The most that one may choose. */
  readonly quantidade = input(1);
  /** The least. */
  readonly quantidadeObrigatoria = input(1);

  protected readonly titulo = computed(() => {
    const [minimo, maximo] = [this.quantidadeObrigatoria(), this.quantidade()];
    if (maximo === 1) return 'Escolha um sabor';
    // With 2 and 2 the title asks for '2 sabores', with 1 and 3 for 'de 1 à 3 sabores'.
    const quantos = minimo === maximo ? maximo : `de ${minimo} à ${maximo}`;
    return `Escolha ${quantos} sabores (que podem ser repetidos)`;
  });

  constructor() {
    super();
    // What was written, as today's menu has it.
    effect(() => {
      const escolhidos = this.valor() ?? [];
      // Until the flavours are there, the written value stays as it is. The effect also follows
      // `quantidade`, which `montar` reads.
      const oferecidos = this.sabores() && this.montar(escolhidos);
      // The effect depends on the value that it sets, and `montar` gives a new array each time:
      // only a comparison of the contents keeps it from starting itself again and again.
      if (!oferecidos || iguais(oferecidos, escolhidos)) return;
      this.valor.set(oferecidos);
      // A form must not change while the page is being drawn.
      queueMicrotask(() => this.relatar());
    });
  }

  protected adicionarSabor({ valor, label }: NoSabor): void {
    this.escolher([...(this.valor() ?? []), { id: valor, nome: label }]);
  }

  protected removerSabor(posicao: number): void {
    // Only the tapped one goes, even when the same flavour was chosen twice.
    this.escolher(this.valor()!.filter((_, i) => i !== posicao));
  }

  protected mudarIngredientes(posicao: number, ingredientes: SaborItem['ingredientes']): void {
    this.escolher(
      this.valor()!.map((sabor, i) => (i === posicao ? { ...sabor, ingredientes } : sabor)),
    );
  }

  protected ingredientesDe(sabor: SaborItem) {
    // Undefined for a flavour that the menu does not offer, or one without ingredients to choose.
    return this.sabores()?.find(({ valor }) => valor === sabor.id)?.extras?.ingredientes;
  }

  protected nomes(sabor: NoSabor): string {
    return (sabor.extras?.ingredientes ?? []).map(({ nome }) => nome).join(', ');
  }

  private escolher(sabores: SaborItem[]): void {
    const escolhidos = this.montar(sabores);
    // One flavour too many ends here: with a maximum of 2, `montar` cuts the third off, the list
    // equals the one before, and the form hears nothing.
    if (iguais(escolhidos, this.valor())) return;
    this.valor.set(escolhidos);
    this.relatar();
    this.componenteTocado();
  }

  private montar(sabores: SaborItem[]): SaborItem[] {
    return escolherSabores(this.sabores(), sabores).slice(0, this.quantidade());
  }

  private relatar(): void {
    const escolhidos = this.valor() ?? [];
    // With a least of 2 and one chosen, the form gets null, which its required validator takes as
    // missing. The one chosen stays in `valor`, so the user can go on from there.
    this.propagarMudanca(escolhidos.length < this.quantidadeObrigatoria() ? null : escolhidos);
  }
}
