/*
 * Checks that the first touch unblocks the sound and loads the one element that is played later.
 */
import { TestBed } from '@angular/core/testing';
import { AlertaSonoroService } from './alerta-sonoro.service';

it('plays the very sound that was loaded in the first touch', () => {
  // Must come before the service is injected, which reads this once while it is built.
  vi.spyOn(navigator.userActivation, 'hasBeenActive', 'get').mockReturnValue(false);
  const load = vi.spyOn(HTMLMediaElement.prototype, 'load');
  const play = vi.spyOn(HTMLMediaElement.prototype, 'play').mockResolvedValue();
  const alerta = TestBed.inject(AlertaSonoroService);
  expect(alerta.bloqueado()).toBe(true);

  document.body.click();
  expect(alerta.bloqueado()).toBe(false);
  // No longer muted, so this click does not load again.
  document.body.click();
  alerta.tocar();
  expect(load).toHaveBeenCalledOnce();
  expect(play.mock.contexts).toEqual(load.mock.contexts);
  vi.restoreAllMocks();
});
