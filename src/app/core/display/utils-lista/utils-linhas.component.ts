import { NgTemplateOutlet } from '@angular/common';
import {
  afterNextRender,
  ChangeDetectionStrategy,
  Component,
  computed,
  DestroyRef,
  effect,
  ElementRef,
  inject,
  Injector,
  input,
  linkedSignal,
  signal,
  untracked,
  viewChildren,
} from '@angular/core';
import { aoImprimir } from '../ao-imprimir';
import { iguais } from '../../utils/diff-objetos';
import {
  ALTURA,
  type Faixa,
  faixaVisivel,
  folgaFinal,
  linhaEm,
  somarAlturas,
} from './linhas-visiveis.rules';
import type { UtilsLinhaDirective } from './utils-linha.directive';

const ANIMACAO = 300;
/** Rows are made a few at a time: between them the page answers a key press. */
const PASSO = 100;
/** Those below the visible part come when nothing has changed for so long: who types a search would wait for them. */
const CALMA = 200;

/**
 * The rows of a list of any length: only those near the visible part of the page exist. They stand in the page like
 * any other content and scroll with it. What changes above the visible rows leaves these where they are.
 */
@Component({
  selector: 'utils-linhas',
  imports: [NgTemplateOutlet],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <div [style.height.px]="faixa().antes"></div>
    @for (linha of visiveis(); track linha.chave) {
      <div
        #elemento
        class="linha"
        role="listitem"
        [class.primeira]="linha.primeira"
        [class.ultima]="linha.ultima"
        [class.segue]="linha.segue"
        [attr.aria-posinset]="linha.posicao"
        [attr.aria-setsize]="itens().length"
      >
        @if (linha.primeira && linha.grupo) {
          <h2>{{ linha.grupo }}</h2>
        }
        <div class="registro">
          <ng-container
            [ngTemplateOutlet]="linha.template"
            [ngTemplateOutletContext]="{ $implicit: linha.item }"
          />
        </div>
      </div>
    }
    <div [style.height.px]="faixa().depois"></div>
  `,
  styleUrl: './utils-linhas.component.css',
  host: { role: 'list' },
})
export class UtilsLinhasComponent {
  private readonly injector = inject(Injector);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  readonly linha = input.required<UtilsLinhaDirective<unknown>>();
  readonly itens = input.required<readonly unknown[]>();
  /** Each new value begins at the top of the page. */
  readonly inicio = input<unknown>();
  readonly voltarAoTopo = input(false);
  /** How high a row is, more or less, until the first ones were on screen. */
  readonly altura = input(ALTURA);

  /** By the keys of the records. */
  private readonly alturas = new Map<unknown, number>();
  /** For rows not seen yet: as high as the first ones were, or far too many would be made at once. */
  private medida?: number;
  private readonly medicoes = signal(0);
  private readonly chaves = computed(() => {
    const chave = this.linha().utilsLinhaChave() as string;
    return this.itens().map((item, i) => (item as Record<string, unknown> | null)?.[chave] ?? i);
  });
  private readonly topos = computed(() => {
    this.medicoes();
    return somarAlturas(this.chaves(), this.alturas, this.estimada());
  });
  /** Where in the list the visible part of the page begins; small steps change nothing. */
  private readonly topo = linkedSignal({
    source: this.inicio,
    computation: () => 0,
    equal: (a, b) => Math.abs(a - b) < 20,
  });
  /** The others follow: so the first rows are there sooner. */
  private readonly folga = linkedSignal({
    source: this.inicio,
    computation: () => -Math.floor((innerHeight - 1) / PASSO) * PASSO,
  });
  private readonly imprimindo = signal(false);
  protected readonly faixa = computed<Faixa>(
    () => {
      if (this.imprimindo()) return { inicio: 0, fim: this.itens().length, antes: 0, depois: 0 };
      const folga = Math.min(this.folga(), folgaFinal(this.topos()));
      return faixaVisivel(this.topos(), this.topo(), innerHeight, folga);
    },
    { equal: iguais },
  );
  protected readonly visiveis = computed(() => {
    const { inicio, fim } = this.faixa();
    const { template, utilsLinhaGrupo, utilsLinhaSegue } = this.linha();
    const itens = this.itens();
    const grupoDa = (i: number) => (i in itens ? utilsLinhaGrupo()(itens[i]) : null);
    return itens.slice(inicio, fim).map((item, i) => ({
      item,
      template,
      chave: this.chaves()[inicio + i],
      posicao: inicio + i + 1,
      grupo: grupoDa(inicio + i),
      primeira: grupoDa(inicio + i) !== grupoDa(inicio + i - 1),
      ultima: grupoDa(inicio + i) !== grupoDa(inicio + i + 1),
      segue: utilsLinhaSegue()(item),
    }));
  });

  private readonly elementos = viewChildren<unknown, ElementRef<HTMLElement>>('elemento', {
    read: ElementRef,
  });
  private readonly chaveDo = new WeakMap<Element, unknown>();
  /** What scrolls: the page, or a box inside it. */
  private area?: HTMLElement;
  /** How far the list reaches above the visible part, as it was last seen. */
  private acima = 0;
  /** By how much the page has still to be scrolled for the visible rows to stay where they are. */
  private deslocamento = 0;

  constructor() {
    const tamanhos = new ResizeObserver((medidas) => this.medir(medidas));
    let medidos = new Set<HTMLElement>();
    effect(() => {
      const elementos = this.elementos().map(({ nativeElement }) => nativeElement);
      const visiveis = untracked(this.visiveis);
      elementos.forEach((elemento, i) => this.chaveDo.set(elemento, visiveis[i]?.chave));
      const atuais = new Set([this.host, ...elementos]);
      for (const elemento of medidos) if (!atuais.has(elemento)) tamanhos.unobserve(elemento);
      for (const elemento of atuais) if (!medidos.has(elemento)) tamanhos.observe(elemento);
      medidos = atuais;
    });

    const prontas = computed(() => this.folga() >= folgaFinal(this.topos()));
    effect((aoMudar) => {
      // Other rows begin the wait anew, a measured one does not: while somebody scrolls there is always one.
      this.itens();
      if (prontas()) return;
      const continuar = () => this.folga.update((folga) => folga + PASSO);
      if (this.folga() === 0) {
        const espera = setTimeout(continuar, CALMA);
        aoMudar(() => clearTimeout(espera));
      } else {
        const seguinte = requestAnimationFrame(continuar);
        aoMudar(() => cancelAnimationFrame(seguinte));
      }
    });

    let anterior: { inicio: unknown; chaves: readonly unknown[] } | undefined;
    effect(() => {
      const atual = { inicio: this.inicio(), chaves: this.chaves() };
      const novas = !!anterior && !iguais(anterior.chaves, atual.chaves);
      if (anterior && (anterior.inicio !== atual.inicio || (novas && this.voltarAoTopo()))) {
        void this.irAoTopo();
      } else if (anterior && novas) {
        const { chaves } = anterior;
        untracked(() => this.manterPosicao(chaves));
      }
      anterior = atual;
    });

    aoImprimir((sim) => this.imprimindo.set(sim && !this.coberta()));

    const seguir = () => this.seguirRolagem();
    inject(DestroyRef).onDestroy(() => {
      tamanhos.disconnect();
      this.area?.removeEventListener('scroll', seguir);
    });
    afterNextRender(async () => {
      this.area = await areaDeRolagem(this.host);
      this.area.addEventListener('scroll', seguir, { passive: true });
      seguir();
    });
  }

  private estimada(): number {
    return this.medida ?? this.altura();
  }

  /** A page that another one covers keeps its place for the way back, and cannot be scrolled until then. */
  private coberta(): boolean {
    return !this.area || !this.host.offsetParent;
  }

  private seguirRolagem(): void {
    if (this.coberta()) return;
    if (this.deslocamento) this.area!.scrollBy(0, this.deslocamento);
    this.deslocamento = 0;
    this.acima = this.area!.getBoundingClientRect().top - this.host.getBoundingClientRect().top;
    this.topo.set(this.acima);
  }

  /** Rows above that turn out higher or lower than they counted would push the visible ones away. */
  private medir(medidas: ResizeObserverEntry[]): void {
    const limite = this.area?.getBoundingClientRect().top ?? 0;
    const primeira = !this.alturas.size;
    let diferenca = 0;
    let diferencaAcima = 0;
    for (const { target, borderBoxSize } of medidas) {
      const altura = borderBoxSize[0].blockSize;
      const chave = this.chaveDo.get(target);
      const anterior = this.alturas.get(chave) ?? this.estimada();
      if (target === this.host || !altura) continue;
      this.alturas.set(chave, altura);
      diferenca += altura - anterior;
      if (target.getBoundingClientRect().bottom - diferenca <= limite) diferencaAcima = diferenca;
    }
    // Later it stays as it is: rows above the visible ones would move them.
    if (primeira && this.alturas.size && this.acima <= 0) {
      const soma = [...this.alturas.values()].reduce((total, altura) => total + altura, 0);
      this.medida = Math.round(soma / this.alturas.size);
    }
    this.deslocamento += diferencaAcima;
    this.seguirRolagem();
    if (diferenca) this.medicoes.update((n) => n + 1);
  }

  /** Other rows above the visible ones: these stay where they are, unless the list is seen from its beginning. */
  private manterPosicao(anteriores: readonly unknown[]): void {
    if (this.acima <= 0) return;
    const antes = somarAlturas(anteriores, this.alturas, this.estimada());
    const posicoes = new Map<unknown, number>(this.chaves().map((chave, i) => [chave, i]));
    for (let i = linhaEm(antes, this.acima); i < anteriores.length; i++) {
      const posicao = posicoes.get(anteriores[i]);
      if (posicao === undefined) continue;
      const deslocamento = this.topos()[posicao] - antes[i];
      this.deslocamento += deslocamento;
      this.acima += deslocamento;
      this.topo.set(this.acima);
      afterNextRender(() => this.seguirRolagem(), { injector: this.injector });
      return;
    }
  }

  private async irAoTopo(): Promise<void> {
    // The animation would keep the page busy for each letter of a search, even with nowhere to go.
    if (!this.area?.scrollTop) return;
    const semAnimacao = matchMedia('(prefers-reduced-motion: reduce)').matches;
    const pagina = this.host.closest('ion-content');
    if (pagina?.scrollY) await pagina.scrollToTop(semAnimacao ? 0 : ANIMACAO);
    else this.area.scrollTo(0, 0);
  }
}

async function areaDeRolagem(lista: HTMLElement): Promise<HTMLElement> {
  for (let pai = lista.parentElement; pai; pai = pai.parentElement) {
    if (pai.matches('ion-content')) return (pai as HTMLIonContentElement).getScrollElement();
    if (/auto|scroll/.test(getComputedStyle(pai).overflowY)) return pai;
  }
  return document.documentElement;
}
