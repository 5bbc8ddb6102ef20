/*
 * Checks, right by right, that the menu, the route guard and the server agree on what a member of
 * the staff may do. A table names what each right should bring. Each case signs in somebody
 * without rights, asks the guard and the server, gives the one right and asks again, while the
 * menu is compared before and after. The screens come from the route trees themselves, so a route
 * that starts or stops asking for a right has to be matched in the table. The refusals come first
 * because a request that goes through changes the records.
 */
import { TestBed } from '@angular/core/testing';
import type { Routes } from '@angular/router';
import { firstValueFrom, type Observable } from 'rxjs';
import { semear } from '../../testing/backend';
import { montarNucleo } from '../../testing/nucleo';
import admin from '../admin/admin.routes';
import { Funcionalidades } from '../core/enums/estabelecimento';
import { PermissoesProfissional } from '../core/enums/profissional';
import { ProfissionaisService } from '../core/establishment/profissionais.service';
import { acessoGuard } from '../core/identity/acesso.guard';
import { PermissoesService } from '../core/identity/permissoes.service';
import { MenuComponent } from './side-menu/menu.component';
import { EstabelecimentosState } from './states/estabelecimentos.state';
import tenant from './tenant/tenant.routes';

/**
 * The one seeded establishment. Its id is also sent as e to the server functions and ends many of
 * the report addresses.
 */
const E = '/estabelecimentos/e';
/**
 * Shared by the seeded appointments and the new ones; they differ in the agenda. The person under
 * test has minha and not outra.
 */
const HOJE = { data: '2026-05-04', inicio: '09:00', termino: '10:00' };

/** What the server is asked: to write (null deletes), to do something, or for a report. */
type Pedido =
  | [caminho: string, valor: object | null]
  | { funcao: string; params: object }
  | { relatorio: string; body?: object };
/**
 * A field left out of menu or telas is still checked: the test takes it as an empty string and
 * expects no new entry and no screen. Only a missing servidor skips its check.
 */
interface Direito {
  /** The entry of the menu that it brings. */
  menu?: string;
  /** The screens that only it opens. */
  telas?: string;
  /** What the server allows to nobody else; without it the screens alone ask for the right. */
  servidor?: Pedido;
}

