import { AsyncPipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, provideZonelessChangeDetection } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormArray, FormControl, FormGroup, ReactiveFormsModule, Validators } from '@angular/forms';
import { ActivatedRoute, convertToParamMap } from '@angular/router';
import { Store } from '@ngxs/store';
import { BehaviorSubject, of, Subject } from 'rxjs';
import { type Edicao, EdicoesRecusadas } from '../core/data/edicoes-recusadas';
import { camposMudados } from '../core/data/writes';
import { ModaisService } from '../core/dialogs/modais.service';
import { VoltarParaTelaAnterior } from '../core/navigation/navegacao.actions';
import { NavegacaoState } from '../core/navigation/navegacao.state';
import { ESTABELECIMENTO_SELECTOR } from '../core/tokens';
import { FormUtils } from '../core/utils/form-utils';
import type { Opcao } from '../core/utils/opcao.model';
import { escolha, opcoes } from './escolha';
import { FormCampoMarcarComponent } from './form-campo-marcar/form-campo-marcar.component';
import { FormLinhaComponent } from './form-linha/form-linha.component';
import { TelaEdicao } from './tela-edicao';
import { RESULTADO_CHEGOU } from './value-control';

/**
 * The optional fields are those that a stored record may lack. A missing field leaves the form's
 * default in place: without `duracao` the form holds '00:30', and a save writes it.
 */
interface Servico {
  id: string;
  nome: string;
  agendas?: string[] | null;
  ordem?: number | null;
  duracao?: string | null;
  avisos?: Opcao<string>[] | null;
  nota?: { codigo: string | null; tipo: string | null; novo?: string } | null;
}

/**
 * The screen subscribes while it is being created, so this must be assigned before
 * `createComponent`.
 */
let armazenado$: Subject<Servico | null>;

@Component({
  selector: 'app-teste',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: '<input />',
})
class TesteComponent extends TelaEdicao<Servico> {
  /**
   * Two kinds of choices: `escolha` is saved as plain values, here ids, while `opcoes` keeps the
   * options themselves in the record.
   */
  readonly formulario = new FormGroup({
    nome: new FormControl<string | null>(null),
    agendas: escolha<string[]>(),
    ordem: new FormControl<number | null>(null),
    duracao: new FormControl<string | null>('00:30'),
    avisos: opcoes<Opcao<string>[]>(),
  });
  readonly salvos: Partial<Servico>[] = [];
  /**
   * The second argument of the save callback: the record for a store that replaces it as a whole.
   */
  readonly inteiros: Servico[] = [];
  /**
   * What the server answers. Tests replace it: an object with an id counts as stored, null or a
   * rejection as a failure.
   */
  resposta: () => Promise<unknown> = async () => ({ id: 'novo' });

  constructor() {
    super();
    // 'servico' is the name of the route parameter that `montar` fills. A BehaviorSubject delivers
    // during this call, so the form is filled by the time `montar` returns.
    this.lerRegistro('servico', () => armazenado$).subscribe();
  }
  salvar() {
    return this.salvarRegistro((alteracoes, inteiro) => {
      this.salvos.push(alteracoes);
      this.inteiros.push(inteiro);
      return this.resposta();
    });
  }
  salvarComoDocumento() {
    return this.salvarDocumento((campos) => {
      this.salvos.push(campos);
      return this.resposta();
    });
  }
  /**
   * This and the four overrides below only make protected methods public, so that the tests can
   * call them.
   */
  override bloquear(...campos: (keyof Servico)[]) {
    super.bloquear(...campos);
  }
  override derivar(campos: Record<string, unknown>) {
    super.derivar(campos);
  }
  override completar(campos: Record<string, unknown>) {
    super.completar(campos);
  }
  override copiar(campos: Record<string, unknown>) {
    super.copiar(campos);
  }
  override completarAusentes(campos: Record<string, unknown>) {
    super.completarAusentes(campos);
  }
}

/**
 * The same screen with real fields, for tests in which a control itself rewrites its value once
 * options arrive: ids become options, and what is not offered drops out. The labels of the lines
 * also appear in the question about a conflict.
 */
