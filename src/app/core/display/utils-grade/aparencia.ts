import { themeQuartz } from 'ag-grid-community';

const ALTURA_LINHA = 44;

/** How high a table with few rows has to be, its heading and scroll bar included. */
export const alturaGrade = (linhas: number): number => (linhas + 1) * ALTURA_LINHA + 18;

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
  headerFontSize: 13,
  cellHorizontalPadding: 10,
  rowHeight: ALTURA_LINHA,
  headerHeight: ALTURA_LINHA,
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
  ariaRowSelectionDisabled: 'Esta linha não pode ser marcada',
  ariaHeaderSelection: 'Marcar todas as linhas',
  ariaChecked: 'marcada',
  ariaUnchecked: 'não marcada',
};
