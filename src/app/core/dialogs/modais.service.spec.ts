/*
 * Runs the dialog service against real Ionic overlays, with the store and the router set up, and
 * answers dialogs through clicks, keys and navigation. Where a call resolves only with the answer,
 * a test starts it without awaiting, waits for the overlay to show, acts on it and then awaits the
 * result; awaiting first would hang. The small components serve as dialog contents and as the
 * routed screen. The store's count of open overlays must be back at zero after each test, or the
 * next one would start with leftovers.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl, FormGroup, ReactiveFormsModule } from '@angular/forms';
import { provideRouter } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { provideIonicAngular } from '@ionic/angular/provide';
import { provideStore, Store } from '@ngxs/store';
import { firstValueFrom, Subject, throwError } from 'rxjs';
import { userEvent } from 'vitest/browser';
import { JanelaToques } from '../display/janela-toques';
import { NavegarPara } from '../navigation/navegacao.actions';
import { NavegacaoState } from '../navigation/navegacao.state';
import { comLoading, type ComLoading } from './com-loading';
import { NavModalComponent } from './nav-modal/nav-modal.component';
import { type FecharModal, ModaisService } from './modais.service';

/**
 * Answers with its own input as data, so one click shows both that inputs arrive and that data and
 * role are handed back.
 */
