/*
 * Drives the address field and the position field in a real browser, through one host component
 * that holds a form control for each. montar sets up the providers, with a maps key, a user
 * position and a fake device that the test may change, and hands back the host's signals and
 * controls. A helper installs window.google before each test, and it is removed afterwards. The
 * fields report to the form after a short pause, so new values are polled for and not read at
 * once.
 */
import { ChangeDetectionStrategy, Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { provideRouter } from '@angular/router';
import { provideIonicAngular } from '@ionic/angular/provide';
import { provideStore } from '@ngxs/store';
import { page, userEvent } from 'vitest/browser';
import { formularioPronto } from '../../../testing/formulario';
import { instalarGoogleMaps } from '../../../testing/google-maps';
import type { Endereco, Localizacao } from '../../core/location/endereco.model';
import { NavegacaoState } from '../../core/navigation/navegacao.state';
import { AMBIENTE, FN_SELETOR_LOCALIZACAO } from '../../core/tokens';
import { GeoCampoEnderecoComponent } from './geo-campo-endereco/geo-campo-endereco.component';
import { GeoCampoLocalizacaoComponent } from './geo-campo-localizacao/geo-campo-localizacao.component';
import { PosicaoAparelho } from './posicao-aparelho.service';

const PONTO = { latitude: -30, longitude: -51 };
const PARTES = { rua: 'Rua A', numero: '10', complemento: null, bairro: 'Centro', cidade: null };
/**
 * The text is what the parts make when they are joined: "Rua A, 10, Centro", with the null ones
 * left out.
 */
const CASA: Endereco = {
  endereco: 'Rua A, 10, Centro',
  localizacao: null,
  pontoReferencia: 'Praça',
  completo: { ...PARTES, pontoReferencia: 'Praça' },
};

/**
 * Shows one field at a time; switching destroys one and creates the other, while both controls
 * live on.
 */
@Component({
  selector: 'app-teste',
  imports: [GeoCampoEnderecoComponent, GeoCampoLocalizacaoComponent, ReactiveFormsModule],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (mostrarEndereco()) {
      <geo-campo-endereco [completo]="completo()" [formControl]="endereco" />
    } @else {
      <geo-campo-localizacao [formControl]="localizacao" />
    }
  `,
})
class TesteComponent {
  readonly mostrarEndereco = signal(true);
  readonly completo = signal(false);
  readonly endereco = new FormControl<Endereco | null>(null);
  readonly localizacao = new FormControl<Localizacao | null>(null);
}

const botao = (name: string) => page.getByRole('button', { name });
/**
 * Exact, so that "Rua" does not match a longer label that contains it.
 */
const texto = (name: string) => page.getByRole('textbox', { name, exact: true });
/**
 * Dialogs leave the page asynchronously, even without animation, so the next step has to wait for
 * them.
 */
const fechado = () =>
  vi.waitFor(() => expect(document.querySelector('ion-modal, ion-alert')).toBeNull());
/**
 * Waits until the map is laid out, as the clicks need its real size. While the element is missing
 * its height is undefined, which fails the check and tries again, so null is never returned.
 */
const mapa = () =>
  vi.waitFor(() => {
    const google = document.querySelector('ion-modal .map-container');
    expect(google?.getBoundingClientRect().height).toBeGreaterThan(100);
    return google as HTMLElement;
  });

/**
 * Without arguments there is a maps key and no known user position.
 */
function montar(googleApiKey: string | undefined = 'chave', usuario: Localizacao | null = null) {
  const aparelho = {
    // The device starts by refusing: it has no permission and asking changes nothing, although a
    // position could be read.
    permitida: async () => false,
    pedirPermissao: async () => undefined as void,
    ler: async () => PONTO,
  };
  TestBed.configureTestingModule({
    providers: [
      provideIonicAngular({ mode: 'md', animated: false, useSetInputAPI: true }),
      provideStore([NavegacaoState]),
      provideRouter([]),
      { provide: AMBIENTE, useValue: { googleApiKey } },
      { provide: FN_SELETOR_LOCALIZACAO, useValue: () => usuario },
      { provide: PosicaoAparelho, useValue: aparelho },
    ],
  });
  const fixture = TestBed.createComponent(TesteComponent);
  // Renders again whenever a signal changes, so the tests set signals without asking for a render.
  fixture.autoDetectChanges();
  // The copy holds the same signals and controls as the component, so setting them acts on the
  // page. The device object is the provided one too, and replacing its methods reaches the
  // service.
  return { ...fixture.componentInstance, aparelho };
}

describe('Fields with a map', () => {
  beforeEach(() => instalarGoogleMaps());
  afterEach(() => Object.assign(window, { google: undefined }));

  it('picks a point, and clears it', async () => {
    const { mostrarEndereco, localizacao } = montar();
    mostrarEndereco.set(false);
    await botao('Marcar no Mapa').click();
    const primeiro = await mapa();
    // Nothing is picked yet, so there is nothing to finish or to clear.
    expect(document.querySelector('ion-modal ion-footer ion-button')).toBeNull();
    primeiro.click();
    await botao('Concluir').click();
    await fechado();
    // A bare click() carries the coordinates 0 and 0, so the point depends on the layout and only
    // its kind is checked.
    await expect
      .poll(() => localizacao.value)
      .toEqual({
        latitude: expect.any(Number),
        longitude: expect.any(Number),
      });
    // Picking in the dialog counts as a visit to the field, though no input of it had the focus.
    expect(localizacao.touched).toBe(true);

    await botao('Abrir o mapa').click();
    await botao('Limpar').click();
    await fechado();
    await expect.poll(() => localizacao.value).toBeNull();
    // The small map is drawn only while there is a point, so clearing has to remove it.
    await expect.poll(() => document.querySelector('geo-mapa')).toBeNull();
  });

  it('opens the map where the user is, without choosing the place', async () => {
    montar('chave', PONTO);
    await botao('Marcar no Mapa').click();
    const google = await mapa();
    // The user's position only centres the map; a marker would mean that it was chosen.
    expect(google.querySelector('.marcador')).toBeNull();
    const { left, top, width, height } = google.getBoundingClientRect();
    // A click in the exact middle has to mark -30, -51, which proves that the map is centred on
    // the user.
    google.dispatchEvent(
      new MouseEvent('click', { clientX: left + width / 2, clientY: top + height / 2 }),
    );
    await vi.waitFor(() =>
      expect(google.querySelector<HTMLElement>('.marcador')?.title).toBe('-30, -51'),
    );
    await botao('Fechar').click();
    await fechado();
  });

  it('takes the position of the device, and says when it may not', async () => {
    const { mostrarEndereco, localizacao, aparelho } = montar();
    mostrarEndereco.set(false);
    await botao('Minha Localização').click();
    const toast = await vi.waitFor(() => {
      const aberto = document.querySelector('ion-toast');
      expect(aberto).toBeTruthy();
      return aberto!;
    });
    // The header appears only when permission is missing; a failed reading with permission shows
    // the message alone.
    expect([toast.header, toast.message]).toEqual([
      'Sem permissão de localização',
      'Não foi possivel obter a sua localização atual!',
    ]);
    // The toast would otherwise stay on the page during the second attempt.
    await toast.dismiss();

    // Now asking grants the permission, by replacing permitida on the same object. The void drops
    // the assigned function, so that the promise still gives nothing.
    aparelho.pedirPermissao = async () => void (aparelho.permitida = async () => true);
    await botao('Minha Localização').click();
    await expect.poll(() => localizacao.value).toEqual(PONTO);
  });

  it('opens nothing while the form disables it', async () => {
    const { endereco } = montar();
    // The point is set and the field disabled in one step, so the small map is there to be clicked
    // but must not open the dialog.
    endereco.reset({ value: { ...CASA, localizacao: PONTO }, disabled: true });
    await botao('Abrir o mapa').click();
    expect(document.querySelector('ion-modal')).toBeNull();
    await expect.element(texto('Endereço Completo')).toBeDisabled();
  });

  it('takes a typed address without a maps key, and says that the map is missing', async () => {
    const { endereco } = montar('');
    // The reference comes first on purpose: alone it makes no address and reports nothing, yet it
    // must be kept until the text follows.
    await userEvent.fill(texto('Ponto de referência'), 'Praça');
    await userEvent.fill(texto('Endereço Completo'), 'Rua B, 2');
    await expect
      .poll(() => endereco.value)
      .toEqual({
        endereco: 'Rua B, 2',
        localizacao: null,
        pontoReferencia: 'Praça',
        completo: null,
      });
    await expect.element(page.getByText('O mapa não está configurado')).toBeVisible();
    await expect.element(botao('Marcar no Mapa')).toBeDisabled();
  });

  it('takes a typed position without a maps key', async () => {
    const { mostrarEndereco, localizacao } = montar('');
    mostrarEndereco.set(false);
    const campo = texto('Latitude e longitude');
    await userEvent.fill(campo, '-29.3788, -50');
    await expect.poll(() => localizacao.value).toEqual({ latitude: -29.3788, longitude: -50 });
    // Half a position is no position: the form gets null, and the warning tells why.
    await userEvent.fill(campo, '-29.3788');
    await expect.poll(() => localizacao.value).toBeNull();
    await expect.element(page.getByText('Informe a latitude e a longitude')).toBeVisible();
    // A value written by the form replaces the half-typed text as well as the point.
    localizacao.setValue(PONTO);
    await expect.element(campo).toHaveValue('-30, -51');
  });

  it('says when the map did not load, and tries again', async () => {
    // Takes away what beforeEach installed, so that the script has to be loaded.
    Object.assign(window, { google: undefined });
    // No script is fetched: the error handler is called at once, so the loader must have set it
    // before it appends the element.
    const inserir = vi.spyOn(document.head, 'append').mockImplementation((script) => {
      (script as HTMLScriptElement).onerror!('');
    });
    montar();
    await botao('Marcar no Mapa').click();
    await expect.element(page.getByText('verifique sua Internet')).toBeVisible();

    // Plays a successful load: the maps are installed, then the global function named in the
    // script's address is called, as Google Maps does when it is ready.
    inserir.mockImplementation((script) => {
      const { searchParams } = new URL((script as HTMLScriptElement).src);
      expect(searchParams.get('key')).toBe('chave');
      instalarGoogleMaps();
      (window as unknown as Record<string, () => void>)[searchParams.get('callback')!]();
    });
    await botao('Tentar novamente').click();
    await mapa();
    // One append for the failure and one for the retry: a failed load is not remembered as the
    // answer.
    expect(inserir).toHaveBeenCalledTimes(2);
    inserir.mockRestore();
    await botao('Fechar').click();
    await fechado();
  });

  it('keeps what is typed over an address that was given part by part', async () => {
    const { endereco } = montar();
    endereco.setValue(CASA);
    // Typing drops the stored parts; if they were kept, they would write "Rua A, 10, Centro" over
    // the new text.
    await userEvent.fill(texto('Endereço Completo'), 'Rua B, 2');
    await expect.poll(() => endereco.value).toMatchObject({ endereco: 'Rua B, 2', completo: null });
  });

  it('takes an address part by part', async () => {
    const { endereco, completo } = montar();
    completo.set(true);
    endereco.setValue({ ...CASA, completo: null });
    // The address has a text but no parts, and where parts are wanted it is shown as not answered.
    await expect.element(texto('Endereço Completo')).toHaveValue('');

    const abrir = async () => {
      await botao('Clique aqui para informar seu endereço completo').click();
      await expect.element(texto('Rua')).toBeVisible();
      await formularioPronto();
    };
    await abrir();
    // The number "0" is a text and so counts as given; a check for the number 0 would refuse it.
    for (const [nome, valor] of [
      ['Rua', 'Rua A'],
      ['Número', '0'],
      ['Bairro', 'Centro'],
      ['Ponto de referência', 'Praça'],
    ]) {
      // Searched inside the dialog, because the field behind it can have an input for the
      // reference too.
      await userEvent.fill(
        page
          .elementLocator(document.querySelector('ion-modal')!)
          .getByRole('textbox', { name: nome }),
        valor,
      );
    }
    await botao('Salvar').click();
    await fechado();
    // The city was not touched: it stays null and leaves no gap in the joined text.
    await expect
      .poll(() => endereco.value)
      .toMatchObject({
        endereco: 'Rua A, 0, Centro',
        pontoReferencia: 'Praça',
        completo: { rua: 'Rua A', numero: '0', cidade: null },
      });

    await abrir();
    // A change makes closing ask first; "Sim" throws it away, and the form keeps the address saved
    // before.
    await userEvent.fill(texto('Rua'), 'Rua C');
    await botao('Fechar').click();
    await botao('Sim').click();
    await fechado();
    expect(endereco.value?.endereco).toBe('Rua A, 0, Centro');

    await abrir();
    // Each of its inputs has a button of this name too.
    await page.getByText('Limpar', { exact: true }).click();
    await fechado();
    await expect.poll(() => endereco.value).toBeNull();
  });
});
