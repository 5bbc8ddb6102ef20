/*
 * Renders two icon buttons in a host component and reads back from the DOM what ended up there:
 * tooltip, accessible name, icon and fill. A signal then changes the name, which both places must
 * follow.
 */
import { ChangeDetectionStrategy, Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { IonButton } from '@ionic/angular/ion-button';
import { radioButtonOn } from 'ionicons/icons';
import { BotaoIconeDirective } from './botao-icone.directive';

it('names an icon button for everybody, clear unless it says otherwise', async () => {
  @Component({
    imports: [BotaoIconeDirective, IonButton],
    changeDetection: ChangeDetectionStrategy.OnPush,
    template: `<ion-button [icone]="icone()" [nome]="nome()" />
      <ion-button icone="assets/nfce.svg" nome="Nota" fill="outline" />`,
  })
  class Tela {
    readonly icone = signal(radioButtonOn);
    readonly nome = signal('Ocultar');
  }
  const tela = TestBed.createComponent(Tela);
  document.body.append(tela.nativeElement);
  // Queried afresh on each poll, because Ionic fills the shadow root asynchronously; until then
  // the optional chaining gives undefined and the poll goes on.
  const botoes = () =>
    [...(tela.nativeElement as HTMLElement).querySelectorAll('ion-button')].map((botao) => [
      botao.title,
      botao.shadowRoot?.querySelector('button')?.ariaLabel,
      botao.querySelector('ion-icon')?.icon,
      ['clear', 'outline'].find((fill) => botao.classList.contains(`button-${fill}`)),
    ]);
  // Its own fill attribute wins over the "clear" that the directive sets on its host.
  const nota = ['Nota', 'Nota', 'assets/nfce.svg', 'outline'];
  await expect.poll(botoes).toEqual([['Ocultar', 'Ocultar', radioButtonOn, 'clear'], nota]);

  tela.componentInstance.nome.set('Mostrar');
  await expect.poll(() => botoes()[0].slice(0, 2)).toEqual(['Mostrar', 'Mostrar']);
});