/** Each right, with what it gives to somebody on the staff who has no other. */
const DIREITOS: Record<keyof typeof PermissoesProfissional, Direito> = {
  financeiroEntradasSaidasLancamento: {
    servidor: [`${E}/lancamentos/luz`, { tipo: 'Saída', valor: 10 }],
  },
  financeiroEntradasSaidasListagem: {
    menu: 'Entradas e Saídas',
    telas: 'financeiro/lancamentos',
    servidor: { relatorio: 'financeiro/entradas-saidas/e' },
  },
  financeiroValidarComprovantes: {
    menu: 'Validar Comprovantes',
    telas: 'financeiro/comprovantes',
    servidor: {
      funcao: 'validarRejeitarComprovantePagamentoOnline',
      params: { tipo: 'agendamento', id: 'pago', validar: true },
    },
  },
  financeiroDesfazerPagamento: {
    servidor: { funcao: 'desfazerPagamento', params: { tipo: 'agendamento', id: 'pago' } },
  },
  financeiroLancamentoPagamentoAgenda: {
    servidor: [`${E}/lancamentos/vale`, { tipo: 'Pagamento Agenda', valor: 10 }],
  },
  financeiroExtratoPgtoAgendasRelatorio: {
    servidor: { relatorio: 'financeiro/extrato/agendas/e', body: { mes: '2026-05' } },
  },
  financeiroExtratoPgtoAgendas: {
    menu: 'Pgto Agendas',
    telas: 'relatorios/extrato',
    servidor: { relatorio: 'financeiro/extrato/agendas/e', body: { mes: '2026-05' } },
  },
  financeiroPodeVisualizarRelatoriosMensais: {
    servidor: { relatorio: 'financeiro/mensal/lancamentos/e', body: { mes: '2026-05' } },
  },
  financeiroRelatoriosMensaisAgendamentosMostrarTotalizador: {},
  agendaPodeVisualizarTodasAgendas: {},
  agendaPodeVisualizarSuaComissao: {
    servidor: { relatorio: 'financeiro/diario/e/2026-05-04' },
  },
  agendaPodeAgendarHorarios: {
    servidor: [`${E}/agendamentos/novo`, { ...HOJE, agendas: ['minha'] }],
  },
  agendaPodeAtualizarSituacaoHorarios: {
    servidor: [`${E}/agendamentos/meu`, { situacao: 'Cancelado' }],
  },
  agendaPodeAtualizarProntuarioAtendimentos: {
    servidor: [`${E}/prontuariosAtendimento/meu`, { texto: 'b' }],
  },
  agendaPodeAgendarHorariosOutrasAgendas: {
    servidor: [`${E}/agendamentos/novo`, { ...HOJE, agendas: ['outra'] }],
  },
  agendaPodeAtualizarSituacaoHorariosOutrasAgendas: {
    servidor: [`${E}/agendamentos/pago`, { situacao: 'Cancelado' }],
  },
  agendaPodeAtualizarProntuarioAtendimentosOutrasAgendas: {
    servidor: [`${E}/prontuariosAtendimento/pago`, { texto: 'b' }],
  },
  agendaPodeAtualizarSituacaoPagamento: {
    servidor: [`${E}/agendamentos/pago`, { situacaoPagamento: 'Dinheiro' }],
  },
  agendaPodeExcluirAgendamento: { servidor: [`${E}/agendamentos/pago`, null] },
  agendaPodeAtualizarValoresAgendamento: { servidor: [`${E}/agendamentos/pago`, { valor: 5 }] },
  agendaPodeIndisponibilizarHorarios: {
    servidor: [`${E}/agenda/minha/excecoes/x`, { data: '2026-05-04' }],
  },
  podeVisualizarChat: { telas: 'mensagens' },
  clientesPodeAtualizarTelefone: {
    servidor: [`${E}/clientes/rui`, { telefone: '+5551999990009' }],
  },
  clientesPodeVisualizarTelefone: { telas: 'clientes/:cliente' },
  notificacoesPodeVisualizarRelatorio: {
    menu: 'Relatório Notificações',
    telas: 'relatorios/notificacoes',
    servidor: { relatorio: 'n/relatorio', body: { e: 'e', mes: '2026-05' } },
  },
  restaurantesPodeEditarConfiguracoes: {
    menu: 'Estabelecimento',
    telas: 'admin/impressora admin/r',
    servidor: [`${E}/restaurante/configuracoes`, { ativo: true }],
  },
  restaurantesPainelPedidos: {},
  restaurantesExecucaoPedidos: {},
  restaurantesTelaPagamentos: {},
  restaurantesTelaCaixa: {},
  restaurantesTelaNFCe: { servidor: { funcao: 'emitirNfce', params: { pagamentos: ['x'] } } },
  restaurantesPodeAtualizarPedido: {
    servidor: [`${E}/restaurante/pedidos/realizados/p`, { itens: { 2: { id: '2', valor: 9 } } }],
  },
  restaurantesPodeAtualizarValoresPedido: {
    servidor: { funcao: 'atualizarValorItensPedido', params: { pedido: 'p', itens: [] } },
  },
  restaurantesPodeExcluirPedido: { servidor: [`${E}/restaurante/pedidos/realizados/p`, null] },
  comandaPodeAdicionar: { servidor: [`${E}/comandas/c`, { observacoes: 'Aniversário' }] },
  comandaPodeExcluir: { servidor: [`${E}/comandas/c`, null] },
};

