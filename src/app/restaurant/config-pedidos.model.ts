/** Document "restaurante/configuracoes" below the establishment. */
export interface ConfigPedidos {
  /** What the menu is called. */
  labelCardapio?: string | null;
  /** The menu's button on the home page; none without it. */
  labelBotaoCardapioTelaInicial?: string | null;
}
