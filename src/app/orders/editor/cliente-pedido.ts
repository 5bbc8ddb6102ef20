/*
 * Derives from the shared order form who the client is, which tabs the day offers and which
 * questions are asked. Signals read the form and feed the queries, and the effects write
 * validators and answers back into the same form. The writes and the comparison with the opened
 * order are untracked, so that an effect runs again only for what it reads outside of them.
 */
import { computed, effect, inject, Injectable, untracked } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { combineLatest, filter, map, of, switchMap } from 'rxjs';
import { GestaoComandasService } from '../../tabs/gestao-comandas.service';
import { ClientesService } from '../../clients/clientes.service';
import { EstabelecimentosService } from '../../core/establishment/estabelecimentos.service';
import type { RespostaInformativo } from '../../core/establishment/servico.model';
import { PermissoesService } from '../../core/identity/permissoes.service';
import { iguais } from '../../core/utils/diff-objetos';
import { exigir } from '../../forms/regras-campos';
import { RestaurantesService } from '../../restaurant/restaurantes.service';
import {
  comRespostasGuardadas,
  juntarRespostas,
  respostasDoCliente,
  validarInformativosObrigatorios,
} from '../../scheduling/informativos.rules';
import { FormularioPedido } from './formulario-pedido';

/** For whom the order is, the tab that it goes on, and what the establishment asks with it. */
@Injectable()
export class ClientePedido {
  private readonly clientes = inject(ClientesService);
  private readonly estabelecimentos = inject(EstabelecimentosService);
  private readonly form = inject(FormularioPedido);
  private readonly gestaoComandas = inject(GestaoComandasService);
  private readonly campos = this.form.campos;

  private readonly config = toSignal(inject(RestaurantesService).obterConfiguracoes());
  readonly obrigatorio = computed(() => !!this.config()?.clienteObrigatorio);
  readonly buscar = this.clientes.buscaClientes();

  /**
   * The order is computed anew with each change of the form, but an id that stays the same
   * notifies nobody, so the client is not fetched again while somebody types elsewhere. The date
   * below works alike for the tabs.
   */
  readonly id = computed(() => this.form.pedido().cliente ?? null);
  /** The file of the registered client. */
  readonly ficha = toSignal(
    toObservable(this.id).pipe(switchMap((id) => this.clientes.obterCliente(id))),
  );

  private readonly data = computed(() => this.form.pedido().data);
  readonly comandas = toSignal(
    toObservable(this.data).pipe(
      switchMap((data) => this.gestaoComandas.obterOpcoesComandasDia(data, this.form.inicial())),
    ),
  );

  /**
   * Undefined until the first result is there, then null if nothing is asked. It is built in a
   * field initialiser because toObservable needs an injection context, and it must stand below
   * config, which it reads.
   */
  readonly informativos = toSignal(this.obterInformativos(inject(PermissoesService)));
  /** Answers that came from a client's file: they go with him. */
  private conhecidas: RespostaInformativo[] = [];

  constructor() {
    effect(() => {
      const obrigatorio = this.obrigatorio();
      const cadastrado = this.form.cadastrado();
      const { cliente, clienteNaoCadastrado } = this.campos;
      untracked(() => {
        // One of the two fields at most is required: the registered client or the typed name,
        // depending on cadastrado.
        exigir(cliente, obrigatorio && cadastrado);
        exigir(clienteNaoCadastrado.controls.nome, obrigatorio && !cadastrado);
      });
    });
    effect(() => {
      // Where the day has tabs, the field itself drops one of another day.
      const semComandas = this.comandas()?.length === 0;
      // An order that keeps the date it was opened with also keeps its tab, even if that day
      // offers none.
      if (semComandas && this.data() !== this.form.inicial().data) this.campos.comanda.reset();
    });
    effect(() => this.responderInformativos());
  }

  /** What the client answered stays with his order, also when nobody asks for it any more. */
  respostas(): RespostaInformativo[] | null {
    // Stored answers count only while the client is the one the order was opened with. Two missing
    // clients compare as null and null, so an order without a registered client keeps them as
    // well.
    const { cliente, informativos } = this.form.inicial();
    const guardadas = this.id() === (cliente ?? null) ? informativos : null;
    return comRespostasGuardadas(this.campos.informativos.value, guardadas, this.informativos());
  }

  private responderInformativos(): void {
    const informativos = this.informativos();
    // Before the questions are known the field is left alone; going on would empty it.
    if (informativos === undefined) return;
    const conhecidas = respostasDoCliente(informativos, this.ficha());
    const campo = this.campos.informativos;
    untracked(() => {
      // What remains is what was entered for this order. With A from the old client's file and B
      // typed by hand, a change of client drops A, keeps B and joins it with the new client's
      // answers. An answer from the file that was edited no longer equals the known one and stays,
      // too.
      const dadas = (campo.value ?? []).filter(
        (dada) => !this.conhecidas.some((conhecida) => iguais(dada, conhecida)),
      );
      const respostas = informativos && juntarRespostas(conhecidas, dadas);
      this.conhecidas = conhecidas;
      const guardadas = this.form.inicial().informativos;
      // The validators go first, as setting them does not validate by itself; the setValue that
      // follows does. With nothing asked, both become null.
      campo.setValidators(informativos && validarInformativosObrigatorios(informativos, guardadas));
      campo.setValue(respostas?.length ? respostas : null);
    });
  }

  private obterInformativos({ estabelecimento$ }: PermissoesService) {
    // Compared by content, so settings that arrive again with the same ids start no new query. An
    // empty list skips the query and gives null.
    const ids$ = toObservable(
      computed(() => this.config() && (this.config()!.informativos ?? []), { equal: iguais }),
    );
    return combineLatest([estabelecimento$, ids$]).pipe(
      filter(([, ids]) => !!ids),
      switchMap(([e, ids]) =>
        ids!.length ? this.estabelecimentos.obterInformativosServicos(e, ids) : of(null),
      ),
      map((informativos) => (informativos?.length ? informativos : null)),
    );
  }
}
