import { signal } from '@angular/core';
import type { FormGroup } from '@angular/forms';
import { comMudancas } from '../core/data/writes';
import { diffObjetos, iguais } from '../core/utils/diff-objetos';
import { isNull } from '../core/utils/opcoes';
import { comValorEm, disputados, juntar, mudou, valorEm, type Versoes } from './edicao-simultanea';
import { type ControlesDe, valoresGravados } from './escolha';
import { comForaDeOferta } from './fora-de-oferta';
import { valoresSimples } from './valores-simples';

export type Campos = Record<string, unknown>;

/**
 * A record on its way through a form, while others may store new versions of it: what of these the form takes, what the
 * user has changed, and what of that is written.
 */
export abstract class RegistroEmEdicao<T extends object = Campos> {
  abstract readonly formulario: FormGroup & { controls: ControlesDe<T> };

  /** The stored record as the form took it; null for a new one. */
  readonly guardado = signal<T | null>(null);
  /** Of the stored record, or of the one that was made of the form. */
  protected id: string | null = null;
  /** The stored record as it is by now, whether or not the form took it. */
  protected lido: T | null = null;
  /** What the form holds for fields that a record doesn't have. */
  protected iniciais: Campos | null = null;
  /**
   * What the form held when somebody first touched the screen after it was filled. Until then, whatever changes is the
   * work of controls that look up their options or choose the only one, and not a change.
   */
  protected valorAtual: Campos | null = null;
  /** The same right after the stored version was taken, before any control had looked at it. */
  private tomado: Campos = {};
  private readonly bloqueados = new Set<string>();

  /** True when there is something to lose. */
  mudanca(): boolean {
    return this.valorAtual !== null && diffObjetos(this.valorAtual, this.valores());
  }

  /** Fields that this person may see but not change: of a stored record they are never written. */
  protected bloquear(...campos: (keyof T & string)[]): void {
    for (const campo of campos) {
      this.bloqueados.add(campo);
      this.formulario.get(campo)?.disable({ emitEvent: false });
    }
  }

  /** The record as the form has it: every field, disabled ones included, choices as their plain values. */
  protected registro(): T {
    return valoresGravados(this.formulario) as T;
  }

  /** A stored record as the form shows it, where that differs: with defaults for what it lacks, or its old forms made new. */
  protected paraFormulario(registro: T): object {
    return registro;
  }

  /** Takes a stored version into the form, of a later one what is new: half a phone number is no value yet, and would be gone. */
  protected tomar(registro: T): void {
    const anterior = this.guardado();
    const iniciais = (this.iniciais ??= {});
    const removidos = Object.keys(anterior ?? {})
      .filter((campo) => !(campo in registro) && this.formulario.get(campo))
      .map((campo) => [campo, iniciais[campo] ?? null]);
    const antes = (anterior && this.paraFormulario(anterior)) as Campos | null;
    const novos = Object.entries(this.paraFormulario(registro)).filter(
      ([campo, valor]) => !antes || !iguais(valor, antes[campo]),
    );
    const campos = Object.fromEntries([...removidos, ...novos]);
    this.formulario.patchValue(campos);
    this.guardado.set(registro);
    this.valorAtual = null;
    const valores = this.valores();
    for (const campo of Object.keys(antes ? campos : valores)) this.tomado[campo] = valores[campo];
  }

  /** Sets fields that follow from others. By themselves they are no change of the user's. */
  protected derivar(campos: Campos): void {
    this.formulario.patchValue(campos);
    const atuais = this.valores();
    for (const campo of Object.keys(campos)) {
      this.tomado[campo] = atuais[campo];
      if (this.valorAtual) this.valorAtual[campo] = atuais[campo];
    }
  }

  /** Takes defaults and answers that arrive later into fields that nobody has changed; they are no change of the user's. */
  protected completar(campos: Campos): void {
    const atuais = this.valores();
    for (const [campo, valor] of Object.entries(campos)) {
      const tocado = this.valorAtual && !iguais(this.valorAtual[campo], atuais[campo]);
      if (!tocado) this.derivar({ [campo]: valor });
    }
  }

