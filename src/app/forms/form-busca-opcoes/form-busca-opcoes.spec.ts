/*
 * The search dialog is driven here through its DOM, on fake timers, with a search function that
 * each test supplies. The shared setup mounts the dialog and stops shortly before the first
 * automatic search. Tests then type, move the clock on and read the status text or the rows. What
 * the dialog gives back is read from the close function, a mock that stands in for the real
 * closing. That mock and the error handler are shared by the tests, so their calls are cleared
 * after each one.
 */
import { ErrorHandler } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { NEVER, of, throwError } from 'rxjs';
import type { Opcao } from '../../core/utils/opcao.model';
import { FormCampoMarcarModalComponent } from '../form-campo-marcar-modal/form-campo-marcar-modal.component';
import { buscarOpcoes } from './buscar-opcoes';
import type { FnBusca } from './form-busca-opcoes.component';

const criarOpcoes = (quantas: number): Opcao[] =>
  Array.from({ length: quantas }, (_, i) => ({ valor: i, label: `Opção ${i}` }));

describe('Search dialog', () => {
  const handleError = vi.fn();
  const fechar = vi.fn(async () => undefined);

  // Inputs in entradas are spread last, so a test can override the defaults. The helpers query the
  // DOM anew at each call, because rows come and go with every search.
  const montar = async (fnBusca: FnBusca, entradas: Record<string, unknown> = {}) => {
    vi.useFakeTimers();
    TestBed.configureTestingModule({
      providers: [{ provide: ErrorHandler, useValue: { handleError } }],
    });
    const fixture = TestBed.createComponent(FormCampoMarcarModalComponent);
    const elemento: HTMLElement = fixture.nativeElement;
    // Only rows in view are rendered, so the host needs a fixed height for there to be a view at
    // all.
    elemento.style.cssText = 'display: block; height: 600px';
    for (const [nome, valor] of Object.entries({ fnBusca, fechar, ...entradas })) {
      fixture.componentRef.setInput(nome, valor);
    }
    fixture.autoDetectChanges();
    // The first search waits 100 ms. Stopping at 90 lets a test look at the dialog before it has
    // run.
    await vi.advanceTimersByTimeAsync(90);
    const digitar = async (value: string) => {
      elemento
        .querySelector('ion-searchbar')!
        .dispatchEvent(new CustomEvent('ionInput', { detail: { value } }));
      // Each list is held back for 50 ms after the search answers, so 400 ms is ample for a
      // synchronous answer to show.
      await vi.advanceTimersByTimeAsync(400);
    };
    const aviso = () => elemento.querySelector('[role=status]')!.textContent!.trim();
    const linhas = () => [...elemento.querySelectorAll<HTMLElement>('utils-lista button')];
    return { elemento, digitar, aviso, linhas };
  };

  afterEach(() => {
    vi.useRealTimers();
    vi.clearAllMocks();
  });

  it('lists everything without typing, and only the rows in view exist', async () => {
    const opcoes = criarOpcoes(10_000);
    // Option 3 gets a three-line extra, which makes its row taller than the others. The scrolling
    // below must cope with unequal heights.
    const { elemento, linhas, digitar } = await montar((texto) => buscarOpcoes(texto, opcoes), {
      labelExtra: new Map([[3, 'um\ndois\ntrês']]),
    });
    expect(linhas()).toHaveLength(0);
    await vi.advanceTimersByTimeAsync(100);
    // The search code arrives through a dynamic import, which fake time alone does not complete.
    // The wait polls until the rows are there.
    await vi.waitFor(() => expect(linhas().length).toBeGreaterThan(8));
    expect(linhas().length).toBeLessThan(50);

    const pagina = elemento
      .querySelector('ion-content')!
      .shadowRoot!.querySelector('.inner-scroll')!;
    // Scrolling is repeated because the page height may change while rows are rendered, and one
    // jump could then stop short of option 9999.
    await vi.waitFor(() => {
      pagina.scrollTop = pagina.scrollHeight;
      expect(linhas().at(-1)!.textContent).toContain('9999');
    });
    // The last row must end where the page ends, within 2 pixels: no gap below it and nothing cut
    // off.
    const fim = linhas().at(-1)!.getBoundingClientRect().bottom;
    expect(Math.abs(fim - pagina.getBoundingClientRect().bottom)).toBeLessThan(2);

    // Typed without accents, the text must still find "Opção 4711", and the list must return to
    // the top from its far end.
    await digitar('opcao 4711');
    expect(pagina.scrollTop).toBe(0);
    await vi.waitFor(() => expect(linhas()[0]?.textContent).toContain('4711'));
    linhas()[0].click();
    expect(fechar).toHaveBeenCalledExactlyOnceWith({ role: 'selecionar', data: opcoes[4711] });
  });

  it('says what it does and what it waits for', async () => {
    const fnBusca = vi.fn<FnBusca>((texto) => of(texto === 'abc' ? [] : criarOpcoes(2)));
    const { aviso, digitar, linhas } = await montar(fnBusca, { nrCaracteresBusca: 3 });
    const pedido = 'Informe ao menos 3 caractéres no campo de busca acima!';
    expect(aviso()).toBe(pedido);
    await digitar('ab');
    expect(aviso()).toBe(pedido);
    // Two characters are fewer than three, so the search function is not even called.
    expect(fnBusca).not.toHaveBeenCalled();
    await digitar('abc');
    expect(aviso()).toBe('Nenhum registro foi encontrado para o filtro informado!');
    await digitar('abcd');
    expect(aviso()).toBe('');
    expect(linhas()).toHaveLength(2);
    // A search that does not answer keeps the dialog in its loading state, with the former rows
    // already removed.
    fnBusca.mockReturnValue(NEVER);
    await digitar('abcde');
    expect(aviso()).toBe('Buscando registros...');
    expect(linhas()).toHaveLength(0);
    // Going back below three characters abandons the pending search, so the request for more text
    // replaces the loading message.
    await digitar('a');
    expect(aviso()).toBe(pedido);
  });

  it('tells a failed search from an empty one, and goes on', async () => {
    const erro = new Error('sem rede');
    const fnBusca = vi.fn<FnBusca>(() => throwError(() => erro));
    const { aviso, digitar, linhas } = await montar(fnBusca);
    await vi.advanceTimersByTimeAsync(200);
    expect(aviso()).toContain('Não foi possível buscar');
    expect(handleError).toHaveBeenCalledExactlyOnceWith(erro);
    fnBusca.mockReturnValue(of(criarOpcoes(1)));
    // The error is caught inside the one search that failed, so the stream of typed texts survives
    // and the next text is searched as usual.
    await digitar('o');
    expect(linhas()).toHaveLength(1);
  });

  it('gives back what is marked in the tree, also when "Concluir" follows at once', async () => {
    const [a, b] = criarOpcoes(2);
    const grupo: Opcao = { valor: 'g', label: 'Grupo', filhos: [a, b] };
    const { elemento } = await montar(() => of([grupo]), { campoTreeview: true, valor: [b] });
    const concluir = () =>
      [...elemento.querySelectorAll('ion-button')]
        .find((botao) => botao.textContent!.includes('Concluir'))!
        .click();
    // Pressed at 90 ms, before any option has arrived: the value passed in must come back
    // untouched.
    concluir();
    expect(fechar).toHaveBeenLastCalledWith({ role: 'concluir', data: [b] });
    await vi.advanceTimersByTimeAsync(1000);
    concluir();
    expect(fechar).toHaveBeenLastCalledWith({ role: 'concluir', data: [b] });

    const linha = await vi.waitFor(() => {
      const achada = [...elemento.querySelectorAll<HTMLElement>('[role=treeitem] .conteudo')].find(
        (item) => item.textContent!.includes('Opção 1'),
      );
      if (!achada) throw new Error('the tree is not shown');
      return achada;
    });
    linha.click();
    concluir();
    // Unmarking the only marked option gives null, not an empty list.
    expect(fechar).toHaveBeenLastCalledWith({ role: 'concluir', data: null });
  });
});
