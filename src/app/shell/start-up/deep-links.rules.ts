/** Addresses at which the app may be opened from outside. */
const ACEITOS = [
  // An establishment by its short name or id, and pages of the app itself.
  /^\/(e\/)?[\w-]+$/,
  /^\/e\/\w+\/a(\/(agende-agora|meus-horarios))?$/,
  /^\/e\/\w+\/r\/(inicio|cardapio|pedidos)$/,
];

export const linkAceito = (caminho: string): boolean =>
  ACEITOS.some((padrao) => padrao.test(caminho));
