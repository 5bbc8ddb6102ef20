import { NgTemplateOutlet } from '@angular/common';
import {
  booleanAttribute,
  ChangeDetectionStrategy,
  Component,
  computed,
  contentChild,
  effect,
  inject,
  input,
  linkedSignal,
  type TemplateRef,
} from '@angular/core';
import { takeUntilDestroyed, toObservable } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { add } from 'ionicons/icons';
import { debounce, filter, of, timer } from 'rxjs';
import { ModaisService, type ResultadoModal } from '../../core/dialogs/modais.service';
import type { Opcao } from '../../core/utils/opcao.model';
import { isOp, obterLabelExtra } from '../../core/utils/opcoes';
import { buscarOpcoes } from '../form-busca-opcoes/buscar-opcoes';
import { carregarOpcoes } from '../form-campo-marcar-modal/carregar-opcoes';
import { FormOpcaoAvatarComponent } from '../form-opcao/form-opcao-avatar.component';
import { ChoiceControl } from './choice-control';
import { algumasVisiveis, contarEscolhiveis, todasVisiveis } from './escolha.rules';

/** Lists that a screen replaces in a burst are taken once; the first at once, so that nothing below it moves. */
const ESPERA_OPCOES = 50;

/**
 * A choice among options shown as chips: one of them, or several. Long lists show a few and offer the rest in a
 * dialog; an option with children leads to them.
 *
 *     <form-campo-marcar formControlName="agenda" formCampoFormulario [opcoes]="dados.agendas" />
 */
@Component({
  selector: 'form-campo-marcar',
  imports: [FormOpcaoAvatarComponent, IonButton, IonIcon, NgTemplateOutlet],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './form-campo-marcar.component.html',
  styleUrl: './form-campo-marcar.component.css',
  host: {
    '[style.--cor-padrao]': 'corPadrao() ? `var(--ion-color-${corPadrao()})` : null',
    '[style.--cor-marcados]': '`var(--ion-color-${corMarcados()})`',
    '[style.--contraste-marcados]': '`var(--ion-color-${corMarcados()}-contrast)`',
    '[class.com-avatar]': 'comAvatar()',
  },
})
export class FormCampoMarcarComponent extends ChoiceControl {
  private readonly modais = inject(ModaisService);

  /** Options, or plain values to choose from; anything but a list leaves the options as they are. */
  readonly opcoes = input<readonly unknown[] | null>();
  /** At most so many chips, but always the marked ones. */
  readonly numeroMaximoItens = input<number | null>();
  /** With a maximum: show the neighbours of the marked option. */
  readonly opcoesProximas = input(false, { transform: booleanAttribute });
  /** An only option is marked by itself. */
  readonly marcarPrimeiro = input(false, { transform: booleanAttribute });
  /** A press on the marked option leaves it marked: without a choice there is nothing to show. */
  readonly sempreMarcada = input(false, { transform: booleanAttribute });
  /** Keys of `extras` whose values stand below the label. */
  readonly labelsExtras = input<string[] | null>();
  /** The dialog with all options shows them as a tree. */
  readonly campoTreeview = input(false, { transform: booleanAttribute });
  /** Icon of options without a picture: a name, or the path of a file. */
  readonly iconeAvatarPadrao = input<string | null>();
  readonly corPadrao = input<string | null>();
  readonly corMarcados = input('primary');

  protected readonly tplOpcao = contentChild<TemplateRef<{ opcao: Opcao }>>('tplOpcao');

  protected readonly labelExtra = computed(() => {
    const nomes = this.labelsExtras();
    if (!nomes?.length) return new Map<unknown, string>();
    return new Map(
      [...this.todasOpcoes()].map(([valor, opcao]) => [valor, obterLabelExtra(opcao, nomes)]),
    );
  });
  /** Once there were pictures, their place stays: chips must not change their shape while options load. */
  protected readonly comAvatar = linkedSignal<boolean, boolean>({
    source: () =>
      !!this.iconeAvatarPadrao() || [...this.todasOpcoes().values()].some(({ avatar }) => !!avatar),
    computation: (temAvatar, anterior) => temAvatar || !!anterior?.value,
  });
  protected readonly opcoesPrincipais = computed(() => {
    const opcoes = this.opcoesAtuais();
    const maximo = this.numeroMaximoItens();
    if (!opcoes) return [];
    return typeof maximo === 'number'
      ? algumasVisiveis(opcoes, this.marcadas(), maximo, this.opcoesProximas())
      : todasVisiveis(opcoes, this.marcadas());
  });
  protected readonly mostrarBtnMaisOpcoes = computed(
    () =>
      typeof this.numeroMaximoItens() === 'number' &&
      this.opcoesPrincipais().length < contarEscolhiveis(this.opcoesAtuais() ?? []),
  );

  constructor() {
    super();
    addIcons({ add });
    toObservable(this.opcoes)
      .pipe(
        filter((opcoes) => Array.isArray(opcoes)),
        debounce(() => (this.opcoesAtuais() ? timer(ESPERA_OPCOES) : of(null))),
        takeUntilDestroyed(),
      )
      .subscribe((opcoes) => this.tomarOpcoes(opcoes.map(comoOpcao)));

    effect((aoMudar) => {
      const [opcao, outra] = this.opcoesAtuais() ?? [];
      if (!this.marcarPrimeiro() || !opcao || outra || opcao.filhos) return;
      if (this.marcadas().length) return;
      const espera = setTimeout(() => this.marcarOpcao(opcao, false));
      aoMudar(() => clearTimeout(espera));
    });
  }

  override marcarOpcao(opcao: Opcao, alternar = !this.sempreMarcada()): void {
    if (opcao.filhos) void this.mostrarOpcoesFilhas(opcao);
    else super.marcarOpcao(opcao, alternar);
  }

  protected async mostrarOutrasOpcoes(): Promise<void> {
    const arvore = this.campoTreeview();
    const opcoes = this.opcoesAtuais() ?? [];
    // "Concluir" replaces the value with what is marked in the tree: there the marked options must be offered too.
    const candidatas = arvore ? opcoes : opcoes.filter(({ valor }) => !this.marcados().has(valor));
    const { role, data } = await this.abrirDialogo(candidatas, {
      iconeAvatarPadrao: this.iconeAvatarPadrao(),
      campoTreeview: arvore,
      valor: this.marcadas(),
    });
    if (role === 'selecionar') this.marcarOpcao(data as Opcao, false);
    if (role === 'concluir') {
      const lista = data as Opcao[] | null;
      this.escolher(this.marcarSomenteUm() ? (lista?.[0] ?? null) : lista);
    }
  }

  protected async mostrarOpcoesFilhas(opcao: Opcao): Promise<void> {
    const { role, data } = await this.abrirDialogo(opcao.filhos ?? [], {
      titulo: opcao.labelCompleto || opcao.label,
    });
    if (role === 'selecionar') this.marcarOpcao(data as Opcao, false);
  }

  private abrirDialogo(
    opcoes: Opcao[],
    entradas: Record<string, unknown>,
  ): Promise<ResultadoModal> {
    return this.modais.abrirModal(
      carregarOpcoes,
      {
        ...entradas,
        fnBusca: (texto: string) => buscarOpcoes(texto, opcoes),
        labelExtra: this.labelExtra(),
      },
      { htmlAttributes: { 'aria-label': entradas['titulo'] ?? 'Todas as opções' } },
    );
  }
}

const comoOpcao = (valor: unknown): Opcao =>
  isOp(valor) ? valor : { valor, label: valor as string };
