import { Directive, ElementRef, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormGroup } from '@angular/forms';
import { ActivatedRoute } from '@angular/router';
import { Store } from '@ngxs/store';
import {
  delay,
  filter,
  fromEvent,
  map,
  type Observable,
  of,
  switchMap,
  take,
  takeWhile,
  tap,
} from 'rxjs';
import { Conexao } from '../core/data/conexao';
import { type EdicaoTela, EdicoesRecusadas } from '../core/data/edicoes-recusadas';
import { comMudancas } from '../core/data/writes';
import { comLoading } from '../core/dialogs/com-loading';
import { ModaisService } from '../core/dialogs/modais.service';
import { VoltarParaTelaAnterior } from '../core/navigation/navegacao.actions';
import { NavegacaoState } from '../core/navigation/navegacao.state';
import { ESTABELECIMENTO_SELECTOR } from '../core/tokens';
import { diffObjetos, iguais } from '../core/utils/diff-objetos';
import { FormUtils } from '../core/utils/form-utils';
import { isNull } from '../core/utils/opcoes';
import type { TelaComAlteracoes } from './alteracoes-pendentes.guard';
import { comValorEm, disputados, juntar, mudou, valorEm, type Versoes } from './edicao-simultanea';
import { type ControlesDe, valoresGravados } from './escolha';
import { comForaDeOferta } from './fora-de-oferta';
import { valoresSimples } from './valores-simples';
import { OPCOES_CHEGARAM, RESULTADO_CHEGOU } from './value-control';

type Campos = Record<string, unknown>;

/** How long after the connection is back a record may take to arrive before it counts as missing. */
const ESPERA_REGISTRO = 5_000;

/** Fields for longer texts tell the form only once somebody pauses. */
const DIGITANDO = 1_000;

/** Asked before the text of somebody else is lost. */
export const perguntaSubstituir = (alterado = 'o mesmo campo') =>
  `Enquanto você editava, outra pessoa alterou ${alterado}. Deseja substituir o que ela salvou?`;

/** What is longer is not repeated in a question. */
const TEXTO_CURTO = 60;

/**
 * The base of the screens that edit one record. A screen has a form, reads its record, and saves:
 *
 *     readonly formulario = new FormGroup({
 *       nome: new FormControl<string | null>(null, Validators.required),
 *       tipo: escolha<TipoLancamento>(null, Validators.required),
 *       ativa: new FormControl(true),
 *     });
 *     protected readonly dados$ = this.formUtils.combineLatestObj({
 *       categoria: this.lerRegistro('categoria', (id) => this.financeiro.obterCategoria(id)),
 *     });
 *     protected salvar() {
 *       return this.salvarRegistro((categoria) => this.financeiro.salvarCategoria(categoria));
 *     }
 *
 * Its template is a `form-tela`; its route carries the leave question, which asks `mudanca`.
 */
@Directive({ host: { '(window:beforeunload)': 'aoFecharPagina($event)' } })
export abstract class TelaEdicao<T extends object = Campos> implements TelaComAlteracoes {
  abstract readonly formulario: FormGroup & { controls: ControlesDe<T> };
  submit = false;

  /** The stored record as the form took it; null for a new one. */
  readonly guardado = signal<T | null>(null);
  /** Until the stored record is there: nobody types into a form that it is about to fill. */
  readonly carregando = signal(false);

  protected readonly conexao = inject(Conexao);
  protected readonly modais = inject(ModaisService);
  protected readonly store = inject(Store);
  protected readonly formUtils = inject(FormUtils);
  protected readonly comLoading = comLoading();
  /** The current one, in which the record lies. */
  protected readonly estabelecimento = this.store.selectSnapshot(inject(ESTABELECIMENTO_SELECTOR));
  private readonly rota = inject(ActivatedRoute, { optional: true });
  private readonly pagina = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly edicoes = inject(EdicoesRecusadas);
  private readonly enderecoTela = this.store.selectSnapshot(NavegacaoState.telaAtual);
  /** What was entered here before, and refused after the screen had left. */
  private devolvida: EdicaoTela | null = null;

