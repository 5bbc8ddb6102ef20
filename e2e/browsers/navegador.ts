import { writeFileSync } from 'node:fs';
import { setTimeout as pausa } from 'node:timers/promises';
import { startFirefox, startWebKit, type Session } from './webdriver';

const ABRIR = { firefox: startFirefox, webkit: startWebKit };
export type NomeNavegador = keyof typeof ABRIR;

/** As long as a busy machine may take for what a person waits for. */
const PACIENCIA = 60_000;
/** Nobody taps what has only just appeared: the app takes that for a slip. */
const ANTES_DO_TOQUE = 700;

type Elemento = Record<string, string>;

/** A phone's page in Firefox or WebKit. What it looks for is awaited; elements are named as a person would name them. */
export class Navegador {
  private constructor(
    readonly nome: NomeNavegador,
    private readonly sessao: Session,
  ) {}

  static async abrir(nome: NomeNavegador, largura = 390, altura = 844): Promise<Navegador> {
    const navegador = new Navegador(nome, await ABRIR[nome]());
    await navegador.sessao.command('SetWindowRect', { width: largura, height: altura });
    if (nome === 'firefox') {
      // Its window stays at least 500 pixels wide.
      await navegador.noFirefox(`gBrowser.selectedBrowser.style.maxWidth = '${largura}px'`);
    }
    return navegador;
  }

  fechar(): void {
    this.sessao.close();
  }

  async ir(endereco: string): Promise<void> {
    await this.sessao.command('Navigate', { url: endereco });
  }

  async recarregar(): Promise<void> {
    await this.sessao.command('Refresh');
  }

  /** Runs a function in the page; it sees nothing from outside but what it is given. */
  executar<A extends unknown[], R>(funcao: (...dados: A) => R, ...dados: A): Promise<Awaited<R>> {
    // The compiler marks functions by a helper that the page does not have.
    const script = `const __name = (f) => f; return (${funcao}).apply(null, arguments);`;
    return this.sessao.command('ExecuteScript', { script, args: dados });
  }

  /** Where the page is, without the server's address. */
  caminho(): Promise<string> {
    return this.executar(() => location.pathname);
  }

  /** Taps what has this text or accessible name: the last of them, or the one at that position. */
  async tocar(nome: string | RegExp, posicao = -1): Promise<void> {
    await this.ver(nome);
    await pausa(ANTES_DO_TOQUE);
    await this.tentar(`"${nome}" to tap`, async () => {
      const elemento = await this.procurar(nome, posicao);
      if (!elemento) return false;
      // WebKit scrolls to nothing of which an edge shows above a footer, and then finds the footer in the way.
      await this.executar(mostrarInteiro as unknown as (el: Elemento) => void, elemento);
      await this.sessao.command('ElementClick', noElemento(elemento));
      return true;
    });
  }

  /** Types into the field of this name, key by key, after what it holds. */
  async digitar(campo: string | RegExp, texto: string): Promise<void> {
    const elemento = await this.ver(campo);
    await this.sessao.command('ElementSendKeys', { ...noElemento(elemento), text: texto });
  }

  /** Presses keys wherever the focus is; special ones have the standard's codes, as "\uE007" for Enter. */
  async teclas(texto: string): Promise<void> {
    const actions = [...texto].flatMap((value) => [
      { type: 'keyDown', value },
      { type: 'keyUp', value },
    ]);
    await this.sessao.command('PerformActions', {
      actions: [{ type: 'key', id: 'teclado', actions }],
    });
  }

  async ver(nome: string | RegExp): Promise<Elemento> {
    return this.tentar(`"${nome}"`, () => this.procurar(nome));
  }

  /** Waits until a condition holds. */
  async tentar<T>(oQue: string, tentativa: () => Promise<T>): Promise<NonNullable<T>> {
    let ultimoErro: unknown;
    for (const fim = Date.now() + PACIENCIA; Date.now() < fim; await pausa(100)) {
      try {
        const resultado = await tentativa();
        if (resultado) return resultado;
      } catch (erro) {
        ultimoErro = erro;
      }
    }
    const texto = await this.executar(() => document.body.innerText).catch(() => '');
    throw new Error(`${this.nome} never showed ${oQue}. It shows:\n${texto}`, {
      cause: ultimoErro,
    });
  }

  async foto(arquivo: string): Promise<void> {
    const imagem = await this.sessao.command<string>('TakeScreenshot', { full: false });
    writeFileSync(arquivo, Buffer.from(imagem, 'base64'));
  }

  /** Cuts the browser off as a phone without signal is, `navigator.onLine` included. Only Firefox can. */
  async semRede(sem = true): Promise<void> {
    await this.noFirefox(`
      Services.prefs.setIntPref('network.proxy.type', ${sem ? 1 : 0});
      Services.obs.notifyObservers(null, 'net:prune-all-connections');
      Services.io.offline = ${sem};
    `);
  }

  /** Runs a script in the browser itself instead of the page. */
  private async noFirefox(script: string): Promise<void> {
    await this.sessao.command('Marionette:SetContext', { value: 'chrome' });
    await this.sessao.command('ExecuteScript', { script, args: [] });
    await this.sessao.command('Marionette:SetContext', { value: 'content' });
  }

  private procurar(nome: string | RegExp, posicao = -1): Promise<Elemento | null> {
    const { source, flags } =
      typeof nome === 'string'
        ? new RegExp(`^${nome.replace(/[$()*+.?[\\\]^{|}]/g, '\\$&')}$`)
        : nome;
    // The page's element arrives here as its number.
    const procurar = encontrarNaPagina as unknown as (...d: unknown[]) => Elemento | null;
    return this.executar(procurar, source, flags, posicao);
  }
}

/** The standard and Firefox call an element's number differently. */
const noElemento = (elemento: Elemento) => ({ id: Object.values(elemento)[0] });

const mostrarInteiro = (elemento: Element) => elemento.scrollIntoView({ block: 'nearest' });

/** The innermost visible element that a person would call so, or the button or link around it; none that is disabled. */
function encontrarNaPagina(padrao: string, opcoes: string, posicao: number): Element | undefined {
  const procurado = new RegExp(padrao, opcoes);
  const limpo = (texto: string) => texto.replace(/\s+/g, ' ').trim();
  const nomes = (el: Element) => [
    el.getAttribute('aria-label'),
    el.getAttribute('placeholder'),
    ...[...((el as HTMLInputElement).labels ?? [])].map((rotulo) => rotulo.textContent),
    ...(el.getAttribute('aria-labelledby') ?? '')
      .split(' ')
      .map((id) => id && document.getElementById(id)?.textContent),
    el.textContent,
  ];
  const todos = (raiz: ParentNode): Element[] =>
    [...raiz.querySelectorAll('*')].flatMap((el) =>
      el.shadowRoot ? [el, ...todos(el.shadowRoot)] : [el],
    );
  const achado = todos(document.body)
    .filter((el) => nomes(el).some((nome) => nome && procurado.test(limpo(nome))))
    .filter((el) => el.checkVisibility({ visibilityProperty: true }))
    .filter((el) => !el.closest('[aria-hidden=true], :disabled'))
    .at(posicao);
  return achado?.closest('a, button, input, textarea, ion-segment-button') ?? achado;
}