@Component({
  template: `<button (click)="fechar()({ data: nome(), role: 'escolheu' })">{{ nome() }}</button>`,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
class EscolhaComponent {
  /**
   * The selector 'ion-modal.modal-escolha' below finds the dialog only if the service puts this
   * class on the overlay.
   */
  static readonly classeModal = 'modal-escolha';
  readonly nome = input('');
  /**
   * Reading a required input that was not set throws. No test passes this one, so the service has
   * to supply it.
   */
  readonly fechar = input.required<FecharModal>();
}

/**
 * Has a title, which the dialog's accessible name is expected to repeat, and an ion-button, whose
 * text is drawn inside a shadow root.
 */
@Component({
  selector: 'app-com-moldura',
  imports: [IonButton, NavModalComponent],
  template: `<nav-modal titulo="Cartões" (sair)="fechar()({ role: 'fechar' })">
    <ion-button acao>Salvar</ion-button>
  </nav-modal>`,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
class ComMolduraComponent {
  readonly fechar = input.required<FecharModal>();
}

@Component({
  selector: 'app-com-formulario',
  imports: [ReactiveFormsModule],
  template: `<form [formGroup]="formulario"><input formControlName="nome" /></form>`,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
class ComFormularioComponent {
  readonly fechar = input.required<FecharModal>();
  readonly formulario = new FormGroup({ nome: new FormControl('') });
}

/**
 * Fails while it is being created, which the service must turn into a result instead of a
 * rejection.
 */
@Component({
  selector: 'app-quebrado',
  template: '',
  changeDetection: ChangeDetectionStrategy.OnPush,
})
class QuebradoComponent {
  constructor() {
    throw new Error('sem dados');
  }
}

/**
 * Shown for every path, so a test can navigate anywhere without a route of its own.
 */
@Component({ template: '', changeDetection: ChangeDetectionStrategy.OnPush })
class TelaComponent {}

describe('Dialogs', () => {
  let modais: ModaisService;
  let store: Store;
  let executar: ComLoading;

  const abertos = () => store.snapshot().NavegacaoState.modais as number;
  // Ionic keeps an overlay that is not presented in the document under the class overlay-hidden,
  // so the tag alone would be found too early. Throwing makes waitFor try again.
  const visivel = <T extends HTMLElement>(seletor: string) =>
    vi.waitFor(() => {
      const achado = document.querySelector<T>(`${seletor}:not(.overlay-hidden)`);
      if (!achado) throw new Error(`${seletor} is not shown`);
      return achado;
    });
  // Compares the whole trimmed text and sees only buttons outside shadow roots. Without a match it
  // gives undefined, and the click that follows throws.
  const botao = async (dialogo: string, texto: string) => {
    const botoes = (await visivel(dialogo)).querySelectorAll('button');
    return [...botoes].find((b) => b.textContent?.trim() === texto)!;
  };

  beforeEach(() => {
    vi.spyOn(console, 'error').mockImplementation(() => undefined);
    // Animations are off to keep the waits short. useSetInputAPI makes Ionic hand values over
    // through setInput, which signal inputs need.
    TestBed.configureTestingModule({
      providers: [
        provideIonicAngular({ animated: false, useSetInputAPI: true }),
        provideStore([NavegacaoState]),
        provideRouter([{ path: '**', component: TelaComponent }]),
      ],
    });
    store = TestBed.inject(Store);
    modais = TestBed.inject(ModaisService);
    // comLoading() calls inject(), which works only in an injection context, and a test body has
    // none.
    executar = TestBed.runInInjectionContext(comLoading);
  });

  afterEach(async () => {
    // Waited for, because an overlay may still be closing when the test body ends; the document is
    // checked only after that.
    await vi.waitFor(() => expect(abertos()).toBe(0));
    expect(document.querySelector('ion-alert, ion-modal, ion-loading, ion-popover')).toBeNull();
  });

  it('lets a question be answered by keyboard alone', async () => {
    const alerta = await modais.alertCustom({
      inputs: [{ name: 'codigo', type: 'tel' }],
      buttons: ['Cancelar', { text: 'Confirmar', role: 'confirmar' }],
    });
    // Taken from the focus and not by a selector, so the test goes on only if opening the alert
    // put the focus into the field.
    const campo = document.activeElement as HTMLInputElement;
    campo.value = '123456';
    // A value set by script sends no event of its own, and the alert learns the text from this
    // one.
    campo.dispatchEvent(new Event('input'));
    // Enter has to choose the button with the role 'confirmar', although 'Cancelar' comes first in
    // the list.
    campo.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter' }));
    expect(await alerta.onDidDismiss()).toMatchObject({
      role: 'confirmar',
      data: { values: { codigo: '123456' } },
    });
  });

  it('asks: yes, no, or closed without an answer', async () => {
    for (const [texto, resposta] of [
      ['Sim', true],
      ['Não', false],
    ] as const) {
      const pergunta = modais.confirmacao('Excluir?');
      (await botao('ion-alert', texto)).click();
      expect(await pergunta).toBe(resposta);
      expect(abertos()).toBe(0);
    }
    // Closing without a choice gives null, which a caller can tell from the false of an answered
    // "Não".
    const pergunta = modais.confirmacao('Excluir?');
    await visivel('ion-alert');
    expect(abertos()).toBe(1);
    document.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape' }));
    expect(await pergunta).toBeNull();

    const vencida$ = new Subject<void>();
    const vencida = modais.confirmacao('Visualizar?', undefined, undefined, { vencida$ });
    await visivel('ion-alert');
    // An emission closes the question from outside, with the same null as Escape.
    vencida$.next();
    expect(await vencida).toBeNull();
    expect(abertos()).toBe(0);
  });

  it('can be read in a house with a light colour', async () => {
    // Bright yellow as the primary colour: text that used it unchanged could hardly be read on a
    // light background.
    const tema = document.head.appendChild(document.createElement('style'));
    tema.textContent =
      ':root { --ion-color-primary: #ffd400; --ion-color-primary-contrast: #000; }';
    // Registered before the first check, so the theme goes away also when one fails.
    onTestFinished(() => tema.remove());
    // Gives the largest of red, green and blue, from 0 to 255; painting a pixel turns any colour
    // notation into numbers. The yellow #ffd400 would give 255 by its red part, far above the 160
    // allowed below.
    const claridade = (texto: Element) => {
      const tela = document.createElement('canvas').getContext('2d')!;
      tela.fillStyle = getComputedStyle(texto).color;
      tela.fillRect(0, 0, 1, 1);
      return Math.max(...tela.getImageData(0, 0, 1, 1).data.slice(0, 3));
    };
    const pergunta = modais.confirmacao('Excluir?');
    const sim = await botao('ion-alert', 'Sim');
    const vistos = [claridade(sim)];
    sim.click();
    await pergunta;

    const escolha = modais.mostrarActionSheet(['Mesa 1']);
    const mesa = await botao('ion-action-sheet', 'Mesa 1');
    vistos.push(claridade(mesa));
    mesa.click();
    await escolha;

    const fechado = modais.abrirModal(ComMolduraComponent);
    // Relies on document order: the frame's closing button comes before the projected "Salvar".
    const [fechar, salvar] = (await visivel('ion-modal')).querySelectorAll('ion-button');
    // Ionic creates the inner button at its first render, which may come after the modal is
    // visible.
    const escrito = await vi.waitUntil(() => salvar.shadowRoot?.querySelector('.button-native'));
    vistos.push(claridade(escrito));
    fechar.click();
    await fechado;
    expect(Math.max(...vistos)).toBeLessThan(160);
  });

  it('gives the answer of the chosen option, null for "Cancelar"', async () => {
    // A plain string answers with its own text, an object with its role, so "Da galeria" gives
    // 'galeria'. "Cancelar" is not listed here and has to come from the service.
    const opcoes = ['Tirar uma foto', { text: 'Da galeria', role: 'galeria' }];
    for (const [texto, resposta] of [
      ['Tirar uma foto', 'Tirar uma foto'],
      ['Da galeria', 'galeria'],
      ['Cancelar', null],
    ] as const) {
      const escolha = modais.mostrarActionSheet(opcoes, 'Foto');
      (await botao('ion-action-sheet', texto)).click();
      expect(await escolha).toBe(resposta);
    }
  });

  it('opens a component with its inputs and hands on how it closed', async () => {
    const resultado = modais.abrirModal(EscolhaComponent, { nome: 'Ana' });
    (await botao('ion-modal.modal-escolha', 'Ana')).click();
    expect(await resultado).toEqual({ role: 'escolheu', data: 'Ana' });
    expect(abertos()).toBe(0);
  });

  it('closes a modal when the screen below changes, and one that may not close', async () => {
    const deixado = modais.abrirModal(EscolhaComponent, { nome: 'Ana' });
    await visivel('ion-modal');
    store.dispatch(new NavegarPara({ caminho: '/outra' }));
    expect(await deixado).toEqual({ role: 'navegacao', data: undefined });

    // canDismiss false makes Ionic refuse to close the modal, yet the component's own fechar must
    // get through.
    const preso = modais.abrirModal(EscolhaComponent, { nome: 'Bia' }, { canDismiss: false });
    (await botao('ion-modal', 'Bia')).click();
    expect(await preso).toEqual({ role: 'escolheu', data: 'Bia' });
  });

  it('asks once before the screen changes below a dialog in which something was entered', async () => {
    const fechado = modais.abrirModal(ComFormularioComponent);
    const campo = (await visivel('ion-modal')).querySelector('input')!;
    // Typed through the browser, so the form control gets real input events and knows that it was
    // changed.
    await userEvent.type(campo, 'Ana');
    const tela = () => store.selectSnapshot(NavegacaoState.telaAtual);

    // Kept as a promise, since the navigation waits for the answer that the next line gives.
    const ficou = firstValueFrom(store.dispatch(new NavegarPara({ caminho: '/aviso' })));
    (await botao('ion-alert', 'Não')).click();
    await ficou;
    // After a no the screen is still '/' and the field is still in the document.
    expect([tela(), campo.isConnected]).toEqual(['/', true]);

    const deixou = modais.podeDeixarTela();
    (await botao('ion-alert', 'Sim')).click();
    expect(await deixou).toBe(true);
    // The yes given just before has to cover this navigation too: nobody answers a second question
    // here, so one would leave the test waiting.
    await firstValueFrom(store.dispatch(new NavegarPara({ caminho: '/aviso' })));
    expect(tela()).toBe('/aviso');
    expect(await fechado).toEqual({ role: 'navegacao', data: undefined });
  });

  it('opens a dialog that is loaded on first use, named by its title, with the focus in it', async () => {
    const botaoAbaixo = document.body.appendChild(document.createElement('button'));
    // Something below must hold the focus first, to show at the end that closing gives it back.
    botaoAbaixo.focus();
    // Takes the place of a dynamic import: abrirModal has to call it and await the component, not
    // treat it as the component itself.
    const carregar = async () => ComMolduraComponent;
    const fechado = modais.abrirModal(carregar, {}, { keyboardClose: false, ficarAoNavegar: true });
    const modal = await visivel<HTMLElement>('ion-modal');
    expect(modais.aCaminho()).toBe(0);
    const dialogo = modal.shadowRoot!.querySelector('[role=dialog]')!;
    await vi.waitFor(() => expect(dialogo.getAttribute('aria-label')).toBe('Cartões'));
    // With keyboardClose false Ionic leaves the focus where it was, so the service has to move it.
    // The shadow root is asked because document.activeElement would name only the ion-modal around
    // it.
    await vi.waitFor(() => expect(modal.shadowRoot!.activeElement).toBe(dialogo));

    store.dispatch(new NavegarPara({ caminho: '/adiante' }));
    // Nothing tells that a modal stayed open, so the navigation gets 100 ms in which it could have
    // closed it.
    await new Promise((resolve) => setTimeout(resolve, 100));
    expect(abertos()).toBe(1);
    modal.querySelector<HTMLElement>('ion-button')!.click();
    expect(await fechado).toEqual({ role: 'fechar', data: undefined });
    expect(document.activeElement).toBe(botaoAbaixo);
    botaoAbaixo.remove();
  });

  it('tells that a dialog is on its way, and when it cannot be loaded', async () => {
    let falhar!: (erro: Error) => void;
    // Keeps reject outside the promise, so the loading fails only after the count was seen at 1.
    const carregar = () => new Promise<never>((_, reject) => (falhar = reject));
    const falha = modais.abrirModal(carregar);
    await vi.waitFor(() => expect(modais.aCaminho()).toBe(1));
    falhar(new Error('Failed to fetch'));
    expect(await falha).toEqual({ role: 'error', data: 'Failed to fetch' });
    expect(modais.aCaminho()).toBe(0);
    const aviso = await visivel<HTMLIonToastElement>('ion-toast');
    expect(aviso.message).toContain('Não foi possível carregar esta parte do aplicativo');
    await aviso.dismiss();
  });

  it('reports what could not open as a result', async () => {
    expect(await modais.abrirModal(QuebradoComponent)).toEqual({
      role: 'error',
      data: 'sem dados',
    });
    // A popover tells the same failure by undefined, without a role or a message.
    expect(await modais.abrirPopover(new Event('click'), QuebradoComponent)).toBeUndefined();
  });

  it('lets the button of a dialog be pressed again once the dialog is closed', async () => {
    const janela = new JanelaToques();
    // The second press falls within the long window and is refused. The true after closing
    // therefore comes from the dialog's end, not from elapsed time, and it opens a new window for
    // the modal to end.
    expect([janela.primeiro(60_000), janela.primeiro(60_000)]).toEqual([true, false]);
    const escolha = modais.abrirPopover(new Event('click'), EscolhaComponent, { nome: 'Pix' });
    (await botao('ion-popover', 'Pix')).click();
    await escolha;
    expect(janela.primeiro(60_000)).toBe(true);
    const modal = modais.abrirModal(EscolhaComponent, { nome: 'Ana' });
    (await botao('ion-modal', 'Ana')).click();
    await modal;
    expect(janela.primeiro(60_000)).toBe(true);
  });

  it('keeps the second tap of a double tap from another screen, a dialog, and what stood behind one', async () => {
    const tocar = () =>
      document.dispatchEvent(new PointerEvent('pointerup', { clientX: 90, clientY: 90 }));
    // Takes the topmost element at the point, with y fixed at 90, and knows the cover as a fixed
    // div directly below the body.
    const coberto = (x: number) =>
      !!document.elementFromPoint(x, 90)?.matches('body > div[style*=fixed]');
    // The cover goes away by itself; waiting for that keeps one step's cover from passing for the
    // next one's.
    const passar = () => vi.waitFor(() => expect(coberto(90)).toBe(false));

    tocar();
    await firstValueFrom(store.dispatch(new NavegarPara({ caminho: '/outra' })));
    // What is pressed anywhere else is meant.
    expect([coberto(90), coberto(200)]).toEqual([true, false]);
    await passar();

    tocar();
    const escolha = modais.abrirModal(EscolhaComponent, { nome: 'Ana' });
    const ana = await botao('ion-modal', 'Ana');
    expect(coberto(90)).toBe(true);
    await passar();

    // A new tap before the click, so that closing the dialog has a recent position to cover.
    tocar();
    ana.click();
    await escolha;
    expect(coberto(90)).toBe(true);
    await passar();
  });

  it('opens one modal for a double tap', async () => {
    // Both calls start before either component has loaded, so no open modal can give the second
    // away. Each also brings a loader function of its own, so comparing functions would not help
    // either.
    const [primeiro, segundo] = [1, 2].map(() =>
      modais.abrirModal(async () => EscolhaComponent, { nome: 'Ana' }),
    );
    expect(await segundo).toEqual({ role: 'repetido' });
    expect(abertos()).toBe(1);
    (await botao('ion-modal', 'Ana')).click();
    expect(await primeiro).toEqual({ data: 'Ana', role: 'escolheu' });
  });

  it('shows the same error once while it is on screen', async () => {
    modais.mostrarErro(new Error('Sem conexão'));
    // The same message by a second way: tratarErro takes a failing Observable and resolves with
    // null, and no second alert may appear.
    expect(await modais.tratarErro(throwError(() => new Error('Sem conexão')))).toBeNull();
    const fechar = await botao('ion-alert', 'Fechar');
    expect(document.querySelectorAll('ion-alert').length).toBe(1);
    fechar.click();
    // The remembered message is cleared after closing, so the same error can be shown again later.
    await vi.waitFor(() => expect(modais.ultimoErro$.value).toBe(''));
  });

  it('shows an error also while the network is gone before the dialogs were loaded', async () => {
    const carregar = async () => Promise.reject(new TypeError('Failed to fetch'));
    // Replaced on the instance, so each attempt to load the dialog controllers fails as it would
    // without a network.
    Object.assign(modais, { carregarControladores: carregar });
    await modais.avisar({ message: 'Tente novamente' });
    modais.mostrarErro(new Error('Sem conexão'));
    const avisos = () => [...document.querySelectorAll<HTMLElement>('[role=alert]')];
    await vi.waitFor(() =>
      expect(avisos().map((aviso) => aviso.textContent)).toEqual([
        'Tente novamente',
        'Sem conexão',
      ]),
    );
    // A click ends a plain notice at once; otherwise it would stay for six seconds.
    avisos().forEach((aviso) => aviso.click());
    await vi.waitFor(() => expect(avisos()).toEqual([]));
    // Plain notices are not overlays of the framework and must leave the store's count alone.
    expect(abertos()).toBe(0);
  });

  it('copies also on a page without https, which has no clipboard', async () => {
    vi.stubGlobal('isSecureContext', false);
    const botao = document.body.appendChild(document.createElement('button'));
    botao.onclick = () => modais.copiarTexto('chave-pix');
    // The copy event bubbles from the document to the window, so this listener runs after the text
    // was filled in.
    const copiado = new Promise((resolve) =>
      window.addEventListener('copy', (e) => resolve(e.clipboardData?.getData('text/plain')), {
        once: true,
      }),
    );
    botao.focus();
    // A real key press, because browsers allow execCommand('copy') only during a user's own
    // action, which a click by script is not.
    await userEvent.keyboard('{Enter}');
    expect(await copiado).toBe('chave-pix');
    botao.remove();
    vi.unstubAllGlobals();
  });

  it('closes an overlay at its limit', async () => {
    const loading = await modais.loading('Aguarde...', 0.2);
    expect(abertos()).toBe(1);
    // Nobody closes the overlay, so this resolves only if the limit does.
    await loading.onDidDismiss();
  });

  it('gives the screen back to screen readers, also when two overlays close at once', async () => {
    // Ionic hides the router outlet from screen readers while an overlay is open; the test page
    // has none, so one is added.
    const tela = document.body.appendChild(document.createElement('ion-router-outlet'));
    const overlays = [await modais.loading('Um', 0), await modais.loading('Dois', 0)];
    expect(tela.getAttribute('aria-hidden')).toBe('true');
    // Started together, so that one overlay is still closing while the other does.
    await Promise.all(overlays.map((overlay) => overlay.dismiss()));
    await vi.waitFor(() => expect(tela.hasAttribute('aria-hidden')).toBe(false));
    tela.remove();
  });

  it('does a work once at a time and closes its overlay, also when it fails', async () => {
    let terminar!: (valor: string) => void;
    // The work stays open until the test calls terminar, so the second call is sure to meet the
    // busy flag.
    const trabalho = vi.fn(() => new Promise<string>((resolve) => (terminar = resolve)));
    const primeiro = executar('Salvando...', trabalho);
    expect(executar.ocupado()).toBe(true);
    // Returns at once without starting the work, which the count of calls confirms below.
    expect(await executar('Salvando...', trabalho)).toBeNull();
    // The server may take as long as that.
    const { duration } = await visivel<HTMLIonLoadingElement>('ion-loading');
    // Never by itself.
    expect(duration).toBe(0);
    terminar('salvo');
    expect(await primeiro).toBe('salvo');
    expect(trabalho).toHaveBeenCalledOnce();

    // The work rejects, but the call resolves with null. Without aoFalhar the error goes to an
    // alert, which has to be closed here.
    const falha = executar('Salvando...', () => Promise.reject(new Error('Recusado')));
    expect(await falha).toBeNull();
    (await botao('ion-alert', 'Fechar')).click();
    expect(executar.ocupado()).toBe(false);
  });
});
