/*
 * Mounts a small form with two wrong fields and drives it by clicks, focus and fake time, with the
 * dialogs and the navigation guard replaced by stubs. A submit counts once the form is 300 ms old
 * or dirty, and its outcome follows a 500 ms pause, so the tests move the clock around a press
 * before they read the errors, the focus, the toast or the count of emissions. The stubs are
 * shared by the whole suite, while the form and the clock are set up anew by `montar`.
 */
import { ChangeDetectionStrategy, Component, provideZonelessChangeDetection } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl, FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import type { ActivatedRouteSnapshot, RouterStateSnapshot } from '@angular/router';
import { ModaisService } from '../core/dialogs/modais.service';
import { liberarToques } from '../core/display/janela-toques';
import { NavegacaoGuard } from '../core/navigation/navegacao.guard';
import { AlteracoesPendentesGuard } from './alteracoes-pendentes.guard';
import { FormCampoFormularioDirective } from './form-campo-formulario.directive';
import { FormCampoOcultarComponent } from './form-campo-ocultar/form-campo-ocultar.component';
import { FormFormularioDirective } from './form-formulario.directive';
import { Validadores } from './validadores';

/**
 * The fixed places run against the template: `nome` stands first on the screen, but `hora` has
 * place 1, so a refused submit must lead to `hora`.
 */
