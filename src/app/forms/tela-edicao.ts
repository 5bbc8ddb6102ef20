import { Directive, ElementRef, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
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
import { comLoading } from '../core/dialogs/com-loading';
import { ModaisService } from '../core/dialogs/modais.service';
import { VoltarParaTelaAnterior } from '../core/navigation/navegacao.actions';
import { NavegacaoState } from '../core/navigation/navegacao.state';
import { ESTABELECIMENTO_SELECTOR } from '../core/tokens';
import { FormUtils } from '../core/utils/form-utils';
import type { TelaComAlteracoes } from './alteracoes-pendentes.guard';
import { valorEm } from './edicao-simultanea';
import { type Campos, RegistroEmEdicao } from './registro-em-edicao';
import { OPCOES_CHEGARAM, RESULTADO_CHEGOU } from './value-control';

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
export abstract class TelaEdicao<T extends object = Campos>
  extends RegistroEmEdicao<T>
  implements TelaComAlteracoes
{
  submit = false;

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

  private copia = false;
  private digitou = 0;
  private campoDigitado: EventTarget | null = null;

  constructor() {
    super();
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

  /**
   * What somebody else has written into the same fields meanwhile is replaced only after a question. Who doesn't want to
   * gets it into the form, and can save his other changes.
   */
  private async podeSubstituir(): Promise<boolean> {
    if (!this.guardado() || !this.lido || this.lido === this.guardado()) return true;
    const caminhos = this.disputados();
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

  /** Goes on as a new record that begins with these values; the stored one stays as it is. */
  protected copiar(registro: object): void {
    this.copia = true;
    this.id = null;
    this.lido = null;
    this.guardado.set(null);
    this.formulario.patchValue(registro);
    this.valorAtual = null;
  }

  /** Takes a stored version into the form, unless somebody has changed it meanwhile: live data never overwrites typing. */
  protected preencher(registro: object): void {
    if (this.submit || this.editando() || this.mudanca()) return;
    this.tomar(registro as T);
  }

  /** Some changes reach the form only later: a longer text that is being typed, and what is entered in a dialog. */
  private editando(): boolean {
    if (!this.guardado()) return false;
    const dialogo = this.valorAtual !== null && this.store.selectSnapshot(NavegacaoState.modal);
    const noCampo = !!this.campoDigitado && document.activeElement === this.campoDigitado;
    return dialogo || noCampo || Date.now() - this.digitou < DIGITANDO;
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
}
