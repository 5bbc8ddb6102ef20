/*
 * Starts an application that shows one gallery page at a time, chosen by the hash of the address.
 * A link changes the hash, the listener looks the name up in PAGES and awaits its import, and the
 * component class then goes into the page signal, from which NgComponentOutlet creates it. Change
 * detection runs without zones, so it is the signal that brings the loaded page to the screen. The
 * providers given at bootstrap serve all pages, with fixed answers in place of a back end.
 */
import {
  ChangeDetectionStrategy,
  Component,
  inject,
  provideAppInitializer,
  provideZonelessChangeDetection,
  signal,
  type Type,
} from '@angular/core';
import { NgComponentOutlet } from '@angular/common';
import { bootstrapApplication } from '@angular/platform-browser';
import { provideRouter } from '@angular/router';
import { IonApp } from '@ionic/angular/ion-app';
import { IonContent } from '@ionic/angular/ion-content';
import { provideIonicAngular } from '@ionic/angular/provide';
import { provideStore } from '@ngxs/store';
import { EMPTY, of } from 'rxjs';
import type { Imagem } from '../app/core/files/imagem.model';
import { ImagensService } from '../app/core/files/imagens.service';
import { I18n } from '../app/core/time/i18n';
import { AMBIENTE, I18N } from '../app/core/tokens';
import { NavegacaoState } from '../app/core/navigation/navegacao.state';
import { DIALOG_DATA } from './dialogs.gallery';

/** Every page shows a family of controls in its states; its address is "#" and its name. */
const PAGES: Record<string, () => Promise<Type<unknown>>> = {
  // The import sits inside the function, so the code of a page is fetched when the page is first
  // asked for.
  bookings: async () => (await import('./bookings.gallery')).BookingsGalleryComponent,
  cards: async () => (await import('./cards.gallery')).CardsGalleryComponent,
  collapsible: async () => (await import('./collapsible.gallery')).CollapsibleGalleryComponent,
  creator: async () => (await import('./creator.gallery')).CreatorGalleryComponent,
  dates: async () => (await import('./dates.gallery')).DatesGalleryComponent,
  // The module of this page is loaded from the start, because DIALOG_DATA is imported from it
  // above.
  dialogs: async () => (await import('./dialogs.gallery')).DialogsGalleryComponent,
  maps: async () => (await import('./maps.gallery')).MapsGalleryComponent,
  media: async () => (await import('./media.gallery')).MediaGalleryComponent,
  'long-list': async () => (await import('./long-list.gallery')).LongListGalleryComponent,
  lists: async () => (await import('./lists.gallery')).ListsGalleryComponent,
  rows: async () => (await import('./rows.gallery')).RowsGalleryComponent,
  options: async () => (await import('./options.gallery')).OptionsGalleryComponent,
  payment: async () => (await import('./payment.gallery')).PaymentGalleryComponent,
  printer: async () => (await import('./printer.gallery')).PrinterGalleryComponent,
  typed: async () => (await import('./typed.gallery')).TypedGalleryComponent,
};

@Component({
  selector: 'app-root',
  imports: [IonApp, IonContent, NgComponentOutlet],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <ion-app>
      <ion-content class="ion-padding">
        <nav>
          @for (name of names; track name) {
            <a [href]="'#' + name">{{ name }}</a>
          }
        </nav>
        <ng-container [ngComponentOutlet]="page()" />
      </ion-content>
    </ion-app>
  `,
  styles: `
    nav {
      display: flex;
      flex-wrap: wrap;
      gap: 8px 16px;
      margin-bottom: 24px;
    }
  `,
})
class GalleryComponent {
  /**
   * The links come from the keys, so a new entry in PAGES gets its link without a change to the
   * template.
   */
  protected readonly names = Object.keys(PAGES);
  /**
   * Holds the class and not an instance. With null the outlet stays empty.
   */
  protected readonly page = signal<Type<unknown> | null>(null);

  constructor() {
    // slice(1) drops the "#", so "#maps" looks up "maps". An empty hash or an unknown name finds
    // no function; the optional call then gives undefined, and null clears the page.
    const show = async () => this.page.set((await PAGES[location.hash.slice(1)]?.()) ?? null);
    // Moving to another hash does not reload the document, so this event is the sign to change the
    // page.
    addEventListener('hashchange', show);
    // The hash that is present at startup fires no event, so the first page has to be asked for
    // here.
    void show();
  }
}

// The router has no routes, as the hash picks the page, but its services can still be injected.
// useExisting makes I18N and I18n the same instance. EMPTY completes without a value, so a picture
// without a url gets no address at all. DIALOG_DATA is an array, which Angular flattens. The
// initializer runs in an injection context, which lets it call inject, and Angular waits for a
// promise or observable that it returns.
bootstrapApplication(GalleryComponent, {
  providers: [
    provideZonelessChangeDetection(),
    provideIonicAngular({ mode: 'md', useSetInputAPI: true }),
    provideRouter([]),
    provideStore([NavegacaoState]),
    { provide: I18N, useExisting: I18n },
    { provide: AMBIENTE, useValue: { googleApiKey: 'nenhuma' } },
    // No back end here: only pictures that have their address are shown.
    {
      provide: ImagensService,
      useValue: { obterUrlImagem: (imagem?: Imagem) => (imagem?.url ? of(imagem.url) : EMPTY) },
    },
    DIALOG_DATA,
    provideAppInitializer(() => inject(I18N).setarIdiomaLocalizacao()),
  ],
}).catch((error) => console.error(error));
