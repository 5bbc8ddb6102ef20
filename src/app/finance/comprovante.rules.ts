import type { Pagamento } from './pagamento.model';

/** The client says that it is paid, and nobody has looked at the proof yet. */
export const comprovanteAguardando = (pgto: Pagamento | null | undefined): boolean =>
  !!pgto?.comprovante?.arquivo && !pgto.comprovante.validacao?.data;

/** For who deletes records, or takes money for them: proofs of their clients go with that. */
export function avisoComprovantes(
  registros: readonly ({ pgto?: Pagamento | null } | null | undefined)[],
): string {
  const quantos = registros.filter((um) => comprovanteAguardando(um?.pgto)).length;
  if (!quantos) return '';
  return quantos > 1
    ? `${quantos} comprovantes de pagamento, que clientes enviaram, ainda não foram validados e serão perdidos!`
    : 'Um comprovante de pagamento, que o cliente enviou, ainda não foi validado e será perdido!';
}

/** For who gives a record to another client: a proof shows the bank of who has sent it, and nobody else gets it. */
export const avisoComprovanteAlheio = ({ pgto }: { pgto?: Pagamento | null }): string | null =>
  comprovanteAguardando(pgto)
    ? 'O cliente anterior enviou um comprovante de pagamento, que ainda não foi validado e será perdido!'
    : null;