  /** Defaults that arrive later, for the fields that the stored record doesn't have. */
  protected completarAusentes(campos: Campos): void {
    const guardado = this.guardado() ?? {};
    this.iniciais = { ...this.iniciais, ...campos };
    this.completar(
      Object.fromEntries(Object.entries(campos).filter(([campo]) => !(campo in guardado))),
    );
  }

  /**
   * What a save writes: of a stored record the fields that differ from the version that the form took, so that what
   * somebody else changed meanwhile stays; all of a new one.
   */
  protected alteracoes(): Partial<T> {
    const campos = Object.entries(this.registro())
      .filter(([campo, valor]) => !this.guardado() || this.alterou(campo, valor))
      .map(([campo, valor]) => [
        campo,
        juntar(this.formulario.get(campo), this.versoes(campo, valor)),
      ]);
    return { ...Object.fromEntries(campos), ...(this.id && { id: this.id }) } as Partial<T>;
  }

  /**
   * For what is replaced as a whole: the changes over the record as it is stored by now. Where it is a map within another
   * record, only the changes are written.
   */
  protected inteiro(alteracoes: Partial<T>): T {
    const registro = this.registro();
    const atual: Campos = { ...registro, ...this.lido, ...alteracoes };
    const campos = Object.keys(registro);
    return comMudancas(
      Object.fromEntries(campos.map((campo) => [campo, atual[campo]])),
      campos.filter((campo) => campo in alteracoes),
    ) as T;
  }

  /** The paths of the fields in which saving would replace what somebody else has written meanwhile. */
  protected disputados(): string[][] {
    return Object.entries(this.registro())
      .filter(([campo, valor]) => this.alterou(campo, valor))
      .flatMap(([campo, valor]) =>
        disputados(this.formulario.get(campo), this.versoes(campo, valor), [campo]),
      );
  }

  /** Takes what somebody else has stored there into the form. */
  protected aceitar(caminho: string[]): void {
    const campo = this.formulario.get(caminho);
    if (!campo) return;
    campo.patchValue(valorEm(this.paraFormulario(this.lido!), caminho) ?? null);
    const valor = () => valorEm(this.valores(), caminho);
    this.guardado.update((guardado) => comValorEm(guardado, caminho, valorEm(this.lido, caminho)));
    this.tomado = comValorEm(this.tomado, caminho, valor());
    // Once its control has looked at it: what that makes of it is no change.
    queueMicrotask(() => (this.valorAtual &&= comValorEm(this.valorAtual, caminho, valor())));
  }

  /** A required choice is there as long as the record keeps it, also when it is out of use and the field looks empty. */
  protected dispensarMantidos(): void {
    for (const [campo, controle] of Object.entries(this.formulario.controls)) {
      const mantido = !isNull(this.completo(campo, null));
      if (mantido && controle.hasError('required')) controle.setErrors(null);
    }
  }

  private alterou(campo: string, valor: unknown): boolean {
    return !this.bloqueados.has(campo) && mudou(this.completo(campo, valor), this.antes(campo));
  }

  private versoes(campo: string, meu: unknown): Versoes {
    const agora = (this.lido as Campos | null)?.[campo];
    return { antes: this.antes(campo), meu: this.completo(campo, meu), agora };
  }

  /** The field as the form has it, with what its control could not show. */
  private completo(campo: string, valor: unknown): unknown {
    if (!this.valorAtual) return valor;
    const guardado = (this.guardado() as Campos | null)?.[campo];
    const [tomado, mostrado] = [this.tomado[campo], this.valorAtual[campo]];
    return comForaDeOferta(valor, { guardado, tomado, mostrado });
  }

  /**
   * What a change of the field is held against. The form's default for a field that the record lacked is none over what
   * somebody else has stored there meanwhile.
   */
  private antes(campo: string): unknown {
    const guardado = (this.guardado() ?? {}) as Campos;
    const alheio = !(campo in guardado) && campo in (this.lido ?? {});
    return (alheio ? this.valorAtual : guardado)?.[campo];
  }

  protected valores(): Campos {
    return valoresSimples(this.registro()) as Campos;
  }
}
