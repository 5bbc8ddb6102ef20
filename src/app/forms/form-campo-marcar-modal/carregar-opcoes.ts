/** Loads the dialog in which a control offers what it does not show itself. */
export const carregarOpcoes = () =>
  import('./form-campo-marcar-modal.component').then((m) => m.FormCampoMarcarModalComponent);
