import { booleanAttribute, computed, Directive, input, signal } from '@angular/core';
import { iguais } from '../../core/utils/diff-objetos';
import type { Opcao } from '../../core/utils/opcao.model';
import { obterTodasOpcoes } from '../../core/utils/opcoes';
import { ValueControl } from '../value-control';
import {
  type OpcoesEscolhidas,
  lerEscolha,
  marcar,
  opcoesMarcadas,
  resolverEscolha,
} from './escolha.rules';

/**
 * The base of the controls that choose among options shown on the page. The form may write plain values: they come
 * back to it as the records of the options list, and what that list does not hold is dropped.
 */
@Directive()
export abstract class ChoiceControl extends ValueControl<OpcoesEscolhidas> {
  /** One option is the value, or else a list of them. */
  readonly marcarSomenteUm = input(true, { transform: booleanAttribute });

  /** Null until there are options; a written value waits for them as it is. */
  protected readonly opcoesAtuais = signal<Opcao[] | null>(null);
  protected readonly todasOpcoes = computed(
    () => new Map(obterTodasOpcoes(this.opcoesAtuais()).map((opcao) => [opcao.valor, opcao])),
  );
  protected readonly marcadas = computed(() => opcoesMarcadas(this.valor()));
  protected readonly marcados = computed(() => new Set(this.marcadas().map(({ valor }) => valor)));

  override writeValue(valor: unknown): void {
    super.writeValue(valor);
    this.setarValorOpcoes();
  }

  protected override converter(valor: unknown): OpcoesEscolhidas {
    return lerEscolha(valor, this.marcarSomenteUm(), this.valor());
  }

  /** @param alternar false marks the option also when it is marked already */
  marcarOpcao(opcao: Opcao, alternar = true): void {
    const marcada = !alternar || !this.marcados().has(opcao.valor);
    this.escolher(marcar(this.valor(), opcao, marcada, this.marcarSomenteUm()));
  }

  protected escolher(escolha: OpcoesEscolhidas): void {
    this.mudar(resolverEscolha(escolha, this.todasOpcoes()));
  }

  protected tomarOpcoes(opcoes: Opcao[]): void {
    const primeiras = !this.opcoesAtuais();
    this.opcoesAtuais.set(opcoes);
    this.setarValorOpcoes(primeiras);
  }

  private setarValorOpcoes(primeiras = false): void {
    if (!this.opcoesAtuais()) return;
    const escolha = resolverEscolha(this.valor(), this.todasOpcoes());
    const anterior = this.valor();
    // The same options that come anew are no new choice: what follows from one must not happen again.
    if (escolha === anterior || (!primeiras && iguais(escolha, anterior))) return;
    this.valor.set(escolha);
    this.devolver(escolha, primeiras);
  }
}
