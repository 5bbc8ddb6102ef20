/*
 * Checks how a request for a picture copes with slow, missing or refused answers from the device.
 * The two private device calls are replaced by promises chosen in each test, while the time limits
 * and the shaping of the result run for real. Fake timers let those limits pass without waiting.
 */
import { CameraService } from './camera.service';

/** The two questions to the device, which only a phone can answer. */
interface Aparelho {
  permissaoConcedida(camera: boolean): Promise<boolean>;
  pedirFoto(camera: boolean, local: boolean): Promise<unknown>;
}

/**
 * Stays pending for good, like a system dialogue that nobody answers.
 */
const NUNCA = new Promise<never>(() => undefined);
const FOTO = { format: 'jpg', base64String: 'AA==', path: 'file:///a.jpg' };

describe('Camera', () => {
  const pedir = (permissao: Promise<boolean>, ...fotos: unknown[]) => {
    const servico = new CameraService();
    const aparelho = servico as unknown as Aparelho;
    vi.spyOn(aparelho, 'permissaoConcedida').mockReturnValue(permissao);
    const pedirFoto = vi.spyOn(aparelho, 'pedirFoto');
    // Queued in order: the first photo answers the first request, the second one the repeat.
    fotos.forEach((foto) => pedirFoto.mockReturnValueOnce(Promise.resolve(foto)));
    return { servico, pedirFoto };
  };

  beforeEach(() => vi.useFakeTimers());
  afterEach(() => vi.useRealTimers());

  it('opens as if allowed when the question stays unanswered, and then has no limit', async () => {
    const { servico, pedirFoto } = pedir(NUNCA, FOTO);
    const foto = servico.getPicture(true, false);
    await vi.advanceTimersByTimeAsync(2_999);
    expect(pedirFoto).not.toHaveBeenCalled();
    await vi.advanceTimersByTimeAsync(1);
    expect(await foto).toBe('data:image/jpeg;base64,AA==');
  });

  it('asks a second time when it was not allowed and gave nothing', async () => {
    const { servico, pedirFoto } = pedir(Promise.resolve(false), NUNCA, FOTO);
    const foto = servico.getPicture(false, true);
    // The refusal is known at once, so this uses up the wait for the first request; the second
    // then gives the photo.
    await vi.advanceTimersByTimeAsync(10_000);
    expect(await foto).toEqual({ mimeType: 'image/jpeg', local: 'file:///a.jpg' });
    expect(pedirFoto).toHaveBeenCalledTimes(2);
  });

  it('gives nothing when the person cancels', async () => {
    const { servico } = pedir(Promise.resolve(true), null);
    expect(await servico.getPicture(true, false)).toBeNull();
  });
});