/**
 * What the database holds before each case. The establishment is active with all its features, so
 * that neither keeps an entry out of the menu. The record meu lies in the person's own agenda and
 * pago in another, which tells the rights for one's own agenda from those for other agendas.
 */
const REGISTROS = {
  [E]: { nome: 'E', admin: { ativo: true }, funcionalidades: Object.values(Funcionalidades) },
  [`${E}/agendamentos/meu`]: { ...HOJE, agendas: ['minha'], situacao: 'Confirmado' },
  [`${E}/agendamentos/pago`]: {
    ...HOJE,
    agendas: ['outra'],
    situacao: 'Confirmado',
    valor: 10,
    situacaoPagamento: 'Pix',
  },
  [`${E}/prontuariosAtendimento/meu`]: { texto: 'a' },
  [`${E}/prontuariosAtendimento/pago`]: { texto: 'a' },
  [`${E}/clientes/rui`]: { usuario: 'rui', telefone: '+5551999990001' },
  [`${E}/restaurante/pedidos/realizados/p`]: {
    situacao: 'Confirmado',
    valor: 10,
    itens: { 1: { id: '1', valor: 10 } },
  },
  [`${E}/comandas/c`]: { data: '2026-05-04', situacao: 'Aberta' },
};

/** Which right each screen asks for, by the beginning of its address. */
async function lerTelas(rotas: Routes, base: string): Promise<[tela: string, acesso: string][]> {
  // Walks the tree depth first; a route without a right of its own adds no pair but is still
  // searched for children.
  const telas = rotas.map(async ({ path, data, children, loadChildren }) => {
    // Empty parts are dropped, so a route with an empty path keeps its parent's address and no
    // stray slash appears.
    const tela = [base, path].filter(Boolean).join('/');
    // Lazy children are really imported here. This relies on their files exporting the routes as
    // default; a route without loadChildren gives undefined.
    const carregada = (await (loadChildren?.() as Promise<{ default: Routes }>))?.default;
    const dentro = await lerTelas(children ?? carregada ?? [], tela);
    // Two parts are enough to name a screen: relatorios/extrato/pgto/agendas becomes
    // relatorios/extrato. The establishment's parameter goes first, or it would take up one of the
    // two.
    const curta = tela.replace('/:estabelecimento', '').split('/').slice(0, 2).join('/');
    return [...(data?.['acesso'] ? [[curta, data['acesso']] as [string, string]] : []), ...dentro];
  });
  // Flattens one level only: the lists of the routes are joined while the pairs inside them stay
  // whole.
  return (await Promise.all(telas)).flat();
}

/**
 * Builds a fresh signed-in person for one case and returns the ways to give rights and to try
 * them.
 */
