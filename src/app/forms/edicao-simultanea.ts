import { type AbstractControl, FormGroup } from '@angular/forms';
import { comMudancas } from '../core/data/writes';
import { ehRegistro } from '../core/utils/copiar';
import { iguais } from '../core/utils/diff-objetos';
import { juntarListas } from '../core/utils/juntar-listas';
import { isNull } from '../core/utils/opcoes';
import { valoresSimples } from './valores-simples';

type Campos = Record<string, unknown>;

/** A field, or a group of them, that two people may have edited at the same time. */
export interface Versoes {
  /** When the form took it. */
  antes: unknown;
  /** As the form has it. */
  meu: unknown;
  /** As it is stored by now. */
  agora: unknown;
}

/** Whether the form holds something else than the stored record; empty fields are no change of a missing value. */
export function mudou(doForm: unknown, guardado: unknown): boolean {
  const valor = valoresSimples(doForm);
  return !iguais(valor, valoresSimples(guardado)) && !(isNull(guardado) && vazio(valor));
}

/**
 * A group of fields, and a list of pictures or rows, is one value: what only somebody else has changed or added goes with
 * it as it is now. Of a group only the own changes are written, as those of somebody else may not be known here yet.
 */
export function juntar(controle: AbstractControl | null, versoes: Versoes): unknown {
  const campos = camposDoGrupo(controle, versoes);
  if (!campos) return juntarSeListas(versoes) ?? versoes.meu;
  const juntos = campos.map(({ campo, interno, ...versoes }) => [
    campo,
    versoes.agora === undefined || mudou(versoes.meu, versoes.antes)
      ? juntar(interno, versoes)
      : versoes.agora,
  ]);
  const grupo = Object.fromEntries(juntos);
  const mudados = campos.filter(({ meu, antes }) => mudou(meu, antes)).map(({ campo }) => campo);
  const retirados = Object.keys(versoes.agora ?? {}).filter((campo) => !(campo in grupo));
  return comMudancas(grupo, [...mudados, ...retirados]);
}

/** Where saving would replace a text or a choice of somebody else with another one: the paths of the fields. */
export function disputados(
  controle: AbstractControl | null,
  versoes: Versoes,
  caminho: string[],
): string[][] {
  const { antes, meu, agora } = versoes;
  if (!mudou(meu, antes) || !mudou(agora, antes) || !mudou(meu, agora)) return [];
  const campos = camposDoGrupo(controle, versoes);
  if (campos) {
    return campos.flatMap(({ campo, interno, ...um }) =>
      disputados(interno, um, [...caminho, campo]),
    );
  }
  return !juntarSeListas(versoes) && temTexto(agora) ? [caminho] : [];
}

export function valorEm(registro: unknown, caminho: readonly string[]): unknown {
  return caminho.reduce((valor, campo) => (valor as Campos | null | undefined)?.[campo], registro);
}

/** A copy of the record with another value there. */
export function comValorEm<T>(registro: T, [campo, ...abaixo]: string[], valor: unknown): T {
  const conteudo = abaixo.length
    ? comValorEm((registro as Campos | null)?.[campo], abaixo, valor)
    : valor;
  return { ...registro, [campo]: conteudo } as T;
}

/** Null for what is edited as one value, and for a group that somebody else has emptied. */
function camposDoGrupo(controle: AbstractControl | null, { antes, meu, agora }: Versoes) {
  const anterior = ehRegistro(antes) ? antes : {};
  // One that nobody has filled yet may be filled by two people at the same moment.
  const atual = isNull(antes) ? (agora ?? {}) : agora;
  if (!(controle instanceof FormGroup) || !ehRegistro(meu) || !ehRegistro(atual)) return null;
  const novos = Object.keys(atual).filter((campo) => !(campo in meu) && !(campo in anterior));
  return [...Object.keys(meu), ...novos].map((campo) => ({
    campo,
    interno: controle.get([campo]),
    antes: anterior[campo],
    meu: meu[campo],
    agora: atual[campo],
  }));
}

/** Null for what is no list, or one whose entries cannot be told apart. */
function juntarSeListas({ antes, meu, agora }: Versoes): unknown[] | null {
  const [minha, anterior, atual] = [meu, antes, agora].map((valor) => (isNull(valor) ? [] : valor));
  const listas = Array.isArray(minha) && Array.isArray(anterior) && Array.isArray(atual);
  return listas && mudou(atual, anterior) ? juntarListas(minha, anterior, atual) : null;
}

/** Something written or chosen from a list, at any depth: more than one press to enter again. */
function temTexto(valor: unknown): boolean {
  // Pictures get their address from the server once they have arrived: nobody else's change.
  if (ehRegistro(valor) && 'caminho' in valor) return false;
  if (Array.isArray(valor) || ehRegistro(valor)) return Object.values(valor).some(temTexto);
  return typeof valor === 'string' && valor !== '';
}

/** Also a group of fields of which none is filled in. */
function vazio(valor: unknown): boolean {
  return valor === null || (ehRegistro(valor) && Object.values(valor).every(vazio));
}
