import type { Provider, Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideIonicAngular } from '@ionic/angular/provide';
import { cdp } from 'vitest/browser';
import { I18n } from '../app/core/time/i18n';
import { I18N } from '../app/core/tokens';

/** A form takes no submit in its first moments. */
export const formularioPronto = () => new Promise((pronto) => setTimeout(pronto, 350));

/** Shows a component whose template holds form controls. */
export function mostrarCampos<T>(componente: Type<T>, ...providers: Provider[]) {
  TestBed.configureTestingModule({
    providers: [
      provideIonicAngular({ mode: 'md' }),
      { provide: I18N, useExisting: I18n },
      ...providers,
    ],
  });
  const fixture = TestBed.createComponent(componente);
  const elemento: HTMLElement = fixture.nativeElement;
  const achar = <E extends HTMLElement>(seletor: string) => elemento.querySelector<E>(seletor)!;
  return { fixture, tela: fixture.componentInstance, elemento, achar };
}

/** Key by key into the field with the focus, with no pause between the keys however busy the machine is. */
export function digitar(texto: string): void {
  for (const tecla of texto) document.execCommand('insertText', false, tecla);
}

/** As a phone's keyboard does that suggests words: it replaces what it has so far with each key, until the word is done. */
export async function compor(palavra: string): Promise<void> {
  const navegador = cdp() as unknown as { send(comando: string, dados: object): Promise<unknown> };
  for (let fim = 1; fim <= palavra.length; fim++) {
    await navegador.send('Input.imeSetComposition', {
      text: palavra.slice(0, fim),
      selectionStart: fim,
      selectionEnd: fim,
    });
    await new Promise(requestAnimationFrame);
  }
  await navegador.send('Input.insertText', { text: palavra });
}