  private readonly bloqueados = new Set<string>();
  /** Of the stored record, or of the one that this screen has saved. */
  private id: string | null = null;
  /** The stored record as it is by now, whether or not the form took it. */
  private lido: T | null = null;
  /** What the form holds for fields that a record doesn't have. */
  private iniciais: Campos | null = null;
  /**
   * What the form held when somebody first touched the screen after it was filled. Until then, whatever changes is the
   * work of controls that look up their options or choose the only one, and not a change.
   */
  private valorAtual: Campos | null = null;
  /** The same right after the stored version was taken, before any control had looked at it. */
  private tomado: Campos = {};
  private copia = false;
  private digitou = 0;
  private campoDigitado: EventTarget | null = null;

  constructor() {
    this.edicoes
      .obterDevolvida(this.enderecoTela)
      .pipe(takeUntilDestroyed())
      .subscribe((edicao) => {
        this.devolvida = edicao;
        if (this.iniciais && !this.carregando()) this.retomar();
      });
    // Ahead of use: who loses the connection here must still be able to leave.
    import('./alteracoes-pendentes.guard').catch(() => undefined);
    const tocar = () => (this.valorAtual ??= this.valores());
    // Screen readers and voice control press without a pointer: all that arrives is a click.
    for (const evento of ['pointerdown', 'keydown', 'input', 'click', RESULTADO_CHEGOU]) {
      // Before the control sees it.
      this.pagina.addEventListener(evento, tocar, { capture: true });
    }
    this.pagina.addEventListener('input', ({ target }) => {
      this.digitou = Date.now();
      this.campoDigitado = target;
    });
    // What arrived while somebody was typing is taken once he has left the field.
    fromEvent(this.pagina, 'focusout')
      .pipe(delay(DIGITANDO), takeUntilDestroyed())
      .subscribe(() => {
        if (this.guardado() && this.lido && this.lido !== this.guardado())
          this.preencher(this.lido);
      });
    // Ahead of the form's own look at its fields.
    this.pagina.addEventListener('submit', () => this.dispensarMantidos(), { capture: true });
    // Who types before a slow list is there has not dropped what it doesn't hold.
    this.pagina.addEventListener(OPCOES_CHEGARAM, (evento) => {
      const { detail: campo } = evento as CustomEvent<string>;
      if (this.valorAtual) this.valorAtual[campo] = this.valores()[campo];
    });
  }

  /** True when there is something to lose. */
  mudanca(): boolean {
    return this.valorAtual !== null && diffObjetos(this.valorAtual, this.valores());
  }

  /** A page that is closed or loaded again asks nobody else. Who left this screen has given its changes up. */
  protected aoFecharPagina(evento: Event): void {
    const coberta = this.pagina.classList.contains('ion-page-hidden');
    if (!coberta && this.mudanca() && !this.submit) evento.preventDefault();
  }

  /**
   * The record that the route names, live, taken into the form. Where it names none, or none is stored under the id,
   * the form begins a new one.
   */
  protected lerRegistro(
    parametro: string,
    obter: (id: string) => Observable<T | null>,
  ): Observable<T | null> {
    return this.ler(this.rota?.snapshot.paramMap.get(parametro), obter);
  }

  /** The same for what the current establishment has one of, such as its settings. */
  protected lerDoEstabelecimento(
    obter: (estabelecimento: string) => Observable<T | null>,
  ): Observable<T | null> {
    return this.ler(this.estabelecimento, obter);
  }

  /** The record under a given id. */
  protected ler(
    id: string | null | undefined,
    obter: (id: string) => Observable<T | null>,
  ): Observable<T | null> {
    this.iniciais = this.formulario.getRawValue();
    if (!id) return of(null).pipe(tap(() => this.retomar()));
    this.carregando.set(true);
    return obter(id).pipe(
      // Without a connection, what this device never read is not missing: a new one in its place would replace it.
      switchMap((registro) =>
        registro || this.guardado() || this.conexao.online
          ? of(registro)
          : this.conexao.online$.pipe(
              filter(Boolean),
              take(1),
              delay(ESPERA_REGISTRO),
              map(() => registro),
            ),
      ),
      takeWhile(() => !this.copia),
      tap((registro) => {
        this.lido = registro;
        if (registro) {
          this.id = id;
          this.preencher(registro);
        } else {
          // Somebody deleted it: a save then writes all that the form has.
          this.guardado.set(null);
        }
        this.retomar();
        this.carregando.set(false);
      }),
    );
  }

