/*
 * Checks that a submitted form shows the reason beside settings whose values are refused. A small
 * host component builds the form and its rows from the same list, and the test submits it until
 * both messages can be read.
 */
import { ChangeDetectionStrategy, Component, provideZonelessChangeDetection } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { ReactiveFormsModule, Validators } from '@angular/forms';
import { ModaisService } from '../../core/dialogs/modais.service';
import { FormFormularioDirective } from '../../forms/form-formulario.directive';
import { type CampoConfig, exigido, formularioConfig, simNao } from './campo-config';
import { LinhaConfigComponent } from './linha-config.component';

/**
 * Both rows start out invalid. `required` accepts false, which simNao would set, so the first
 * needs null instead; in the second, 0 is below the minimum of 1.
 */
const CAMPOS: CampoConfig<Record<string, unknown>>[] = [
  { ...simNao('imprime', 'Imprime'), inicial: null, validador: exigido },
  { campo: 'dias', rotulo: 'Dias', tipo: 'inteiro', inicial: 0, validador: Validators.min(1) },
];

@Component({
  selector: 'app-teste',
  imports: [FormFormularioDirective, LinhaConfigComponent, ReactiveFormsModule],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <form formFormulario [formGroup]="formulario">
      @for (campo of campos; track campo.campo) {
        <app-linha-config [campo]="campo" />
      }
    </form>
  `,
})
class TesteComponent {
  readonly campos = CAMPOS;
  readonly formulario = formularioConfig(CAMPOS);
}

it('a setting that is refused says why', async () => {
  TestBed.configureTestingModule({
    providers: [
      provideZonelessChangeDetection(),
      { provide: ModaisService, useValue: { mostrarToast: vi.fn() } },
    ],
  });
  const tela = TestBed.createComponent(TesteComponent);
  const elemento: HTMLElement = tela.nativeElement;
  await tela.whenStable();
  // Each try submits again and then looks for both texts, since they need not be there right after
  // the first event.
  await vi.waitFor(
    () => {
      elemento.querySelector('form')!.dispatchEvent(new Event('submit', { cancelable: true }));
      expect(elemento.innerText).toContain('Campo Obrigatório!');
      expect(elemento.innerText).toContain('não deve ser inferior a 1!');
    },
    { interval: 500 },
  );
});
