/**
 * `ion-icon` for all screens and for Ionic's own parts. The element that comes with the icons reads each drawing anew
 * and shows it a picture later than its place: a long list spent a tenth of its time on that. The first definition
 * counts, so this file is loaded before the app.
 */
const estilo = new CSSStyleSheet();
estilo.replaceSync(`
  :host {
    display: inline-block;
    width: 1em;
    height: 1em;
    contain: layout style;
    fill: currentColor;
    box-sizing: content-box !important;
  }
  :host(.ion-color) { color: var(--ion-color-base) !important; }
  svg { display: block; width: 100%; height: 100%; }
  .ionicon { stroke: currentColor; }
  .ionicon-fill-none { fill: none; }
  .ionicon-stroke-width { stroke-width: 32px; }
`);

type Desenho = SVGElement | null;

/** Each is read once, and copied from then on. */
const desenhos = new Map<string, Desenho | Promise<Desenho>>();

function desenhoDe(endereco: string): Desenho | Promise<Desenho> {
  const [, dados] = /^data:image\/svg\+xml;utf8,(.+)/s.exec(endereco) ?? [];
  const desenho = desenhos.get(endereco) ?? (dados ? lerSvg(dados) : carregar(endereco));
  desenhos.set(endereco, desenho);
  return desenho;
}

async function carregar(endereco: string): Promise<Desenho> {
  // It becomes part of the page, so none comes from elsewhere.
  if (!/^\/?assets\//.test(endereco)) {
    console.warn(`Icon "${endereco}" is neither registered with addIcons nor in assets/`);
    return null;
  }
  try {
    const desenho = lerSvg(await (await fetch(endereco)).text());
    desenhos.set(endereco, desenho);
    return desenho;
  } catch {
    desenhos.delete(endereco);
    return null;
  }
}

function lerSvg(texto: string): Desenho {
  const modelo = document.createElement('template');
  modelo.innerHTML = texto;
  return modelo.content.querySelector('svg');
}

/** Where `addIcons` puts them, by name. */
const registrados = () => (globalThis as { Ionicons?: { map: Map<string, string> } }).Ionicons?.map;

class IonIcon extends HTMLElement {
  static readonly observedAttributes = ['name', 'icon', 'src', 'color'];

  private readonly raiz = this.attachShadow({ mode: 'open' });
  private icone?: string | null;
  private cor?: string | null;

  constructor() {
    super();
    this.raiz.adoptedStyleSheets = [estilo];
  }

  /** Not before: classes of a template are written over earlier ones, and a screen's parts register icons of their own. */
  connectedCallback(): void {
    if (!this.hasAttribute('role')) this.setAttribute('role', 'img');
    if (this.cor) this.classList.add('ion-color', `ion-color-${this.cor}`);
    if (!this.raiz.firstChild) this.desenhar();
  }

  attributeChangedCallback(campo: 'name' | 'icon' | 'src' | 'color', _: unknown, valor: string) {
    this[campo] = valor;
  }

  /** The name of an icon, a file of `assets`, or the drawing itself. */
  get icon() {
    return this.icone;
  }
  set icon(icone) {
    if (icone === this.icone) return;
    this.icone = icone;
    if (this.isConnected) this.desenhar();
    else this.mostrar(null);
  }

  get name() {
    return this.icon;
  }
  set name(nome) {
    this.icon = nome;
  }

  get src() {
    return this.icon;
  }
  set src(arquivo) {
    this.icon = arquivo;
  }

  get color() {
    return this.cor;
  }
  set color(cor) {
    if (cor === this.cor) return;
    if (this.cor) this.classList.remove('ion-color', `ion-color-${this.cor}`);
    if (cor) this.classList.add('ion-color', `ion-color-${cor}`);
    this.cor = cor;
  }

  private desenhar(): void {
    const { icone } = this;
    const desenho = icone ? desenhoDe(registrados()?.get(icone) ?? icone) : null;
    if (!(desenho instanceof Promise)) this.mostrar(desenho);
    else void desenho.then((carregado) => icone === this.icone && this.mostrar(carregado));
  }

  private mostrar(desenho: Desenho): void {
    this.raiz.replaceChildren(...(desenho ? [desenho.cloneNode(true)] : []));
  }
}

customElements.define('ion-icon', IonIcon);
