/*
 * Drives the options dialog through its rendered buttons and text areas, with its inputs set
 * directly and a spy as the function that closes it. Each case starts with a helper that turns on
 * fake timers, builds the dialog and returns two actions, clicking by name and writing by
 * position. Both actions let time pass before they return, so a case reads as a plain sequence.
 * Results are read from the calls of the spy and from the alerts that the dialog service double
 * has recorded.
 */
import { TestBed } from '@angular/core/testing';
import { provideIonicAngular } from '@ionic/angular/provide';
import { ModaisService } from '../../core/dialogs/modais.service';
import { ModaisDeTeste } from '../../../testing/modais';
import { FormCampoCriarOpcoesModalComponent } from './form-campo-criar-opcoes-modal.component';

const FILIAIS = [
  { valor: 'e1', label: 'Centro' },
  { valor: 'e2', label: 'Norte' },
];

describe('The dialog that writes options', () => {
  const modais = new ModaisDeTeste();
  const fechar = vi.fn(async () => undefined);

  const montar = async (entradas: Record<string, unknown>) => {
    vi.useFakeTimers();
    fechar.mockClear();
    // The double is shared by the cases, so alerts left by an earlier one would spoil the count in
    // the last.
    modais.alertas.length = 0;
    TestBed.configureTestingModule({
      providers: [
        provideIonicAngular({ mode: 'md' }),
        { provide: ModaisService, useValue: modais },
      ],
    });
    const fixture = TestBed.createComponent(FormCampoCriarOpcoesModalComponent);
    fixture.componentRef.setInput('fechar', fechar);
    Object.entries(entradas).forEach(([nome, valor]) => fixture.componentRef.setInput(nome, valor));
    fixture.autoDetectChanges();
    const elemento: HTMLElement = fixture.nativeElement;
    const esperar = () => vi.advanceTimersByTimeAsync(1_500);
    // An icon button has no text, so its title serves as its name. Of several equal names the
    // first in the document is clicked: "Mover para baixo" is the one of the first row.
    const clicar = async (nome: string) => {
      [...elemento.querySelectorAll<HTMLElement>('ion-button')]
        .find((botao) => (botao.textContent!.trim() || botao.title) === nome)!
        .click();
      await esperar();
    };
    const escrever = async (indice: number, value: string) => {
      elemento
        .querySelectorAll('ion-textarea')
        [indice].dispatchEvent(new CustomEvent('ionInput', { detail: { value } }));
      await esperar();
    };
    await esperar();
    return { clicar, escrever };
  };
  afterEach(() => vi.useRealTimers());

  it('saves the rows in their new order, and nothing while a text is missing', async () => {
    const { clicar, escrever } = await montar({ valor: FILIAIS });
    await clicar('Mover para baixo');
    await clicar('Adicionar opção');
    // Each row has two text areas: the two branches take 0 to 3, so 4 is the identifier of the new
    // row and 5 its text.
    await escrever(4, 'e3');
    await clicar('Salvar');
    expect(fechar).not.toHaveBeenCalled();

    await vi.advanceTimersByTimeAsync(3_000);
    await escrever(5, 'Sul');
    await clicar('Salvar');
    const data = [FILIAIS[1], FILIAIS[0], { valor: 'e3', label: 'Sul' }];
    expect(fechar).toHaveBeenCalledExactlyOnceWith({ role: 'salvar', data });
  });

  it('a text alone is its own identifier, and no row is no value', async () => {
    const { clicar, escrever } = await montar({ somenteLabel: true, quantidade: 1 });
    // The space at the end must be gone from both the identifier and the text.
    await escrever(0, 'Centro ');
    await clicar('Salvar');
    const data = [{ valor: 'Centro', label: 'Centro' }];
    expect(fechar).toHaveBeenLastCalledWith({ role: 'salvar', data });

    await vi.advanceTimersByTimeAsync(3_000);
    await clicar('Remover');
    await clicar('Salvar');
    expect(fechar).toHaveBeenLastCalledWith({ role: 'salvar', data: null });
  });

  it('asks before edits are lost', async () => {
    const { clicar, escrever } = await montar({ valor: FILIAIS });
    await clicar('Fechar');
    expect(fechar).toHaveBeenCalledTimes(1);
    await escrever(1, 'Leste');
    // The first answer keeps the dialog open, the second lets it close.
    modais.respostas.push(false, true);
    await clicar('Fechar');
    expect(fechar).toHaveBeenCalledTimes(1);
    await clicar('Fechar');
    expect(fechar).toHaveBeenCalledTimes(2);
    expect(modais.alertas).toHaveLength(2);
  });
});
