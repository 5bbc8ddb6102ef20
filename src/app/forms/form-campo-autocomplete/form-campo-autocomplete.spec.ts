/*
 * The autocomplete field is tested inside a small host with a reactive form control, as a form
 * would use it. One test writes plain values and follows how their options are looked up,
 * including late and wrong answers. The other opens the real dialog, picks an option and removes
 * it again, with the navigation store showing when the dialog is open.
 */
import { ChangeDetectionStrategy, Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { provideRouter } from '@angular/router';
import { provideIonicAngular } from '@ionic/angular/provide';
import { provideStore, Store } from '@ngxs/store';
import { of, Subject } from 'rxjs';
import { NavegacaoState } from '../../core/navigation/navegacao.state';
import type { Opcao } from '../../core/utils/opcao.model';
import type { FnBusca } from '../form-busca-opcoes/form-busca-opcoes.component';
import { FormCampoAutocompleteComponent } from './form-campo-autocomplete.component';

/**
 * The empty email shows that blank extras are left out of the label.
 */
const ANA: Opcao = {
  valor: 'ana',
  label: 'Ana',
  extras: { fone: '9999', email: '', cidade: 'POA' },
};
const BIA: Opcao = { valor: 'bia', label: 'Bia' };

@Component({
  selector: 'app-teste',
  imports: [FormCampoAutocompleteComponent, ReactiveFormsModule],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <form-campo-autocomplete
      placeholder="Escolha"
      [formControl]="controle"
      [fnBusca]="fnBusca()"
      [nrCaracteresBusca]="0"
      [labelsExtras]="['fone', 'email', 'cidade']"
    />
  `,
})
class TesteComponent {
  readonly controle = new FormControl<unknown>(null);
  /**
   * Starts as null so that a value can be written before there is anything to look it up with.
   */
  readonly fnBusca = signal<FnBusca | null>(null);
}

describe('Autocomplete', () => {
  const montar = async () => {
    TestBed.configureTestingModule({
      providers: [
        provideIonicAngular({ animated: false, useSetInputAPI: true }),
        provideStore([NavegacaoState]),
        provideRouter([]),
      ],
    });
    const fixture = TestBed.createComponent(TesteComponent);
    fixture.autoDetectChanges();
    await fixture.whenStable();
    const elemento: HTMLElement = fixture.nativeElement;
    const texto = () => elemento.querySelector('.campo')!.textContent!.trim();
    return { fixture, tela: fixture.componentInstance, elemento, texto };
  };

  it('finds the option of a plain value; a later value wins over a slow answer', async () => {
    const { fixture, tela, texto } = await montar();
    const lenta = new Subject<Opcao[]>();
    const fnBusca = vi.fn<FnBusca>((_, valor) => (valor === 'ana' ? lenta : of([BIA])));
    tela.controle.setValue('ana');
    await fixture.whenStable();
    // With no search function the lookup cannot start, so the placeholder stands until one is set.
    expect(texto()).toBe('Escolha');
    tela.fnBusca.set(fnBusca);
    await fixture.whenStable();
    expect(fnBusca).toHaveBeenCalledWith('', 'ana');
    lenta.next([ANA]);
    await fixture.whenStable();
    expect(texto()).toBe('Ana - 9999 - POA');
    // Finding the option changes what is shown, while the form keeps the plain value it wrote.
    expect(tela.controle.value).toBe('ana');

    tela.controle.setValue('ana');
    await fixture.whenStable();
    tela.controle.setValue(BIA);
    // The answer for "ana" comes before the field has been able to drop that lookup. It must be
    // discarded because the value sought is no longer the same one.
    lenta.next([ANA]);
    await fixture.whenStable();
    expect(texto()).toBe('Bia');
    // The search answers with Bia, whose value is not "outro". An option that does not match is
    // refused, and the placeholder returns.
    tela.controle.setValue('outro');
    await fixture.whenStable();
    expect(texto()).toBe('Escolha');
  });

  it('takes what is picked in the dialog, and drops it there too', async () => {
    const { fixture, tela, elemento, texto } = await montar();
    const store = TestBed.inject(Store);
    const abertos = () => store.snapshot().NavegacaoState.modais as number;
    tela.fnBusca.set(() => of([ANA, BIA]));
    await fixture.whenStable();

    // Opens the dialog, taps the row with the given label and waits for the close. The search
    // covers the whole document, as the dialog is not inside the field's element.
    const escolher = async (seletor: string, rotulo: string) => {
      elemento.querySelector<HTMLElement>('.campo')!.click();
      const linha = await vi.waitFor(() => {
        const achada = [...document.querySelectorAll<HTMLElement>(`ion-modal ${seletor}`)].find(
          (botao) => botao.textContent!.includes(rotulo),
        );
        if (!achada) throw new Error(`${rotulo} is not offered`);
        return achada;
      });
      expect(abertos()).toBe(1);
      linha.click();
      await vi.waitFor(() => expect(abertos()).toBe(0));
      await fixture.whenStable();
    };
    await escolher('utils-lista button', 'Bia');
    // A picked option reaches the form as the object itself, unlike the looked-up one above.
    expect(tela.controle.value).toBe(BIA);
    expect(texto()).toBe('Bia');

    await new Promise((resolve) => setTimeout(resolve, 2000));
    // Tapping the current option closes with null, which empties the control.
    await escolher('form-campo-autocomplete-modal .selecionada', 'Bia');
    expect(tela.controle.value).toBeNull();
    expect(tela.controle.touched).toBe(true);
  });
});