@Component({
  selector: 'app-teste',
  imports: [ReactiveFormsModule, FormFormularioDirective, FormCampoFormularioDirective],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <form formFormulario [formGroup]="formulario" (formSubmit)="enviados = enviados + 1">
      <div><input id="nome" formControlName="nome" formCampoFormulario formTabIndex="2" /></div>
      <div><input id="hora" formControlName="hora" formCampoFormulario formTabIndex="1" /></div>
      <button>Salvar</button>
    </form>
  `,
})
class TesteComponent {
  enviados = 0;
  /**
   * Both controls start out wrong, so an untouched form is refused.
   */
  readonly formulario = new FormGroup({
    nome: new FormControl('', Validators.required),
    hora: new FormControl('10:75', Validadores.horasMinutos),
  });
}

describe('formFormulario', () => {
  const fecharToast = vi.fn(async () => true);
  // Has to resolve to something with `dismiss`: the directive keeps the toast and closes it when a
  // later submit goes through.
  const toast = vi.fn(async () => ({ dismiss: fecharToast }));
  const confirmacao = vi.fn();
  // The guard stub reads this at each call, so a test can forbid leaving halfway through.
  let permitida = true;

  const montar = async () => {
    // Comes before the component is created, because the directive takes its start from
    // `Date.now()` and measures the first 300 ms from there.
    vi.useFakeTimers();
    TestBed.configureTestingModule({
      providers: [
        provideZonelessChangeDetection(),
        { provide: ModaisService, useValue: { mostrarToast: toast, confirmacao } },
        { provide: NavegacaoGuard, useValue: { canDeactivate: () => permitida } },
      ],
    });
    const tela = TestBed.createComponent(TesteComponent);
    tela.detectChanges();
    const elemento: HTMLElement = tela.nativeElement;
    const enviar = () => elemento.querySelector('button')!.click();
    // In the order of the page, not of the tab places: index 0 is `nome`, index 1 is `hora`. A
    // hidden message counts as an empty one.
    const erros = () =>
      [...elemento.querySelectorAll<HTMLElement>('[formCampoFormularioErro]')].map((div) =>
        div.hidden ? '' : div.textContent,
      );
    return { tela, elemento, enviar, erros, formulario: tela.componentInstance.formulario };
  };

  // The calls of `toast` are cleared because tests here count them or expect none.
  afterEach(() => {
    vi.useRealTimers();
    toast.mockClear();
  });

  it('ignores a submit of its first moments, then leads to the first wrong field', async () => {
    const { tela, elemento, enviar, erros } = await montar();
    enviar();
    await vi.advanceTimersByTimeAsync(1_000);
    expect(toast).not.toHaveBeenCalled();
    expect(erros()).toEqual(['', '']);

    // Sent from within a field, as phones do.
    elemento.querySelector<HTMLInputElement>('#nome')!.focus();
    enviar();
    // Both messages stand there before the clock moves: showing them does not wait for the pause
    // that delays the emission. 10 hours and 75 minutes make 11:15.
    expect(erros()).toEqual([
      'Campo Obrigatório!',
      'Horário inválido, horário informado 10:75 seria interpretado como 11:15!',
    ]);
    // Ends the 500 ms pause, after which the form is found invalid and the focus goes from `nome`
    // to `hora`.
    await vi.advanceTimersByTimeAsync(500);
    expect(document.activeElement).toBe(elemento.querySelector('#hora'));
    // Gone and back again, it would move the page each time.
    expect(erros()[1]).toContain('11:15');
    expect(toast).toHaveBeenCalledWith(
      expect.objectContaining({ message: expect.stringContaining('11:15'), color: 'danger' }),
    );
    // Nobody typed, so the focus is taken away again 500 ms after it was given. The message has to
    // outlast that.
    await vi.advanceTimersByTimeAsync(500);
    expect(document.activeElement).toBe(document.body);
    expect(erros()[1]).toContain('11:15');
    expect(tela.componentInstance.enviados).toBe(0);

    // Three blanks are trimmed to an empty text during the submit, before validity is checked, so
    // the required field is refused.
    tela.componentInstance.formulario.setValue({ nome: '   ', hora: '10:15' });
    enviar();
    expect(erros()).toEqual(['Campo Obrigatório!', '']);
    await vi.advanceTimersByTimeAsync(500);
    expect(tela.componentInstance.enviados).toBe(0);

    // Here the blanks go because the control's name starts with `nome`. The refusals before it did
    // not use up the 3 s window, since validity is checked first.
    tela.componentInstance.formulario.setValue({ nome: '  Ana ', hora: '10:15' });
    enviar();
    await vi.advanceTimersByTimeAsync(500);
    expect(tela.componentInstance.enviados).toBe(1);
    expect(tela.componentInstance.formulario.value.nome).toBe('Ana');
    // Refused submits leave the toast open; the one that is emitted closes it.
    expect(fecharToast).toHaveBeenCalledOnce();
  });

  it('says what is wrong where it does not cover the field', async () => {
    const { elemento, enviar } = await montar();
    await vi.advanceTimersByTimeAsync(1_000);
    // Pinned to the top, the field ends above 70% of the window height and the toast goes to the
    // bottom; pinned to the bottom, it is the other way round.
    for (const position of ['bottom', 'top']) {
      elemento.style.cssText = `position: fixed; ${position === 'top' ? 'bottom' : 'top'}: 0`;
      enviar();
      await vi.advanceTimersByTimeAsync(500);
      expect(toast).toHaveBeenLastCalledWith(expect.objectContaining({ position }));
    }
  });

  it('does not refuse in silence what lacks something that it shows no field for', async () => {
    const { enviar, formulario, tela } = await montar();
    await vi.advanceTimersByTimeAsync(1_000);
    formulario.setValue({ nome: 'Ana', hora: '10:15' });
    const escondido = new FormControl('', Validators.required);
    // The cast is needed because the typed group knows only `nome` and `hora`. No element
    // registers for this control, so it makes the group invalid without an error that could be led
    // to.
    (formulario as FormGroup).addControl('escondido', escondido);
    enviar();
    // Covers the 500 ms pause and the 1,500 ms that the directive waits for a field to report an
    // error before it gives the general message.
    await vi.advanceTimersByTimeAsync(2_500);
    expect(toast).toHaveBeenCalledWith(
      expect.objectContaining({ message: expect.stringContaining('não foram carregadas') }),
    );
    escondido.setValue('x');
    enviar();
    await vi.advanceTimersByTimeAsync(500);
    expect(tela.componentInstance.enviados).toBe(1);
  });

  it('stays in the wrong field for who begins to correct it', async () => {
    const { elemento, enviar } = await montar();
    await vi.advanceTimersByTimeAsync(1_000);
    enviar();
    // The focus arrived at 500 ms and would be taken away at 1,000 ms; typing at 900 ms cancels
    // that.
    await vi.advanceTimersByTimeAsync(900);
    const campo = document.activeElement!;
    campo.dispatchEvent(new InputEvent('input', { bubbles: true }));
    await vi.advanceTimersByTimeAsync(1_000);
    expect(document.activeElement).toBe(campo);
    expect(campo).toBe(elemento.querySelector('#hora'));
  });

  it('waits with the error while somebody chooses for the field in a dialog', async () => {
    const { elemento, erros } = await montar();
    await vi.advanceTimersByTimeAsync(2_000);
    const nome = elemento.querySelector<HTMLInputElement>('#nome')!;
    // Appended to the body, so the focus really leaves the form when it moves into the dialog.
    const dialogo = document.createElement('ion-modal');
    dialogo.innerHTML = '<input />';
    document.body.append(dialogo);
    nome.focus();
    dialogo.querySelector('input')!.focus();
    await vi.advanceTimersByTimeAsync(1_000);
    expect(erros()[0]).toBe('');
    dialogo.remove();
    nome.focus();
    // This time the field is left for nothing else, and the error may appear.
    nome.blur();
    await vi.advanceTimersByTimeAsync(1_000);
    expect(erros()[0]).toBe('Campo Obrigatório!');
  });

  it('answers a submit that comes while the fields are being set up', async () => {
    const { enviar, erros } = await montar();
    // Past the 300 ms limit, so the submit counts. `onSubmit$` replays it for 1,500 ms to fields
    // that subscribe later.
    await vi.advanceTimersByTimeAsync(400);
    enviar();
    await vi.advanceTimersByTimeAsync(200);
    expect(erros()).toEqual(['Campo Obrigatório!', expect.stringContaining('11:15')]);
    await vi.advanceTimersByTimeAsync(300);
    // Two wrong fields still give one toast, 500 ms after the press.
    expect(toast).toHaveBeenCalledOnce();
  });

  it('opens a folded row for a value that is loaded, and for an error', async () => {
    // Must run before `montar` creates the component. Only imports and template change: `hora`
    // stays in the group, wrong and without a field.
    TestBed.overrideComponent(TesteComponent, {
      set: {
        imports: [
          FormCampoFormularioDirective,
          FormCampoOcultarComponent,
          FormFormularioDirective,
          ReactiveFormsModule,
        ],
        template: `
          <form formFormulario [formGroup]="formulario">
            <form-campo-ocultar>
              <ng-template #formCampo><input formControlName="nome" formCampoFormulario /></ng-template>
            </form-campo-ocultar>
            <button type="submit">Salvar</button>
          </form>
        `,
      },
    });
    const { elemento, enviar, formulario } = await montar();
    const input = elemento.querySelector('input')!;
    const dobrar = () => elemento.querySelector<HTMLElement>('ion-button')!.click();
    await vi.advanceTimersByTimeAsync(5_000);
    expect(input.checkVisibility()).toBe(false);
    formulario.patchValue({ nome: 'Ana' });
    await vi.advanceTimersByTimeAsync(50);
    expect(input.checkVisibility()).toBe(true);

    // Emptied and folded by hand, the row is closed over a wrong field, which the submit must open
    // to focus it.
    formulario.patchValue({ nome: '' });
    dobrar();
    await vi.advanceTimersByTimeAsync(50);
    expect(input.checkVisibility()).toBe(false);
    enviar();
    await vi.advanceTimersByTimeAsync(500);
    expect(document.activeElement).toBe(input);
  });

  it('hides an error while it is mended, and emits once in 3 s, also with every field disabled', async () => {
    const { tela, enviar, erros, formulario } = await montar();
    await vi.advanceTimersByTimeAsync(1_000);
    enviar();
    // Corrected within the pause, so the submit above is no longer refused when it is judged.
    formulario.setValue({ nome: 'Ana', hora: '10:45' });
    expect(erros()).toEqual(['', '']);

    // A disabled group is neither valid nor invalid, and the directive refuses only what is
    // invalid. The presses so far fall into one pause and give one emission.
    formulario.disable();
    enviar();
    enviar();
    await vi.advanceTimersByTimeAsync(500);
    expect(tela.componentInstance.enviados).toBe(1);
    // Its pause ends 500 ms after the first emission, inside the 3 s window, so it is dropped. The
    // next one ends 3.5 s after it and passes.
    enviar();
    await vi.advanceTimersByTimeAsync(2_000);
    expect(tela.componentInstance.enviados).toBe(1);
    await vi.advanceTimersByTimeAsync(1_000);
    enviar();
    await vi.advanceTimersByTimeAsync(500);
    expect(tela.componentInstance.enviados).toBe(2);

    // "Não" to a question of the form; then it is sent on purpose.
    liberarToques();
    enviar();
    await vi.advanceTimersByTimeAsync(500);
    expect(tela.componentInstance.enviados).toBe(3);
  });

  it('asks before changes are lost', async () => {
    const { tela, formulario } = await montar();
    await vi.advanceTimersByTimeAsync(1_000);
    formulario.setValue({ nome: 'Ana', hora: '' });
    const guard = TestBed.inject(AlteracoesPendentesGuard);
    // Answers the next question with `resposta`: null stays, false leaves without saving, true
    // saves through the form and stays for now.
    const sair = (resposta: boolean | null, submit = false) => {
      confirmacao.mockResolvedValueOnce(resposta);
      return guard.canDeactivate(
        { mudanca: () => true, submit },
        {} as ActivatedRouteSnapshot,
        {} as RouterStateSnapshot,
        {} as RouterStateSnapshot,
      );
    };
    expect(await sair(null)).toBe(false);
    expect(await sair(false)).toBe(true);
    expect(await sair(true)).toBe(false);
    await vi.advanceTimersByTimeAsync(500);
    expect(tela.componentInstance.enviados).toBe(1);

    // With the form gone there is nothing to save, so the question changes its meaning: true now
    // leaves.
    tela.destroy();
    expect(await sair(null)).toBe(false);
    expect(await sair(true)).toBe(true);
    expect(confirmacao).toHaveBeenLastCalledWith(
      'Você tem certeza que deseja sair desta tela sem salvar as alterações?',
      'Atenção',
    );

    // The browser's own back button: refused without a question.
    permitida = false;
    // Forgets the earlier questions, so that the last expectation speaks of this attempt alone.
    confirmacao.mockClear();
    expect(await sair(true)).toBe(false);
    expect(confirmacao).not.toHaveBeenCalled();
  });
});