@Component({
  selector: 'app-teste-opcoes',
  imports: [AsyncPipe, FormCampoMarcarComponent, FormLinhaComponent, ReactiveFormsModule],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <form [formGroup]="formulario">
      <form-linha rotulo="Nome"><input formControlName="nome" /></form-linha>
      <form-linha rotulo="Agendas">
        <form-campo-marcar
          formControlName="agendas"
          [marcarSomenteUm]="false"
          [opcoes]="opcoes$ | async"
        />
      </form-linha>
    </form>
  `,
})
class ComOpcoesComponent extends TesteComponent {
  /**
   * Nothing is emitted until a test does so, and a value sent before the template has subscribed
   * is lost. Hence the `whenStable` before the first `next`.
   */
  readonly opcoes$ = new Subject<Opcao[]>();
}

const dispatch = vi.fn();
let dialogoAberto = false;
/**
 * Tells whether a dialog is open, and answers 'e1' for everything else, the same value that a
 * refused edit carries in `tela`.
 */
const selectSnapshot = (de: unknown) => (de === NavegacaoState.modal ? dialogoAberto : 'e1');
const select = (de: unknown) => (de === NavegacaoState.modal ? of(false) : of('e1', 'lista'));
const confirmacao = vi.fn<ModaisService['confirmacao']>();

/**
 * Without an id the screen is for a new record. With an id but no `registro` it waits until the
 * test sends one.
 */
function montar(id?: string, registro?: Omit<Servico, 'id'>, tipo = TesteComponent) {
  dispatch.mockClear();
  armazenado$ = registro
    ? new BehaviorSubject<Servico | null>({ id: id!, ...registro })
    : new Subject();
  TestBed.configureTestingModule({
    providers: [
      provideZonelessChangeDetection(),
      { provide: Store, useValue: { dispatch, selectSnapshot, select } },
      { provide: ESTABELECIMENTO_SELECTOR, useValue: null },
      { provide: FormUtils, useValue: {} },
      {
        provide: ModaisService,
        useValue: { loading: async () => null, mostrarErro: vi.fn(), confirmacao },
      },
      {
        provide: ActivatedRoute,
        useValue: { snapshot: { paramMap: convertToParamMap(id ? { servico: id } : {}) } },
      },
    ],
  });
  const fixture = TestBed.createComponent(tipo);
  // The event has to bubble, since the screen listens further up than the input.
  const tocar = () =>
    fixture.nativeElement
      .querySelector('input')
      .dispatchEvent(new Event('pointerdown', { bubbles: true }));
  return {
    tela: fixture.componentInstance,
    form: fixture.componentInstance.formulario,
    tocar,
    fixture,
  };
}

/** The same form with a group of fields. */
function comNota(nota: Servico['nota'], outros: Partial<Servico> = {}) {
  // The control is added before the first `next`; a record that came earlier would find no place
  // for its `nota`.
  const montada = montar('s1');
  const grupo = new FormGroup({ codigo: new FormControl(''), tipo: new FormControl('') });
  (montada.form as FormGroup).addControl('nota', grupo);
  armazenado$.next({ id: 's1', nome: 'Corte', nota, ...outros });
  return { ...montada, nota: grupo };
}

// Each person's fields are merged one by one: codigo '2' is the user's, tipo 'b' and novo 'c' are
// the other's, though the form has no control for `novo`. Of the merged group just the path
// nota.codigo counts as changed. The second case begins with no group at all.
it.each([{ codigo: '1', tipo: 'a' }, null])(
  'two people may change different fields of one group, and add some: %j',
  async (antes) => {
    const { tela, nota, tocar } = comNota(antes);
    tocar();
    nota.patchValue({ codigo: '2' });
    const codigo = antes?.codigo ?? null;
    armazenado$.next({ id: 's1', nome: 'Corte', nota: { codigo, tipo: 'b', novo: 'c' } });
    await tela.salvar();
    expect(tela.salvos[0].nota).toEqual({ codigo: '2', tipo: 'b', novo: 'c' });
    // What this device has yet to hear of stays too.
    const gravados = camposMudados([['nota'], tela.salvos[0].nota]);
    expect(gravados).toEqual([[['nota', 'codigo'], '2']]);
  },
);

// Here the screen hears nothing of the other save. Even over a null group it writes the single
// path nota.codigo; writing the group whole would wipe out what the other person put into it.
it('two people may fill an empty group at the same moment', async () => {
  const { tela, nota, tocar } = comNota(null);
  tocar();
  nota.patchValue({ codigo: '2' });
  await tela.salvar();
  const gravados = camposMudados([['nota'], tela.salvos[0].nota]);
  expect(gravados).toEqual([[['nota', 'codigo'], '2']]);
});

it('two people may add to one list', async () => {
  const [toalha, roupa, jejum] = ['Toalha', 'Roupa', 'Jejum'].map((label) => ({
    valor: label,
    label,
  }));
  const { tela, form, tocar } = montar('s1', { nome: 'Corte', avisos: [toalha] });
  tocar();
  form.patchValue({ avisos: [toalha, roupa] });
  armazenado$.next({ id: 's1', nome: 'Corte', avisos: [toalha, jejum] });
  await tela.salvar();
  // Both additions to [toalha] are kept, the user's own first.
  expect(tela.salvos[0].avisos).toEqual([toalha, roupa, jejum]);
});

// Both changed codigo from '1', to '2' and to '3', so there is no way to merge them. Saying no to
// the question makes the save return false.
it('asks before a text within a group replaces that of somebody else', async () => {
  const { tela, nota, tocar } = comNota({ codigo: '1', tipo: 'a' });
  confirmacao.mockReset().mockResolvedValueOnce(false);
  tocar();
  nota.patchValue({ codigo: '2' });
  armazenado$.next({ id: 's1', nome: 'Corte', nota: { codigo: '3', tipo: 'a' } });
  expect(await tela.salvar()).toBe(false);
  expect(confirmacao).toHaveBeenCalledOnce();
});

// Rows are contested as a list. The first save is declined: it writes nothing and puts 'c' into
// the row. The second one carries the other change, ordem 2, and the default duration, but no
// rows.
it('rows that somebody else has rewritten can be left to him', async () => {
  const linhas = (texto: string) => ({ id: 's1', nome: 'Corte', linhas: [{ texto }] });
  const { tela, form, tocar } = montar('s1');
  const campo = new FormArray([new FormGroup({ texto: new FormControl('') })]);
  (form as FormGroup).addControl('linhas', campo);
  armazenado$.next(linhas('a'));
  tocar();
  campo.patchValue([{ texto: 'b' }]);
  form.patchValue({ ordem: 2 });
  armazenado$.next(linhas('c'));
  confirmacao.mockReset().mockResolvedValueOnce(false);
  await tela.salvar();
  expect(campo.value).toEqual([{ texto: 'c' }]);
  await tela.salvar();
  expect(tela.salvos).toEqual([{ id: 's1', duracao: '00:30', ordem: 2 }]);
});

it('settings are saved by field: who saves them at the same moment loses nothing', async () => {
  const antigo = { nome: 'Corte', duracao: '01:00', ordem: 1, antigo: true };
  const { tela, form, tocar } = montar('s1', antigo);
  tocar();
  form.patchValue({ nome: 'Barba' });
  await tela.salvarComoDocumento();
  // `toStrictEqual` tells a key that holds undefined from a missing one. `antigo`, for which the
  // form has no field, is passed as undefined, while the unchanged duracao and ordem are not
  // passed at all.
  expect(tela.salvos).toStrictEqual([{ id: 's1', nome: 'Barba', antigo: undefined }]);
});

// The user's nome and nota.codigo lie over the version that arrived last, which gives agendas,
// ordem 2 and tipo 'b'. The result holds the form's fields, so there is no id in it, and duracao
// comes from the form's default.
it('a record that is replaced as a whole keeps what somebody else has changed meanwhile', async () => {
  const { tela, form, nota, tocar } = comNota({ codigo: '1', tipo: 'a' }, { ordem: 1 });
  tocar();
  form.patchValue({ nome: 'Barba' });
  nota.patchValue({ codigo: '2' });
  armazenado$.next({
    id: 's1',
    nome: 'Corte',
    agendas: ['a1'],
    ordem: 2,
    nota: { codigo: '1', tipo: 'b' },
  });
  await tela.salvar();
  expect(tela.inteiros).toEqual([
    {
      nome: 'Barba',
      agendas: ['a1'],
      ordem: 2,
      duracao: '00:30',
      avisos: null,
      nota: { codigo: '2', tipo: 'b' },
    },
  ]);
});

const ana = { valor: 'a1', label: 'Ana' };
const opcao = (valor: string) => ({ valor, label: valor });

it('takes stored versions until somebody types, and what controls choose is no change', () => {
  const { tela, form, tocar } = montar('s1', { nome: 'Corte', agendas: ['a1'] });
  // Before the first touch this is what controls do by themselves, such as turning the id 'a1'
  // into its option.
  form.patchValue({ agendas: [ana], ordem: 1 });
  expect(tela.mudanca()).toBe(false);
  tocar();
  armazenado$.next({ id: 's1', nome: 'Corte masculino' });
  expect(form.value.nome).toBe('Corte masculino');
  // Taking the new version dropped the state that changes are held against, so another touch is
  // needed before typing counts.
  tocar();
  form.patchValue({ nome: 'Barba' });
  expect(tela.mudanca()).toBe(true);
  // With an unsaved change the form takes nothing: ordem stays 1. Going back to 'Corte masculino'
  // below ends the change, as the form is compared with what it held at the touch.
  armazenado$.next({ id: 's1', nome: 'Cabelo', ordem: 7 });
  expect(form.value).toMatchObject({ nome: 'Barba', ordem: 1 });
  form.patchValue({ nome: 'Corte masculino' });
  expect(tela.mudanca()).toBe(false);
});

it('takes no stored version while somebody types, and the last one once he has left the field', () => {
  vi.useFakeTimers();
  const { form, fixture } = montar('s1', { nome: 'Corte' });
  // An element can take the focus only while it is in the document.
  document.body.append(fixture.nativeElement);
  const campo = fixture.nativeElement.querySelector('input') as HTMLInputElement;
  campo.focus();
  // The input is not bound to the form, so the form shows no change here; the typing alone holds
  // the new version back.
  campo.dispatchEvent(new Event('input', { bubbles: true }));
  vi.advanceTimersByTime(5_000);
  armazenado$.next({ id: 's1', nome: 'Cabelo' });
  expect(form.value.nome).toBe('Corte');
  campo.blur();
  // Its field may report it only now.
  expect(form.value.nome).toBe('Corte');
  vi.advanceTimersByTime(2_000);
  expect(form.value.nome).toBe('Cabelo');
  vi.useRealTimers();
});

it('leaves a field alone in which only its stored neighbours have changed', () => {
  const { form } = montar('s1', { nome: 'Corte', ordem: 1 });
  const escrito = vi.fn();
  // Angular calls this for a write into the control, even one with an equal value. A patch of the
  // whole record would reach it and could disturb what stands in the field.
  form.controls.nome.registerOnChange(escrito);
  armazenado$.next({ id: 's1', nome: 'Corte', ordem: 2 });
  expect(form.value.ordem).toBe(2);
  expect(escrito).not.toHaveBeenCalled();
});

// The version that arrives under the dialog is left aside, so the dialog's 'a2' lands in the form
// it was opened from. The form still shows the old name, but that equals the version it took, so
// it is not written over 'Cabelo'.
it('takes no stored version under a dialog, whose result would be lost', async () => {
  const { tela, form, tocar } = montar('s1', { nome: 'Corte', agendas: ['a1'] });
  tocar();
  dialogoAberto = true;
  armazenado$.next({ id: 's1', nome: 'Cabelo', agendas: ['a1'] });
  dialogoAberto = false;
  form.patchValue({ agendas: ['a2'] });
  tocar();
  await tela.salvar();
  expect(tela.salvos).toMatchObject([{ agendas: ['a2'] }]);
  expect(tela.salvos[0]).not.toHaveProperty('nome');
});

it('saves plain values, and of a stored record only what was changed', async () => {
  const avisos = [{ valor: 'x', label: 'Traga toalha' }];
  const { tela, form, tocar } = montar('s1', { nome: 'Corte', agendas: ['a1'], ordem: 2, avisos });
  // The option for 'a1' equals the stored id once reduced to its plain value, so agendas is
  // missing from the save.
  form.patchValue({ agendas: [ana] });
  tocar();
  form.patchValue({ nome: 'Barba' });
  await tela.salvar();
  // The duration is the form's default for a record that had none.
  expect(tela.salvos).toEqual([{ id: 's1', nome: 'Barba', duracao: '00:30' }]);

  form.patchValue({ agendas: [], avisos: null });
  await tela.salvar();
  // An emptied list is saved as null. Name and duration are absent, as the first save made them
  // the stored state.
  expect(tela.salvos[1]).toEqual({ id: 's1', agendas: null, avisos: null });
});

// The form shows its own '00:30' because the record it took had no duration. That is no decision
// of the user's, so '01:00' stays.
it('writes no default over what somebody else has stored meanwhile', async () => {
  const { tela, form, tocar } = montar('s1', { nome: 'Corte' });
  tocar();
  form.patchValue({ nome: 'Barba' });
  armazenado$.next({ id: 's1', nome: 'Corte', duracao: '01:00' });
  await tela.salvar();
  expect(tela.salvos).toEqual([{ id: 's1', nome: 'Barba' }]);
});

// The third value is what the question must say: a text is named with its new value, a choice just
// by its label. Two additions to `avisos` are joined, but two different choices in `agendas` are
// asked about.
it.each<[Partial<Servico>, Partial<Servico>, string]>([
  [{ nome: 'Barba' }, { nome: 'Cabelo' }, '"Nome" para "Cabelo"'],
  [{ agendas: ['a1', 'b1'] }, { agendas: ['a1', 'c1'] }, '"Agendas"'],
])('asks before %j replaces what somebody else has stored: %j', async (meu, alheio, alterado) => {
  const antes = { nome: 'Corte', agendas: ['a1'] };
  const editar = async () => {
    const { tela, form, tocar, fixture } = montar('s1', antes, ComOpcoesComponent);
    await fixture.whenStable();
    tocar();
    const { agendas, ...outros } = meu;
    // Agendas go in as options, the form in which the control holds them. ordem 2 is a change that
    // nobody contests.
    form.patchValue({ ...outros, ...(agendas && { agendas: agendas.map(opcao) }), ordem: 2 });
    armazenado$.next({ id: 's1', ...antes, ...alheio });
    return tela;
  };
  confirmacao.mockReset().mockResolvedValueOnce(true);
  let tela = await editar();
  await tela.salvar();
  // After a yes the user's value is written, together with ordem and the default duration.
  expect(tela.salvos).toEqual([{ id: 's1', duracao: '00:30', ordem: 2, ...meu }]);

  // Whoever leaves it keeps his other changes, and is not asked again.
  TestBed.resetTestingModule();
  // TestBed cannot be configured a second time without the reset above. After a no, nothing is
  // saved and the form shows the other's value, so the next save has ordem and duration left to
  // write.
  confirmacao.mockResolvedValueOnce(false);
  tela = await editar();
  await tela.salvar();
  expect([tela.salvos, tela.submit]).toEqual([[], false]);
  expect(tela.formulario.value).toMatchObject(alheio);
  await tela.salvar();
  expect(tela.salvos).toEqual([{ id: 's1', duracao: '00:30', ordem: 2 }]);
  // Two calls in all, one for each run: the save after the refusal asks nothing.
  expect(confirmacao.mock.calls).toEqual(
    Array(2).fill([expect.stringContaining(`alterou ${alterado}. `), 'Atenção']),
  );
});

// The field can show b1 but not 'fora', so the form holds less than the record. This gap is not
// taken for a change: the second save leaves agendas out, and 'fora' stays stored.
it('a choice that is left to somebody else keeps what its control no longer offers', async () => {
  const { tela, form, tocar, fixture } = montar('s1', { nome: 'Corte' }, ComOpcoesComponent);
  await fixture.whenStable();
  (tela as ComOpcoesComponent).opcoes$.next(['a1', 'b1'].map(opcao));
  await fixture.whenStable();
  tocar();
  form.patchValue({ agendas: [opcao('a1')], ordem: 2 });
  armazenado$.next({ id: 's1', nome: 'Corte', agendas: ['b1', 'fora'] });
  confirmacao.mockReset().mockResolvedValueOnce(false);
  await tela.salvar();
  await fixture.whenStable();
  expect(form.value.agendas).toEqual([opcao('b1')]);
  await tela.salvar();
  expect(tela.salvos).toEqual([{ id: 's1', duracao: '00:30', ordem: 2 }]);
});

it('what follows from another field is no change by itself, but is saved', async () => {
  const { tela, form, tocar } = montar('s1', { nome: 'Corte', agendas: ['a1'], duracao: '00:30' });
  tocar();
  // Derived values also move the state that `mudanca` compares with, so leaving the screen loses
  // nothing. The save compares with the stored record instead and finds 00:50 against 00:30, and
  // b1 as new.
  tela.derivar({ duracao: '00:50', agendas: [ana, { valor: 'b1', label: 'Bia' }] });
  expect(tela.mudanca()).toBe(false);
  form.patchValue({ nome: 'Barba' });
  expect(tela.mudanca()).toBe(true);
  await tela.salvar();
  expect(tela.salvos).toEqual([
    { id: 's1', nome: 'Barba', duracao: '00:50', agendas: ['a1', 'b1'] },
  ]);
});

it('leaves what the person may not change as it is stored, whatever controls make of it', async () => {
  const { tela, form } = montar('s1', { nome: 'Corte', agendas: ['gone'], ordem: 2 });
  // Blocked fields are left out of the save altogether: neither the emptied agendas nor the
  // default for the missing duration is written. nome is saved without any touch, as it differs
  // from the stored record.
  tela.bloquear('agendas', 'duracao');
  form.patchValue({ nome: 'Barba', agendas: null });
  await tela.salvar();
  expect(tela.salvos).toEqual([{ id: 's1', nome: 'Barba' }]);
});

it('keeps a stored choice that its control no longer offers, unless somebody chooses anew', async () => {
  const { tela, form, tocar } = montar('s1', { nome: 'Corte', agendas: ['a1', 'gone'], ordem: 2 });
  // The control has dropped 'gone' before the touch, so the first save leaves agendas alone.
  // Emptying the field after a touch is a choice, and clears the stored 'gone' too.
  form.patchValue({ agendas: [ana] });
  tocar();
  form.patchValue({ nome: 'Barba' });
  await tela.salvar();
  expect(tela.salvos).toEqual([{ id: 's1', nome: 'Barba', duracao: '00:30' }]);

  tocar();
  form.patchValue({ agendas: null });
  await tela.salvar();
  expect(tela.salvos[1]).toEqual({ id: 's1', agendas: null });
});

it('who types before a slow list is there drops no choice that it lacks; who narrows it does', async () => {
  const { tela, form, tocar, fixture } = montar(
    's1',
    { nome: 'Corte', agendas: ['gone'] },
    ComOpcoesComponent,
  );
  await fixture.whenStable();
  tocar();
  form.patchValue({ nome: 'Barba' });
  const { opcoes$ } = tela as ComOpcoesComponent;
  // The options come after the touch and empty the field, since 'gone' is not among them. That is
  // still the control's work, so agendas is not written.
  opcoes$.next([ana, { valor: 'b1', label: 'Bia' }]);
  await vi.waitFor(() => expect(form.value.agendas).toEqual([]));
  await tela.salvar();
  expect(tela.salvos).toEqual([{ id: 's1', nome: 'Barba', duracao: '00:30' }]);

  tocar();
  // Choosing a1 is saved beside the hidden id, as ['gone', 'a1'].
  form.patchValue({ agendas: ['a1'] });
  await tela.salvar();
  tocar();
  // This time the list loses a1 after the field had it. The field becomes empty, which now counts
  // as a change, and null is saved, with 'gone' given up as well.
  opcoes$.next([{ valor: 'b1', label: 'Bia' }]);
  await vi.waitFor(() => expect(form.value.agendas).toEqual([]));
  await tela.salvar();
  expect(tela.salvos.slice(1)).toEqual([
    { id: 's1', agendas: ['gone', 'a1'] },
    { id: 's1', agendas: null },
  ]);
});

// Each row gives what the user picks and what is saved over a1, gone, b1. The hidden 'gone' keeps
// its place among the others: a1, b1, c1 becomes a1, gone, b1, c1. Only an emptied field gives it
// up.
it.each([
  ['one more is chosen', ['a1', 'b1', 'c1'], ['a1', 'gone', 'b1', 'c1']],
  ['another one is given up', ['b1'], ['gone', 'b1']],
  ['the field is emptied', [], null],
])('what is out of use stays beside the other choices: %s', async (_, escolhidas, salvas) => {
  const agendas = ['a1', 'gone', 'b1'];
  const { tela, form, tocar, fixture } = montar(
    's1',
    { nome: 'Corte', agendas },
    ComOpcoesComponent,
  );
  await fixture.whenStable();
  (tela as ComOpcoesComponent).opcoes$.next(['a1', 'b1', 'c1'].map(opcao));
  // The touch must wait for this. It records the field without 'gone', and that is how the id is
  // known as hidden and not as removed by the user.
  await vi.waitFor(() => expect(form.value.agendas).toEqual([opcao('a1'), opcao('b1')]));
  tocar();
  form.patchValue({ agendas: escolhidas.map(opcao) });
  await tela.salvar();
  expect(tela.salvos).toEqual([expect.objectContaining({ agendas: salvas })]);
});

it('a required choice that is out of use need not be made again', async () => {
  const { tela, form, tocar, fixture } = montar(
    's1',
    { nome: 'Corte', agendas: ['gone'] },
    ComOpcoesComponent,
  );
  // A new validator has no effect until the value is next updated, here when the options arrive
  // and the field becomes empty.
  form.controls.agendas.setValidators(Validators.required);
  await fixture.whenStable();
  const { opcoes$ } = tela as ComOpcoesComponent;
  opcoes$.next([opcao('a1')]);
  await vi.waitFor(() => expect(form.valid).toBe(false));
  // The touch comes first, because what a control dropped is made up for only once the form's
  // state at a touch is known. `valid` is read in the same turn as the submit.
  const enviar = () => {
    tocar();
    fixture.nativeElement.querySelector('form').dispatchEvent(new Event('submit'));
    return form.valid;
  };
  expect(enviar()).toBe(true);
  // An empty name is one.
  form.controls.nome.setValidators(Validators.required);
  form.controls.nome.setValue('');
  expect(enviar()).toBe(false);
});

// Both events must count as a touch. The real `tocar` comes after the patch, too late: if it were
// the first, 'Barba' would pass for what the form showed before the user did anything.
it.each([
  ['what a control reports long after the press', RESULTADO_CHEGOU],
  ['the press of a screen reader, which has no pointer,', 'click'],
])('%s is a change of the user', async (_o, evento) => {
  const { tela, form, tocar, fixture } = montar('s1', { nome: 'Corte', duracao: '00:30' });
  fixture.nativeElement
    .querySelector('input')
    .dispatchEvent(new CustomEvent(evento, { bubbles: true }));
  form.patchValue({ nome: 'Barba' });
  tocar();
  await tela.salvar();
  expect(tela.salvos).toEqual([{ id: 's1', nome: 'Barba' }]);
});

// The copy takes over ordem 2 but not the id, so the save holds all fields and makes a new record.
// The later 'Barba' of the original is ignored.
it('a copy of a stored record is a new one, which the stored one leaves alone', async () => {
  const { tela, form } = montar('s1', { nome: 'Corte', ordem: 2 });
  tela.copiar({ nome: 'Corte 2' });
  armazenado$.next({ id: 's1', nome: 'Barba' });
  expect([form.value.nome, tela.mudanca()]).toEqual(['Corte 2', false]);
  await tela.salvar();
  expect(tela.salvos).toEqual([
    { nome: 'Corte 2', agendas: null, ordem: 2, duracao: '00:30', avisos: null },
  ]);
});

it('what somebody else removed leaves the form, and a deleted record is saved whole', async () => {
  const { tela, form } = montar('s1', { nome: 'Corte', ordem: 2, duracao: '01:00' });
  armazenado$.next({ id: 's1', nome: 'Corte' });
  // A field that vanished from the record goes back to its default, '00:30' for duracao, or to
  // null where there is none.
  expect(form.value).toMatchObject({ ordem: null, duracao: '00:30' });
  armazenado$.next(null);
  await tela.salvar();
  // With the record gone there is nothing to compare with, so all fields are written, under the
  // old id.
  expect(tela.salvos[0]).toMatchObject({ id: 's1', nome: 'Corte', duracao: '00:30' });
});

it('a new record is made once, however often it is saved', async () => {
  const { tela, form } = montar();
  expect(tela.carregando()).toBe(false);
  form.patchValue({ nome: 'Corte' });
  await tela.salvar();
  form.patchValue({ nome: 'Corte curto' });
  await tela.salvar();
  // The id from the first answer turns the second save into an update, which carries the changed
  // name alone.
  expect(tela.salvos).toEqual([
    { nome: 'Corte', agendas: null, ordem: null, duracao: '00:30', avisos: null },
    { id: 'novo', nome: 'Corte curto' },
  ]);
});

it('begins no new record in place of one that the device never read', () => {
  vi.useFakeTimers();
  const rede = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false);
  const { tela, form } = montar('s1');
  // Offline, null says no more than that the device has no copy. The screen goes on loading;
  // taking it for a missing record would open an empty form under an existing id.
  armazenado$.next(null);
  expect(tela.carregando()).toBe(true);
  // Restored before the event, so that whoever reads `onLine` on hearing it gets the true state.
  rede.mockRestore();
  window.dispatchEvent(new Event('online'));
  armazenado$.next({ id: 's1', nome: 'Corte' });
  vi.runAllTimers();
  expect(form.value.nome).toBe('Corte');
  expect(tela.guardado()).toMatchObject({ id: 's1' });
  vi.useRealTimers();
});

it('waits for a stored record, and late defaults fill only what it lacks and nobody changed', () => {
  const { tela, form, tocar } = montar('s1');
  expect(tela.carregando()).toBe(true);
  // These defaults come before the record. Its own '01:00' wins over '02:00', while ordem, which
  // it lacks, keeps 3.
  tela.completarAusentes({ ordem: 3, duracao: '02:00' });
  armazenado$.next({ id: 's1', nome: 'Corte', duracao: '01:00' });
  expect(tela.carregando()).toBe(false);
  expect(form.value).toMatchObject({ ordem: 3, duracao: '01:00' });

  tocar();
  form.patchValue({ nome: 'Barba' });
  // ordem moves on to 5, as nobody changed it. The stored duration and the name typed by the user
  // stay as they are. None of it counts as a change, which the last check shows once the name is
  // back to 'Corte'.
  tela.completarAusentes({ duracao: '02:00', ordem: 5 });
  tela.completar({ nome: 'Padrão' });
  expect(form.value).toMatchObject({ nome: 'Barba', ordem: 5, duracao: '01:00' });
  form.patchValue({ nome: 'Corte' });
  expect(tela.mudanca()).toBe(false);
});

// The refused 'Barba' is laid over the record as it is now stored, so ordem 3 of somebody else
// stays. If the record was deleted meanwhile, ordem 2 comes from the edit itself.
it.each([
  [
    { nome: 'Corte', ordem: 3 },
    { nome: 'Barba', ordem: 3 },
  ],
  [null, { nome: 'Barba', ordem: 2 }],
])(
  'what the server refuses after the screen has left comes back, over %j as it is by now',
  async (agora, esperado) => {
    const { tela, form, tocar, fixture } = montar('s1', { nome: 'Corte', ordem: 2 });
    const edicoes = TestBed.inject(EdicoesRecusadas);
    let enviada!: Edicao;
    // The edit is on hand while the save runs and is null again afterwards, so it has to be picked
    // up inside the answer.
    tela.resposta = async () => (enviada = edicoes.enviando!);
    tocar();
    form.patchValue({ nome: 'Barba' });
    await tela.salvar();
    expect(edicoes.enviando).toBeNull();
    fixture.destroy();

    armazenado$ = new BehaviorSubject<Servico | null>(agora && { id: 's1', ...agora });
    let outra!: TesteComponent;
    // Plays the navigation: opening the page creates a second screen, which reads the
    // `armazenado$` assigned above and receives the edit.
    dispatch.mockImplementationOnce(() => {
      outra = TestBed.createComponent(TesteComponent).componentInstance;
      return of(undefined);
    });
    confirmacao.mockResolvedValueOnce(true);
    await edicoes.devolver(enviada, 'Recusado!');
    expect(outra.formulario.value).toMatchObject(esperado);
    expect(outra.mudanca()).toBe(true);
  },
);

// The edit names no record, and the screen it came from is still open, so the values go into the
// form that is there. They count as an unsaved change.
it('brings a new record that was refused back into the empty form', async () => {
  const { tela, form } = montar();
  confirmacao.mockResolvedValueOnce(true);
  dispatch.mockReturnValueOnce(of(undefined));
  const edicao = { tela: 'e1', titulo: '', valores: { nome: 'Barba' }, alterados: ['nome'] };
  await TestBed.inject(EdicoesRecusadas).devolver(edicao, 'Recusado!');
  expect(form.value.nome).toBe('Barba');
  expect(tela.mudanca()).toBe(true);
});

it('leaves only once the record was saved', async () => {
  const { tela } = montar();
  // An answer of null and a failed request end alike: the save returns false, `submit` is false
  // again and nothing navigates. The user stays with what he typed.
  for (const resposta of [async () => null, () => Promise.reject(new Error('sem rede'))]) {
    tela.resposta = resposta;
    expect(await tela.salvar()).toBe(false);
  }
  expect(tela.submit).toBe(false);
  expect(dispatch).not.toHaveBeenCalled();
  tela.resposta = async () => ({ id: '1' });
  expect(await tela.salvar()).toBe(true);
  expect(tela.submit).toBe(true);
  expect(dispatch).toHaveBeenCalledWith(new VoltarParaTelaAnterior());
});

it('asks before the page is closed over what was typed, unless the screen was left', async () => {
  const { tela, form, tocar, fixture } = montar('s1', { nome: 'Corte' });
  // `dispatchEvent` returns false once a listener has called `preventDefault`, which is how a page
  // makes the browser ask.
  const perguntou = () => !window.dispatchEvent(new Event('beforeunload', { cancelable: true }));
  tocar();
  expect(perguntou()).toBe(false);
  form.patchValue({ nome: 'Barba' });
  expect(perguntou()).toBe(true);
  // As the router's outlet marks a page that another one covers.
  const { classList } = fixture.nativeElement as HTMLElement;
  classList.add('ion-page-hidden');
  expect(perguntou()).toBe(false);
  classList.remove('ion-page-hidden');
  expect(perguntou()).toBe(true);
  await tela.salvar();
  expect(perguntou()).toBe(false);
});

// The cast gets an option past the types, so that the check at run time is what stops it: the save
// returns false before its callback is called.
it('refuses to store an option where a plain value belongs', async () => {
  const { tela, form } = montar();
  form.controls.nome.setValue(ana as never);
  expect(await tela.salvar()).toBe(false);
  expect(tela.salvos).toEqual([]);

  // A picker's control has to say so: each of these would store an option, or lose one.
  abstract class Errada extends TelaEdicao<Servico> {
    // @ts-expect-error -- holds options, the record plain ids
    override readonly formulario = new FormGroup({
      agendas: new FormControl<Opcao<string>[] | null>(null),
    });
  }
  abstract class ErradaTambem extends TelaEdicao<Servico> {
    // @ts-expect-error -- the record keeps the options themselves
    override readonly formulario = new FormGroup({ avisos: escolha<string[]>() });
  }
  // Uses the two classes, which exist for the type check alone.
  void [Errada, ErradaTambem];
});
