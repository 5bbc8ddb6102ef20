/*
 * Drives the slider through a small host component: by arrows and thumbnails, by its timer, and
 * into the enlarged view. Each test calls montar, which sets up the providers, waits for the first
 * rendering and returns helpers. Which picture is shown is read from the address of the large img,
 * not from the state of the component.
 */
import { ChangeDetectionStrategy, Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { provideIonicAngular } from '@ionic/angular/provide';
import { provideStore, Store } from '@ngxs/store';
import { NavegacaoState } from '../../../core/navigation/navegacao.state';
import { ArqSliderComponent } from './arq-slider.component';

const PONTO = 'R0lGODlhAQABAIAAAP///wAAACwAAAAAAQABAAACAkQBADs=';

@Component({
  selector: 'app-teste',
  imports: [ArqSliderComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `<arq-slider [imagens]="imagens()" [segundosTroca]="segundos()" />`,
})
class TesteComponent {
  /**
   * The image data is the same three times; only the n in the address differs, which lets the
   * tests tell the pictures apart and gives each thumbnail a track key of its own.
   */
  readonly imagens = signal(
    [1, 2, 3].map((n) => ({ url: `data:image/gif;n=${n};base64,${PONTO}` })),
  );
  readonly segundos = signal<number | null>(null);
}

describe('Slider', () => {
  const montar = async () => {
    TestBed.configureTestingModule({
      providers: [
        provideIonicAngular({ mode: 'md', animated: false, useSetInputAPI: true }),
        provideStore([NavegacaoState]),
        provideRouter([]),
      ],
    });
    const fixture = TestBed.createComponent(TesteComponent);
    fixture.autoDetectChanges();
    await fixture.whenStable();
    const elemento: HTMLElement = fixture.nativeElement;
    const foto = () => elemento.querySelector<HTMLImageElement>('.principal img')!;
    const mostrada = async () => {
      // A change of a signal is drawn later, so the address is read only after the page has
      // settled.
      await fixture.whenStable();
      // From "data:image/gif;n=2;base64,…" this takes 2.
      return Number(/n=(\d)/.exec(foto().src)![1]);
    };
    return { fixture, tela: fixture.componentInstance, elemento, foto, mostrada };
  };

  // Also runs after a failed test, so the fake timers cannot leak into the next one.
  afterEach(() => vi.useRealTimers());

  it('wraps around at both ends, and goes to the tapped picture', async () => {
    const { tela, elemento, mostrada } = await montar();
    const clicar = (seletor: string) => elemento.querySelector<HTMLElement>(seletor)!.click();
    // From the first picture back to the third, then forward to the first again.
    clicar('.anterior');
    expect(await mostrada()).toBe(3);
    clicar('.proxima');
    expect(await mostrada()).toBe(1);
    clicar('.miniaturas button:last-child');
    expect(await mostrada()).toBe(3);
    // Cut to one picture while the third is shown: the index has to fall back to the first.
    tela.imagens.update((imagens) => imagens.slice(0, 1));
    expect(await mostrada()).toBe(1);
    // With a single picture the arrow leads to the same one.
    clicar('.proxima');
    expect(await mostrada()).toBe(1);
  });

  it('goes on by itself after each period, not at once', async () => {
    // Only the intervals are faked, since the waiting in montar and mostrada may need the other
    // timers. This comes before the period is set, so that the slider takes the fake one.
    vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
    const { tela, mostrada } = await montar();
    tela.segundos.set(5);
    expect(await mostrada()).toBe(1);
    // One millisecond short of the five seconds nothing may have moved; the next one completes the
    // period.
    vi.advanceTimersByTime(4_999);
    expect(await mostrada()).toBe(1);
    vi.advanceTimersByTime(1);
    expect(await mostrada()).toBe(2);
  });

  it('opens the picture on the whole screen', async () => {
    const { foto } = await montar();
    const abertos = () => TestBed.inject(Store).selectSnapshot(NavegacaoState.modal);
    // Remembered to be compared at the end: closing must bring the store back to this value,
    // whatever it is.
    const antes = abertos();
    foto().click();
    // The modal is built asynchronously, so its picture is waited for.
    const ampliada = await vi.waitFor(() => {
      const img = document.querySelector<HTMLImageElement>('ion-modal .swiper img');
      expect(img).toBeTruthy();
      return img!;
    });
    expect(ampliada.src).toBe(foto().src);
    const clicar = async (nome: string) => {
      const botao = await vi.waitFor(() => {
        // A button is known by its visible text or, if it has only an icon, by the label on the
        // element inside its shadow root.
        const achado = [...document.querySelectorAll<HTMLElement>('ion-modal ion-button')].find(
          (b) =>
            [
              b.textContent!.trim(),
              b.shadowRoot?.querySelector('[aria-label]')?.ariaLabel,
            ].includes(nome),
        );
        expect(achado).toBeTruthy();
        return achado!;
      });
      botao.click();
    };
    await clicar('Ampliar');
    // One tap enlarges to one and a half times.
    await vi.waitFor(() => expect(ampliada.style.transform).toContain('scale(1.5)'));
    await clicar('Fechar');
    await vi.waitFor(() => expect(document.querySelector('ion-modal')).toBeNull());
    // Checked apart from the element, since the page and the store need not be up to date at the
    // same moment.
    await vi.waitFor(() => expect(abertos()).toBe(antes));
  });
});
