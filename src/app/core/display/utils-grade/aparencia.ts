import { themeQuartz } from 'ag-grid-community';

/** The app's own colours and type, which an establishment's replace. */
export const TEMA = themeQuartz.withParams({
  accentColor: 'var(--ion-color-primary)',
  backgroundColor: 'var(--ion-card-background)',
  borderColor: 'var(--ion-border-color)',
  foregroundColor: 'var(--ion-text-color)',
  headerBackgroundColor: 'var(--ion-color-light)',
  headerFontWeight: 600,
  fontFamily: 'var(--ion-font-family)',
  fontSize: 14,
  rowHeight: 44,
  headerHeight: 44,
  wrapperBorderRadius: 12,
});

export const TEXTOS = {
  noRowsToShow: 'Nenhum registro encontrado!',
  loadingOoo: 'Carregando...',
  ariaSortableColumn: 'Pressione ENTER para ordenar',
  ariaRowSelect: 'Pressione ESPAÇO para marcar a linha',
  ariaRowDeselect: 'Pressione ESPAÇO para desmarcar a linha',
  ariaRowToggleSelection: 'Pressione ESPAÇO para marcar ou desmarcar a linha',
  ariaRowSelectAll: 'Pressione ESPAÇO para marcar ou desmarcar todas as linhas',
  ariaHeaderSelection: 'Coluna com marcação das linhas',
  ariaSelectAllCells: 'Marcar todas as linhas',
};
