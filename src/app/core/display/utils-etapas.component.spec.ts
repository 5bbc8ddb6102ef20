/*
 * Renders the dots and reads them back as a string, 1 for a filled one and 0 for an empty one.
 */
import { TestBed } from '@angular/core/testing';
import { radioButtonOn } from 'ionicons/icons';
import { UtilsEtapasComponent } from './utils-etapas.component';

// Without a number of steps done all are filled, and zero steps still show one dot.
it.each([
  [4, 1, '1000'],
  [3, undefined, '111'],
  [0, 0, '0'],
])('shows %s steps with %s done', async (etapas, etapa, esperado) => {
  const tela = TestBed.createComponent(UtilsEtapasComponent);
  tela.componentRef.setInput('etapas', etapas);
  tela.componentRef.setInput('etapa', etapa);
  await tela.whenStable();
  const icones = [...tela.nativeElement.querySelectorAll('ion-icon')] as { icon: string }[];
  expect(icones.map(({ icon }) => (icon === radioButtonOn ? '1' : '0')).join('')).toBe(esperado);
});
