/*
 * Mounts the list component in a small host page and checks what stands on the screen: its
 * messages, how many rows exist in the DOM, and where the scroll position and the first visible
 * row end up. The tests change the host's signals, which the template binds to the list, then wait
 * for rendering and measure the page. They need a browser with real layout, as heights and
 * scrolling decide the results. The helpers returned by montar are shared by the tests, and parar
 * or vi.waitFor must come between a change and its check, printing excepted.
 */
import { ChangeDetectionStrategy, Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { IonContent } from '@ionic/angular/ion-content';
import { provideIonicAngular } from '@ionic/angular/provide';
import { Conexao } from '../../data/conexao';
import { UtilsLinhaDirective } from './utils-linha.directive';
import { UtilsListaComponent } from './utils-lista.component';

/**
 * The rows are sought by nome, while id decides their height and group, so a test can foresee
 * both.
 */
interface Registro {
  id: number;
  nome: string;
}

/** As the server delivers them: new objects each time. */
const criar = (quantos: number): Registro[] =>
  Array.from({ length: quantos }, (_, id) => ({ id, nome: `Registro ${id}` }));

/**
 * Heights run from 40 px (id 0) to 160 px (id 6) and then repeat, 100 px on average, so a row's
 * position doesn't follow from its index alone. The negative ids used below give 20 px for -1 and
 * 0 px for -2.
 */
@Component({
  selector: 'app-teste',
  imports: [IonContent, UtilsLinhaDirective, UtilsListaComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <ion-content [style.display]="coberta() ? 'none' : null">
      <p style="height: 100px">Acima da lista</p>
      <utils-lista
        vazio="Nenhum registro!"
        [escolha]="escolha()"
        [busca]="texto()"
        [camposBusca]="['nome']"
        [falhou]="falhou()"
        [voltarAoTopo]="voltarAoTopo()"
        (tentarNovamente)="tentar()"
      >
        <div
          *utilsLinha="let registro of registros(); grupo: centena"
          [style.height.px]="40 + (registro.id % 7) * 20"
        >
          {{ registro.nome }}
        </div>
        <button vazio>Adicionar</button>
      </utils-lista>
    </ion-content>
  `,
  styles: `
    ion-content {
      height: 600px;
    }
  `,
})
class TesteComponent {
  /**
   * Null means that the rows are still on their way; an empty array means that they came and there
   * are none.
   */
  readonly registros = signal<Registro[] | null>(null);
  readonly escolha = signal(0);
  readonly texto = signal('');
  readonly falhou = signal(false);
  readonly voltarAoTopo = signal(false);
  /**
   * Sets display to none on the whole content, so that nothing in it has a size while it is
   * covered.
   */
  readonly coberta = signal(false);
  tentativas = 0;
  /**
   * Ids 0 to 99 give "Centena 0", 100 gives "Centena 1"; -1 and -2 give "Centena -1", a group of
   * its own above the others.
   */
  readonly centena = ({ id }: Registro) => `Centena ${Math.floor(id / 100)}`;

  /**
   * Clearing falhou lets the list leave its error state, as a screen would when it asks again.
   */
  tentar(): void {
    this.tentativas++;
    this.falhou.set(false);
  }
}

describe('List', () => {
  const montar = async (registros: Registro[] | null = null) => {
    TestBed.configureTestingModule({
      providers: [provideIonicAngular()],
    });
    // Replaced before the component is created, so that a call during its start already meets the
    // mock.
    vi.spyOn(TestBed.inject(Conexao), 'reconectar').mockResolvedValue();
    const fixture = TestBed.createComponent(TesteComponent);
    const tela = fixture.componentInstance;
    tela.registros.set(registros);
    // From here on a changed signal is rendered without a call to detectChanges.
    fixture.autoDetectChanges();
    const elemento: HTMLElement = fixture.nativeElement;
    // Ionic's content scrolls in an inner element, not in ion-content itself, so positions are
    // read and set there.
    const area = await elemento.querySelector('ion-content')!.getScrollElement();
    // Asks the DOM anew at each call, because rows come and go while scrolling. The host's
    // template doesn't set this class; the tests rely on the list for it.
    const linhas = () => [...elemento.querySelectorAll<HTMLElement>('.registro')];
    /** The first row in sight, and where it stands. */
    const primeira = () => {
      const topo = area.getBoundingClientRect().top;
      // The spare pixel passes over a row that has just left: with the top at 0, one ending at 0.6
      // is not in sight.
      const linha = linhas().find((outra) => outra.getBoundingClientRect().bottom > topo + 1);
      return [linha?.textContent.trim(), Math.round(linha?.getBoundingClientRect().top ?? 0)];
    };
    const parar = async () => {
      await fixture.whenStable();
      // The rows are made in several frames.
      for (let quadro = 0; quadro < 30; quadro++) await new Promise(requestAnimationFrame);
    };
    const rolar = async (ate: number) => {
      area.scrollTop = ate;
      await parar();
    };
    return { tela, elemento, area, linhas, primeira, parar, rolar };
  };

  it('says in which state it is, and how to get on', async () => {
    const { tela, elemento, parar } = await montar();
    // innerText leaves out what is not displayed, and the replacement turns line breaks between
    // elements into single spaces.
    const texto = () =>
      elemento.querySelector<HTMLElement>('utils-lista')!.innerText.replace(/\s+/g, ' ').trim();
    const clicar = () => elemento.querySelector<HTMLElement>('[role=alert] ion-button')!.click();
    expect(texto()).toBe('Carregando...');
    tela.falhou.set(true);
    await parar();
    expect(texto()).toBe('Não foi possível carregar a lista! Tentar novamente');
    clicar();
    tela.registros.set([]);
    await parar();
    expect(texto()).toBe('Nenhum registro! Adicionar');
    tela.registros.set(criar(2));
    await parar();
    expect(texto()).toBe('Centena 0 Registro 0 Registro 1');
  });

  it('has all rows on paper', async () => {
    const { linhas, parar } = await montar(criar(400));
    await parar();
    const antes = linhas().length;
    expect(antes).toBeLessThan(100);
    // The rows are counted right after the event, without waiting: they must be rendered within
    // the handler, as the browser lays out the paper once it returns.
    dispatchEvent(new Event('beforeprint'));
    expect(linhas()).toHaveLength(400);
    dispatchEvent(new Event('afterprint'));
    await parar();
    expect(linhas().length).toBeLessThan(100);
  });

  it('says without a connection that it was not loaded, and goes on by itself', async () => {
    // Set before mounting, so that the list finds itself offline from its start. falhou stays
    // false: the message comes from the list itself.
    const rede = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
    const { tela, elemento, parar } = await montar();
    await vi.waitFor(() =>
      expect(elemento.textContent).toContain('Não foi possível carregar a lista!'),
    );
    tela.registros.set(criar(1));
    await parar();
    expect(elemento.textContent).not.toContain('Não foi possível');
    rede.mockRestore();
  });

  it('gives each choice the whole time to arrive, and asks again for what has not come', async () => {
    // Frames and setTimeout stay real, or parar would never end. The clock must be replaced before
    // mounting, so that intervals started by the list belong to it.
    vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'Date'] });
    const { tela, elemento, parar } = await montar();
    for (const escolha of [1, 2]) {
      tela.escolha.set(escolha);
      await parar();
      vi.advanceTimersByTime(11_000);
      await parar();
      expect(elemento.textContent).toContain('Carregando...');
    }
    // 22 seconds have passed in all, but 11 since choice 2. These two make it 13, so the limit
    // lies between 11 and 13 seconds and starts anew with a choice.
    vi.advanceTimersByTime(2_000);
    await parar();
    expect(elemento.textContent).toContain('Não foi possível carregar a lista!');
    elemento.querySelector<HTMLElement>('[role=alert] ion-button')!.click();
    await parar();
    expect(tela.tentativas).toBe(1);
    // falhou was false all along, so the host's reset changes nothing here; the list must go back
    // to loading by its own means.
    expect(elemento.textContent).toContain('Carregando...');
    vi.useRealTimers();
  });

  it('keeps the rows in sight where they are, whatever happens above them', async () => {
    const { tela, linhas, primeira, parar, rolar } = await montar(criar(10_000));
    await parar();
    expect(linhas().length).toBeLessThan(60);
    // Far down, and up again over rows that were never measured.
    await rolar(300_000);
    await rolar(299_000);
    const antes = primeira();

    // Equal rows in new objects: rows can't be told apart by reference, or the place would be
    // lost.
    tela.registros.set(criar(10_000));
    await parar();
    expect(primeira()).toEqual(antes);
    const novo = { id: -1, nome: 'Novo' };
    tela.registros.set([novo, ...criar(10_000)]);
    await parar();
    expect(primeira()).toEqual(antes);

    // Another page covers this one while the list changes; then the way back.
    tela.coberta.set(true);
    await parar();
    // Grows while nothing can be measured; the place has to survive until the list is shown again.
    tela.registros.set([novo, { id: -2, nome: 'Outro' }, ...criar(10_000)]);
    await parar();
    tela.coberta.set(false);
    await parar();
    expect(primeira()).toEqual(antes);
  });

  it('leaves the page where it is while other rows are on their way', async () => {
    const { tela, elemento, area, parar, rolar } = await montar(criar(20));
    await rolar(90);
    tela.registros.set(null);
    await parar();
    expect(elemento.textContent).toContain('Carregando...');
    // The loading text alone is too short to scroll. If the list gave up its height, the browser
    // would pull scrollTop back towards 0.
    expect(area.scrollTop).toBe(90);
    tela.registros.set(criar(15));
    await parar();
    expect(area.scrollTop).toBe(90);
    tela.registros.set([]);
    await parar();
    expect(area.scrollHeight, 'no room is left empty').toBe(area.clientHeight);
  });

  it('makes the rows ahead also while somebody goes on scrolling', async () => {
    const { area, linhas } = await montar(criar(1000));
    const visivel = area.getBoundingClientRect().top + innerHeight;
    const adiante = () => linhas().at(-1)!.getBoundingClientRect().bottom - visivel;
    // So many frames that a busy machine, too, has had the time for it; the end is far below.
    for (let quadro = 0; quadro < 60 || (quadro < 1_000 && adiante() <= 300); quadro++) {
      area.scrollTop += 20;
      await new Promise(requestAnimationFrame);
    }
    expect(adiante()).toBeGreaterThan(300);
  });

  it('goes back to the top for other rows where the screen asks for it, not for the same ones', async () => {
    const { tela, area, parar, rolar } = await montar(criar(1000));
    tela.voltarAoTopo.set(true);
    await rolar(5000);
    const antes = area.scrollTop;
    tela.registros.set(criar(1000));
    await parar();
    expect(area.scrollTop).toBe(antes);
    // One row fewer counts as other rows; the same ids in new objects did not.
    tela.registros.set(criar(999));
    await vi.waitFor(() => expect(area.scrollTop).toBe(0));
  });

  it('searches, and a change of the list takes no found row away', async () => {
    const { tela, elemento, area, linhas, rolar } = await montar(criar(1000));
    const achados = () => linhas().map((linha) => linha.textContent.trim());
    await rolar(5000);
    tela.texto.set('registro 77');
    await vi.waitFor(() => expect(achados()).toContain('Registro 770'));
    await vi.waitFor(() => expect(area.scrollTop).toBe(0));
    // Misspelt on purpose: the search has to forgive a wrong letter.
    tela.texto.set('rejistro 771');
    await vi.waitFor(() => expect(achados()[0]).toBe('Registro 771'));

    const vistos: string[] = [];
    // Notes the first row after each batch of DOM changes, so that a wrong row shown for a moment
    // is caught as well.
    const observador = new MutationObserver(() => vistos.push(achados()[0]));
    observador.observe(elemento, { childList: true, subtree: true, characterData: true });
    tela.registros.set(
      criar(1000).map((r) => (r.id === 771 ? { ...r, nome: 'Registro 771 b' } : r)),
    );
    await vi.waitFor(() => expect(achados()[0]).toBe('Registro 771 b'));
    observador.disconnect();
    // A moment without rows is noted as undefined and fails here too.
    expect(vistos.filter((nome) => !nome?.startsWith('Registro 771'))).toEqual([]);

    tela.texto.set('xyzxyz');
    await vi.waitFor(() =>
      expect(elemento.textContent).toContain('Nada encontrado para "xyzxyz"!'),
    );
    tela.texto.set('');
    await vi.waitFor(() => expect(achados()[0]).toBe('Registro 0'));
  });
});