  /** Into a record that is gone by now, everything comes back: saved again, it is a new one. */
  private retomar(): void {
    if (!this.devolvida) return;
    const { valores, alterados } = this.devolvida;
    const campos = this.guardado() ? alterados : Object.keys(valores);
    this.devolvida = null;
    this.valorAtual = this.valores();
    this.formulario.patchValue(Object.fromEntries(campos.map((campo) => [campo, valores[campo]])));
  }

  /** Fields that this person may see but not change: of a stored record they are never written. */
  protected bloquear(...campos: (keyof T & string)[]): void {
    for (const campo of campos) {
      this.bloqueados.add(campo);
      this.formulario.get(campo)?.disable({ emitEvent: false });
    }
  }

  /** The record as the form has it: every field, disabled ones included, choices as their plain values. */
  protected registro(): T {
    return valoresGravados(this.formulario) as T;
  }

  /**
   * What a save writes: of a stored record the fields that differ from the version that the form took, so that what
   * somebody else changed meanwhile stays; all of a new one.
   */
  protected alteracoes(): Partial<T> {
    const campos = Object.entries(this.registro())
      .filter(([campo, valor]) => !this.guardado() || this.alterou(campo, valor))
      .map(([campo, valor]) => [
        campo,
        juntar(this.formulario.get(campo), this.versoes(campo, valor)),
      ]);
    return { ...Object.fromEntries(campos), ...(this.id && { id: this.id }) } as Partial<T>;
  }

  /**
   * For what is replaced as a whole: the changes over the record as it is stored by now. Where it is a map within another
   * record, only the changes are written.
   */
  private inteiro(alteracoes: Partial<T>): T {
    const registro = this.registro();
    const atual: Campos = { ...registro, ...this.lido, ...alteracoes };
    const campos = Object.keys(registro);
    return comMudancas(
      Object.fromEntries(campos.map((campo) => [campo, atual[campo]])),
      campos.filter((campo) => campo in alteracoes),
    ) as T;
  }

  private alterou(campo: string, valor: unknown): boolean {
    return !this.bloqueados.has(campo) && mudou(this.completo(campo, valor), this.antes(campo));
  }

  private versoes(campo: string, meu: unknown): Versoes {
    const agora = (this.lido as Campos | null)?.[campo];
    return { antes: this.antes(campo), meu: this.completo(campo, meu), agora };
  }

  /** The field as the form has it, with what its control could not show. */
  private completo(campo: string, valor: unknown): unknown {
    if (!this.valorAtual) return valor;
    const guardado = (this.guardado() as Campos | null)?.[campo];
    const [tomado, mostrado] = [this.tomado[campo], this.valorAtual[campo]];
    return comForaDeOferta(valor, { guardado, tomado, mostrado });
  }

  /** A required choice is there as long as the record keeps it, also when it is out of use and the field looks empty. */
  private dispensarMantidos(): void {
    for (const [campo, controle] of Object.entries(this.formulario.controls)) {
      const mantido = !isNull(this.completo(campo, null));
      if (mantido && controle.hasError('required')) controle.setErrors(null);
    }
  }

  /**
   * What a change of the field is held against. The form's default for a field that the record lacked is none over what
   * somebody else has stored there meanwhile.
   */
  private antes(campo: string): unknown {
    const guardado = (this.guardado() ?? {}) as Campos;
    const alheio = !(campo in guardado) && campo in (this.lido ?? {});
    return (alheio ? this.valorAtual : guardado)?.[campo];
  }

