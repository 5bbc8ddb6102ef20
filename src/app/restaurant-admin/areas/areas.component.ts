/*
 * Edits one area, its name and its professionals, and guards its deletion. Loading, saving and
 * deleting go through helpers inherited from TelaEdicao, which receive the AreasService calls as
 * callbacks. Deletion takes the longest path: `excluir` has `verificar` look for categories,
 * pickup places and open orders that still point to the area, and goes on when nothing is found.
 * These checks use the id of the stored record in `guardado()`, not what is in the form.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { combineLatest, firstValueFrom, map } from 'rxjs';
import { BancoDadosService } from '../../core/data/banco-dados.service';
import { onde } from '../../core/data/query';
import { SEM_CONEXAO } from '../../core/data/writes';
import { SituacoesPedido } from '../../core/enums/pedido';
import { ProfissionaisService } from '../../core/establishment/profissionais.service';
import { HojeService } from '../../core/time/hoje.service';
import { comLimite } from '../../core/utils/com-limite';
import { escolha } from '../../forms/escolha';
import { FormCampoMarcarComponent } from '../../forms/form-campo-marcar/form-campo-marcar.component';
import { IMPORTS_EDICAO } from '../../forms/imports-formulario';
import { TelaEdicao } from '../../forms/tela-edicao';
import { AreasService } from '../../restaurant/areas.service';
import { CardapioService } from '../../restaurant/cardapio.service';
import { LocaisRetiradaService } from '../../restaurant/locais-retirada.service';
import type { Pedido } from '../../restaurant/pedido.model';
import type { Area } from '../../restaurant/restaurante.model';

/**
 * An order in one of these situations can block the deletion of its area. `temPedidos` sends one
 * query per entry, so a further situation costs a further read.
 */
const EM_ABERTO = [
  SituacoesPedido.AguardandoConfirmacao,
  SituacoesPedido.Confirmado,
  SituacoesPedido.SaiuEntrega,
];

/**
 * Bounds all reads of the deletion check together, as they are handed to `comLimite` as a single
 * promise.
 */
const LIMITE_LEITURA = 5_000;

/** Where orders are prepared, and by whom. */
@Component({
  selector: 'app-areas',
  imports: [FormCampoMarcarComponent, IMPORTS_EDICAO],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <form-tela
      titulo="Áreas Profissionais"
      [formGroup]="formulario"
      [carregando]="carregando()"
      (formSubmit)="salvar()"
    >
      @if (dados$ | async; as dados) {
        <form-linha rotulo="Nome">
          <ion-input formControlName="nome" formCampoFormulario autocapitalize="words" clearInput />
        </form-linha>
        @if (dados.profissionais?.length) {
          <form-linha rotulo="Profissionais">
            <form-campo-marcar
              formControlName="profissionais"
              formCampoFormulario
              [marcarSomenteUm]="false"
              [opcoes]="dados.profissionais"
            />
          </form-linha>
        }
      }
      @if (guardado()) {
        <ion-button rodape fill="clear" color="danger" (utilsClick)="excluir()">Excluir</ion-button>
      }
    </form-tela>
  `,
})
export class AreasComponent extends TelaEdicao<Area> {
  private readonly areas = inject(AreasService);
  private readonly cardapio = inject(CardapioService);
  private readonly locais = inject(LocaisRetiradaService);
  private readonly bancoDados = inject(BancoDadosService);
  private readonly dias = inject(HojeService);

  /**
   * Professionals are optional. Their row is not drawn when there are none to choose from, but the
   * control stays in the group.
   */
  readonly formulario = new FormGroup({
    nome: new FormControl('', { nonNullable: true, validators: Validators.required }),
    profissionais: escolha<string[]>(),
  });

  /**
   * The template reads just `profissionais` from this; `area` is included so that the same
   * subscription also loads the record.
   */
  protected readonly dados$ = this.formUtils.combineLatestObj({
    area: this.lerRegistro('area', (id) => this.areas.obterArea(id)),
    profissionais: inject(ProfissionaisService).obterOpcoesProfissional(),
  });

  /**
   * Names of the categories and pickup places that point to the stored area. With area 'a1',
   * categories Pizzas ('a1') and Bebidas (no area) and the place Balcão ('a1') give ['Pizzas',
   * 'Balcão']. The test for a set `area` comes first because, without a stored record, a missing
   * area would equal the missing id.
   */
  private readonly usos$ = combineLatest([
    this.cardapio.obterTodasCategorias(),
    this.locais.obterLocaisRetirada(),
  ]).pipe(
    map((listas) =>
      listas
        .flat()
        .filter(({ area }) => area && area === this.guardado()?.id)
        .map(({ nome }) => nome),
    ),
  );

  protected salvar() {
    return this.salvarRegistro((area) => this.areas.salvarArea(area));
  }

  protected async excluir(): Promise<void> {
    const impedimento = await this.comLoading('Verificando...', () => this.verificar());
    // `verificar` never returns null itself, so null means that no answer came back. It has to be
    // told apart from the empty answer, which is falsy too but clears the way for deletion.
    if (impedimento === null) return;
    if (impedimento) return this.modais.alerta(impedimento);
    await this.excluirRegistro('Você tem certeza que deseja excluir esta Área?', (id) =>
      this.areas.excluirArea(id),
    );
  }

  /**
   * Why the area has to stay, or "". What is still sent to one that is gone, or waits there, would be seen and prepared by
   * nobody.
   */
  private async verificar(): Promise<string> {
    // Wrapped in a function so that no read starts while offline: the `&&` below stops before
    // calling it. If either read fails, `Promise.all` fails as a whole, so half an answer is never
    // judged.
    const ler = () => Promise.all([firstValueFrom(this.usos$), this.temPedidos()]);
    const lidas = this.conexao.online && (await comLimite(ler(), LIMITE_LEITURA, null));
    // Both false (offline) and null (no result in time) end here. An area without uses does not,
    // since the pair that was read is an array and therefore truthy.
    if (!lidas) throw new Error(SEM_CONEXAO);
    const [usos, temPedidos] = lidas;
    // Uses are reported before orders; if both exist, the orders come up at the next attempt, once
    // the uses are gone.
    if (usos.length) {
      return `Esta Área ainda é utilizada em: ${usos.join(', ')}. Escolha outra Área antes de excluir!`;
    }
    return temPedidos
      ? 'Esta Área ainda possui pedidos em aberto. Conclua estes pedidos antes de excluir!'
      : '';
  }

  /**
   * Of yesterday at the earliest: what nobody has concluded since then, nobody waits for. The server is asked: this device
   * may keep orders that were concluded elsewhere.
   */
  private async temPedidos(): Promise<boolean> {
    const ontem = this.dias.ontem();
    const pedidos = `/estabelecimentos/${this.estabelecimento}/restaurante/pedidos/realizados`;
    // `areas` of an order is a list, so an order shared by several areas is found for each of
    // them.
    const daArea = onde('areas', 'array-contains', this.guardado()?.id);
    const listas = await Promise.all(
      EM_ABERTO.map((situacao) => {
        const abertos = [onde('situacao', '==', situacao), daArea];
        return firstValueFrom(this.bancoDados.obterDocs<Pedido>(pedidos, abertos, false));
      }),
    );
    // Yesterday itself still counts: if today is the 10th, an order of the 9th blocks and one of
    // the 8th does not. An order without a date blocks as well, as its age cannot be told.
    return listas.flat().some((pedido) => pedido && (!pedido.data || pedido.data >= ontem));
  }
}
