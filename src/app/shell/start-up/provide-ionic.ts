import {
  inject,
  makeEnvironmentProviders,
  provideAppInitializer,
  type EnvironmentProviders,
} from '@angular/core';
import { AngularDelegate, ConfigToken, provideComponentInputBinding } from '@ionic/angular/common';
import type { provideIonicAngular } from '@ionic/angular/provide';
import { initialize, mdTransitionAnimation, type AnimationBuilder } from '@ionic/core/components';

/** Nothing on the new screen can be pressed before it stands still. */
const DURACAO = 180;

/** The framework's own. Named here they are part of the first load, instead of what the first tap waits for. */
const navAnimation: AnimationBuilder = (elemento, opcoes) =>
  mdTransitionAnimation(elemento, { ...opcoes, duration: DURACAO });

/**
 * What `provideIonicAngular` does, but without its modals and popovers: nobody opens one before the first screen, which
 * loads a twentieth less this way.
 */
export function provideIonic(
  config: Parameters<typeof provideIonicAngular>[0],
): EnvironmentProviders {
  return makeEnvironmentProviders([
    { provide: ConfigToken, useValue: { navAnimation, ...config } },
    provideAppInitializer(() => {
      document.documentElement.classList.add('ion-ce');
      initialize(inject(ConfigToken));
    }),
    provideComponentInputBinding(),
    AngularDelegate,
  ]);
}