  /**
   * What somebody else has written into the same fields meanwhile is replaced only after a question. Who doesn't want to
   * gets it into the form, and can save his other changes.
   */
  private async podeSubstituir(): Promise<boolean> {
    if (!this.guardado() || !this.lido || this.lido === this.guardado()) return true;
    const caminhos = Object.entries(this.registro())
      .filter(([campo, valor]) => this.alterou(campo, valor))
      .flatMap(([campo, valor]) =>
        disputados(this.formulario.get(campo), this.versoes(campo, valor), [campo]),
      );
    if (!caminhos.length) return true;
    const alterados = caminhos.flatMap((caminho) => this.descreverAlterado(caminho) ?? []);
    const pergunta = perguntaSubstituir(alterados.join(', ') || undefined);
    const resposta = await this.modais.confirmacao(pergunta, 'Atenção');
    if (resposta === false) caminhos.forEach((caminho) => this.aceitar(caminho));
    return resposta === true;
  }

  /** By the label of its row, and with what is stored where people read it as it is. */
  private descreverAlterado(caminho: string[]): string | null {
    const grupos = caminho.slice(0, -1).map((grupo) => `[formgroupname="${grupo}"] `);
    const campo = this.pagina.querySelector(
      `${grupos.join('')}[formcontrolname="${caminho.at(-1)}"]`,
    );
    const rotulo = campo?.closest('form-linha')?.querySelector('.rotulo > span')?.textContent;
    if (!rotulo) return null;
    const texto = valorEm(this.lido, caminho);
    const legivel = typeof texto === 'string' && texto.length <= TEXTO_CURTO;
    return legivel && campo!.matches('input, ion-input, ion-textarea')
      ? `"${rotulo}" para "${texto}"`
      : `"${rotulo}"`;
  }

  /** Takes what somebody else has stored there into the form. */
  private aceitar(caminho: string[]): void {
    const campo = this.formulario.get(caminho);
    if (!campo) return;
    campo.patchValue(valorEm(this.paraFormulario(this.lido!), caminho) ?? null);
    const valor = () => valorEm(this.valores(), caminho);
    this.guardado.update((guardado) => comValorEm(guardado, caminho, valorEm(this.lido, caminho)));
    this.tomado = comValorEm(this.tomado, caminho, valor());
    // Once its control has looked at it: what that makes of it is no change.
    queueMicrotask(() => (this.valorAtual &&= comValorEm(this.valorAtual, caminho, valor())));
  }

  /** Goes on as a new record that begins with these values; the stored one stays as it is. */
  protected copiar(registro: object): void {
    this.copia = true;
    this.id = null;
    this.lido = null;
    this.guardado.set(null);
    this.formulario.patchValue(registro);
    this.valorAtual = null;
  }

  /**
   * Takes a stored version into the form, unless somebody has changed it meanwhile: live data never overwrites typing. Of a
   * later version it takes what is new: half a phone number is no value yet, and would be gone.
   */
  protected preencher(registro: object): void {
    if (this.submit || this.editando() || this.mudanca()) return;
    const anterior = this.guardado();
    const iniciais = (this.iniciais ??= {});
    const removidos = Object.keys(anterior ?? {})
      .filter((campo) => !(campo in registro) && this.formulario.get(campo))
      .map((campo) => [campo, iniciais[campo] ?? null]);
    const antes = (anterior && this.paraFormulario(anterior)) as Campos | null;
    const novos = Object.entries(this.paraFormulario(registro as T)).filter(
      ([campo, valor]) => !antes || !iguais(valor, antes[campo]),
    );
    const campos = Object.fromEntries([...removidos, ...novos]);
    this.formulario.patchValue(campos);
    this.guardado.set(registro as T);
    this.valorAtual = null;
    const valores = this.valores();
    for (const campo of Object.keys(antes ? campos : valores)) this.tomado[campo] = valores[campo];
  }

  /** Some changes reach the form only later: a longer text that is being typed, and what is entered in a dialog. */
  private editando(): boolean {
    if (!this.guardado()) return false;
    const dialogo = this.valorAtual !== null && this.store.selectSnapshot(NavegacaoState.modal);
    const noCampo = !!this.campoDigitado && document.activeElement === this.campoDigitado;
    return dialogo || noCampo || Date.now() - this.digitou < DIGITANDO;
  }

  /** A stored record as the form shows it, where that differs: with defaults for what it lacks, or its old forms made new. */
  protected paraFormulario(registro: T): object {
    return registro;
  }

