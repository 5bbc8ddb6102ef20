/*
 * Checks that the notice about the missing connection follows the state of the network. The
 * section is mounted in a small host form, then the browser is made to look offline and online
 * again, while the data stay unchanged.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { ReactiveFormsModule } from '@angular/forms';
import { montarNucleo } from '../../../testing/nucleo';
import { FormFormularioDirective } from '../../forms/form-formulario.directive';
import type { VisaoAgendeAgora } from './dados-agende-agora';
import { criarFormulario } from './formulario-solicitacao';
import { SecaoServicosComponent } from './secao-servicos.component';

/**
 * Gives the section a real form around it and one fixed view object, so that a change of the text
 * can come only from the connection.
 */
@Component({
  imports: [FormFormularioDirective, ReactiveFormsModule, SecaoServicosComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <form formFormulario [formGroup]="formulario">
      <app-secao-servicos [formulario]="formulario" [dados]="dados" />
    </form>
  `,
})
class TelaDeTeste {
  readonly formulario = criarFormulario();
  /** The services are still on their way. */
  readonly dados = { estabelecimento: { id: 'salao' }, agendas: null } as VisaoAgendeAgora;
}

it('says without a connection that the services could not be loaded', async () => {
  montarNucleo();
  const tela = TestBed.createComponent(TelaDeTeste);
  // Lets the view refresh by itself when a signal changes; the polls below would otherwise keep
  // reading the old text.
  tela.autoDetectChanges();
  const texto = () => (tela.nativeElement as HTMLElement).textContent?.trim();
  // Null agendas are neither empty nor loaded, so online no view applies and the section has no
  // text.
  expect(texto()).toBe('');

  // The getter is replaced before the event goes out, so that both tell the same to whoever reads
  // them.
  const rede = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
  window.dispatchEvent(new Event('offline'));
  await expect.poll(texto).toContain('Sem conexão com o servidor');
  // The real getter is back before the online event, and the last poll then proves that the notice
  // goes away again.
  rede.mockRestore();
  window.dispatchEvent(new Event('online'));
  await expect.poll(texto).toBe('');
});