async function montar() {
  const nucleo = montarNucleo({
    casca: { estabelecimento: 'e' },
    estados: [EstabelecimentosState],
  });
  const { ambiente, banco } = nucleo;
  // Refusals are part of each case, so logged errors are kept out of the test output.
  vi.spyOn(console, 'error').mockImplementation(() => undefined);
  const agendas = ['minha'];
  const { id } = await nucleo.entrar({ estabelecimentos: { e: { profissional: true, agendas } } });
  // Writes the person's staff record with exactly the rights passed in; without arguments the list
  // is empty, which is how each case starts.
  const dar = (...permissoes: string[]) =>
    semear(ambiente, { [`${E}/profissionais/${id}`]: { usuario: id, agendas, permissoes } });
  await semear(ambiente, REGISTROS);
  await dar();
  // The component is created as a plain object, without its template. Its fields call inject,
  // hence the injection context, and the cast reaches the protected grupos.
  const menu = TestBed.runInInjectionContext(() => new MenuComponent()) as unknown as {
    grupos(): { texto: string }[][];
  };

  // Sends one request as the signed-in person and tells whether it was allowed. The shape of the
  // request decides the way: an array is a write, funcao a server function, the rest a report.
  const servidor = async (pedido: Pedido): Promise<boolean> => {
    if (Array.isArray(pedido)) {
      const [caminho, valor] = pedido;
      const gravado = valor
        ? await banco.setarAtualizarValor(caminho, valor)
        : await banco.removerValor(caminho);
      // A refused write is recognised by a null result, for setting and for removing alike.
      return gravado !== null;
    }
    // Only an answer that speaks of permissão counts as a refusal. A function that fails for
    // another reason, such as a payment x that it can't use, has already got past the question of
    // rights.
    const permitido = (resposta: unknown) => !JSON.stringify(resposta).includes('permissão');
    if ('funcao' in pedido) {
      const { funcao, params } = pedido;
      return firstValueFrom(banco.executarFuncao(funcao, { e: 'e', ...params })).then(
        () => true,
        (erro: Error) => permitido(erro.message),
      );
    }
    const usuario = await firstValueFrom(TestBed.inject(PermissoesService).usuario$);
    // The user's token is the last part of the address. Reports with a body are posted, the others
    // fetched with GET.
    const resposta = await fetch(`${ambiente.api}/${pedido.relatorio}/${usuario!.token}`, {
      method: pedido.body ? 'POST' : 'GET',
      body: pedido.body && JSON.stringify(pedido.body),
    });
    // Reports have two ways to refuse: a 404 or a text about the missing permission.
    return resposta.status !== 404 && permitido(await resposta.text());
  };
  return {
    dar,
    servidor,
    menu: () => menu.grupos().flatMap((grupo) => grupo.map(({ texto }) => texto)),
    // Asks the guard as the router would, with a route that carries nothing but the right. The
    // first answer decides.
    entra: (acesso: string) =>
      firstValueFrom(
        TestBed.runInInjectionContext(
          () => acessoGuard({ data: { acesso } } as never, {} as never) as Observable<boolean>,
        ),
      ),
  };
}

// The table is typed by the keys of PermissoesProfissional, so a new right doesn't compile until
// it has an entry here.
it.each(Object.entries(DIREITOS))(
  '%s: menu, screens and server agree',
  async (nome, { menu = '', telas = '', servidor }) => {
    // The table uses the name of the right, while routes and staff records hold its value.
    const direito = PermissoesProfissional[nome as keyof typeof PermissoesProfissional];
    const pessoa = await montar();
    const abertas = [...(await lerTelas(tenant, '')), ...(await lerTelas(admin, 'admin'))]
      .filter(([, acesso]) => acesso === direito)
      .map(([tela]) => tela);
    // Several routes can shorten to the same screen, so duplicates go first. The rest is sorted
    // and joined by spaces; telas must therefore list its screens in that order, as in
    // admin/impressora admin/r.
    expect([...new Set(abertas)].sort().join(' ')).toBe(telas);

    // The menu fills in only after its sources have answered. Clientes appears once the person is
    // known as staff of an active establishment; a snapshot taken earlier would make ordinary
    // entries look as if the right had brought them.
    await vi.waitFor(() => expect(pessoa.menu()).toContain('Clientes'));
    const antes = pessoa.menu();
    expect(await pessoa.entra(direito)).toBe(false);
    if (servidor) expect(await pessoa.servidor(servidor)).toBe(false);

    await pessoa.dar(direito);
    // Waits until the service has given a first answer about this right before the guard is asked
    // again.
    const possui$ = TestBed.inject(ProfissionaisService).possuiPermissao(direito, false);
    await firstValueFrom(possui$);
    expect(await pessoa.entra(direito)).toBe(true);
    if (servidor) expect(await pessoa.servidor(servidor)).toBe(true);
    // The menu follows the changed record with a delay, so the comparison is repeated until just
    // the expected entry has been added.
    await vi.waitFor(() =>
      expect(
        pessoa
          .menu()
          .filter((texto) => !antes.includes(texto))
          .join(),
      ).toBe(menu),
    );
  },
);