  /** Sets fields that follow from others. By themselves they are no change of the user's. */
  protected derivar(campos: Campos): void {
    this.formulario.patchValue(campos);
    const atuais = this.valores();
    for (const campo of Object.keys(campos)) {
      this.tomado[campo] = atuais[campo];
      if (this.valorAtual) this.valorAtual[campo] = atuais[campo];
    }
  }

  /** Takes defaults and answers that arrive later into fields that nobody has changed; they are no change of the user's. */
  protected completar(campos: Campos): void {
    const atuais = this.valores();
    for (const [campo, valor] of Object.entries(campos)) {
      const tocado = this.valorAtual && !iguais(this.valorAtual[campo], atuais[campo]);
      if (!tocado) this.derivar({ [campo]: valor });
    }
  }

  /** Defaults that arrive later, for the fields that the stored record doesn't have. */
  protected completarAusentes(campos: Campos): void {
    const guardado = this.guardado() ?? {};
    this.iniciais = { ...this.iniciais, ...campos };
    this.completar(
      Object.fromEntries(Object.entries(campos).filter(([campo]) => !(campo in guardado))),
    );
  }

  /**
   * Saves what `alteracoes` says and goes back. When it was not saved, the screen stays with all that was typed, and the
   * reason is shown.
   *
   * Give `salvar` one of its two arguments, not `registro()`, which undoes what somebody else has changed meanwhile. The
   * second is for records that are replaced as a whole.
   */
  protected async salvarRegistro(
    salvar: (alteracoes: Partial<T>, inteiro: T) => Promise<unknown>,
    mensagem = 'Salvando...',
  ): Promise<boolean> {
    if (!(await this.podeSubstituir())) return false;
    let alteracoes: Partial<T> = {};
    const salvo = await this.comLoading(mensagem, () => {
      alteracoes = this.alteracoes();
      return this.edicoes.enviar(this.edicao(alteracoes), () =>
        salvar(alteracoes, this.inteiro(alteracoes)),
      );
    });
    if (salvo === null) return false;
    // A screen that stays open goes on with the record that it has made.
    this.id ??= (salvo as { id?: string } | undefined)?.id ?? null;
    this.guardado.update((guardado) => ({ ...guardado, ...alteracoes }) as T);
    this.lido = this.guardado();
    this.valorAtual = null;
    this.submit = true;
    this.sair();
    return true;
  }

  private edicao(alteracoes: Partial<T>): EdicaoTela {
    const valores = this.formulario.getRawValue();
    const nome = valores.nome ?? valores.titulo;
    const titulo = this.pagina.querySelector('h1')?.textContent ?? '';
    return {
      tela: this.enderecoTela,
      titulo: nome && typeof nome === 'string' ? `${titulo}: ${nome}` : titulo,
      valores,
      alterados: Object.keys(alteracoes).filter((campo) => this.formulario.get([campo])),
    };
  }

  /**
   * The same for settings that are replaced as a whole: what the form doesn't have ends. Its unchanged fields are not
   * written all the same, so that somebody who saves at the same moment, or while this device is offline, keeps his.
   */
  protected salvarDocumento(salvar: (campos: Partial<T>) => Promise<unknown>): Promise<boolean> {
    return this.salvarRegistro((alteracoes) => {
      const outros = Object.keys(this.lido ?? {}).filter(
        (campo) => campo !== 'id' && !this.formulario.get(campo),
      );
      return salvar({
        ...alteracoes,
        ...Object.fromEntries(outros.map((campo) => [campo, undefined])),
      });
    });
  }

  /** Asks first; for deleting and for taking out of use. */
  protected async excluirRegistro(
    pergunta: string,
    excluir: (id: string) => Promise<unknown>,
    mensagem = 'Excluindo...',
    titulo = 'Atenção',
  ): Promise<boolean> {
    const { id } = this;
    if (!id || !(await this.modais.confirmacao(pergunta, titulo))) return false;
    if ((await this.comLoading(mensagem, () => excluir(id))) === null) return false;
    this.submit = true;
    this.sair();
    return true;
  }

  /** Where the screen leads once it has saved. */
  protected sair(): void {
    this.store.dispatch(new VoltarParaTelaAnterior());
  }

  private valores(): Campos {
    return valoresSimples(this.registro()) as Campos;
  }
}
