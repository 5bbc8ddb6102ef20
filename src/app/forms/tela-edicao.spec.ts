import { ChangeDetectionStrategy, Component, provideZonelessChangeDetection } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl, FormGroup } from '@angular/forms';
import { Store } from '@ngxs/store';
import { ModaisService } from '../core/dialogs/modais.service';
import { VoltarParaTelaAnterior } from '../core/navigation/navegacao.actions';
import { TelaEdicao } from './tela-edicao';

@Component({
  selector: 'app-teste',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: '<input />',
})
class TesteComponent extends TelaEdicao {
  readonly formulario = new FormGroup({
    nome: new FormControl<string | null>(null),
    agenda: new FormControl<unknown>(null),
    ordem: new FormControl<number | null>(null),
  });
  override preencher(registro: object) {
    super.preencher(registro);
  }
  override completar(campos: Record<string, unknown>) {
    super.completar(campos);
  }
  override salvarRegistro(salvar: () => Promise<unknown>) {
    return super.salvarRegistro(salvar);
  }
}

describe('TelaEdicao', () => {
  const dispatch = vi.fn();
  const montar = () => {
    dispatch.mockClear();
    TestBed.configureTestingModule({
      providers: [
        provideZonelessChangeDetection(),
        { provide: Store, useValue: { dispatch } },
        { provide: ModaisService, useValue: { loading: async () => null, mostrarErro: vi.fn() } },
      ],
    });
    const fixture = TestBed.createComponent(TesteComponent);
    const tocar = () =>
      fixture.nativeElement
        .querySelector('input')
        .dispatchEvent(new Event('pointerdown', { bubbles: true }));
    return { tela: fixture.componentInstance, form: fixture.componentInstance.formulario, tocar };
  };

  it('takes stored versions until somebody types, and what controls choose is no change', () => {
    const { tela, form, tocar } = montar();
    tela.preencher({ nome: 'Corte', agenda: 'a1' });
    form.patchValue({ agenda: { valor: 'a1', label: 'Ana' }, ordem: 1 });
    expect(tela.mudanca()).toBe(false);

    tocar();
    expect(tela.mudanca()).toBe(false);
    tela.preencher({ nome: 'Corte masculino' });
    expect(form.value.nome).toBe('Corte masculino');

    tocar();
    form.patchValue({ nome: 'Barba' });
    expect(tela.mudanca()).toBe(true);
    tela.preencher({ nome: 'Cabelo', ordem: 7 });
    expect(form.value).toMatchObject({ nome: 'Barba', ordem: 1 });

    form.patchValue({ nome: 'Corte masculino', agenda: 'a1' });
    expect(tela.mudanca()).toBe(false);
  });

  it('late defaults fill only fields that nobody has changed, and do not count as changes', () => {
    const { tela, form, tocar } = montar();
    tela.preencher({ nome: 'Corte' });
    tocar();
    form.patchValue({ nome: 'Barba' });
    tela.completar({ nome: 'Padrão', ordem: 3 });
    expect(form.value).toMatchObject({ nome: 'Barba', ordem: 3 });
    form.patchValue({ nome: 'Corte' });
    expect(tela.mudanca()).toBe(false);
  });

  it('leaves only once the record was saved', async () => {
    const { tela } = montar();
    expect(await tela.salvarRegistro(async () => null)).toBe(false);
    expect(await tela.salvarRegistro(() => Promise.reject(new Error('sem rede')))).toBe(false);
    expect(tela.submit).toBe(false);
    expect(dispatch).not.toHaveBeenCalled();

    expect(await tela.salvarRegistro(async () => ({ id: '1' }))).toBe(true);
    expect(tela.submit).toBe(true);
    expect(dispatch).toHaveBeenCalledWith(new VoltarParaTelaAnterior());
  });
});
