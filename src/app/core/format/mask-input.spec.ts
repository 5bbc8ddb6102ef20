/*
 * Types into an input in the browser and checks the text, and in one case the caret, that the
 * options from mascaraCampo leave behind. Each case opens its own input with a formatting function
 * and edits it by key presses; the two shared variables hold input and mask until the clean-up
 * after it.
 */
import { Maskito } from '@maskito/core';
import { userEvent } from 'vitest/browser';
import { formatarInformacao, type ChaveMascara } from './masks';
import { mascaraCampo } from './mask-input';
import { formatarValor } from './numbers';

describe('mascaraCampo', () => {
  let campo: HTMLInputElement;
  let mascara: Maskito;

  const abrir = (formatar: (texto: string) => string, pelaDireita?: boolean) => {
    campo = document.body.appendChild(document.createElement('input'));
    mascara = new Maskito(campo, mascaraCampo(formatar, pelaDireita));
    // Key presses go to the focused element, so this has to come before any typing.
    campo.focus();
  };
  const por = (chave: ChaveMascara) => (texto: string) => formatarInformacao(chave, texto, []);

  afterEach(() => {
    mascara.destroy();
    campo.remove();
  });

  it('masks while typing and keeps the caret where the text is edited', async () => {
    abrir(por('cpf'));
    await userEvent.keyboard('12345678901');
    expect(campo.value).toBe('123.456.789/01');
    campo.setSelectionRange(2, 2);
    await userEvent.keyboard('{Backspace}');
    // The ten digits left are grouped afresh, and the caret stays behind the 1, where the next key
    // puts the 2 back.
    expect(campo.value).toBe('134.567.890/1');
    await userEvent.keyboard('2');
    expect([campo.value, campo.selectionStart]).toEqual(['123.456.789/01', 2]);
  });

  it('deletes through a separator', async () => {
    abrir(por('cep'));
    // Six digits show as "01310-1"; the first deletion takes the hyphen along with the 1, since a
    // pattern ends at its last filled place.
    await userEvent.keyboard('013101{Backspace}{Backspace}{Backspace}');
    expect(campo.value).toBe('013');
  });

  it('takes a text of several words', async () => {
    abrir(por('cardHolder'));
    await userEvent.keyboard('ana lima');
    expect(campo.value).toBe('ANA LIMA');
    campo.setSelectionRange(3, 3);
    await userEvent.keyboard(' b.');
    expect(campo.value).toBe('ANA B LIMA');
  });

  it('keeps a hyphen where it was typed, and leaves out what may not be there', async () => {
    abrir(por('bucket'));
    await userEvent.keyboard('minha-Loja- 2');
    expect(campo.value).toBe('minha-oja-2');
    campo.setSelectionRange(6, 6);
    // The capital is dropped and the caret stays at 6, so the small l lands right behind the
    // hyphen.
    await userEvent.keyboard('Ll');
    expect(campo.value).toBe('minha-loja-2');
  });

  it('shifts amounts in from the right', async () => {
    abrir((texto) => formatarValor(texto, 'valor'), true);
    await userEvent.keyboard('123456');
    expect(campo.value).toBe('1.234,56');
    await userEvent.keyboard('{Backspace}');
    expect(campo.value).toBe('123,45');
  });
});
