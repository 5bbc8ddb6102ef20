/*
 * Reads and writes the documents of establishments and of what lies below them: settings,
 * administrators, services, opening hours and holidays. A RecordService per kind of record does
 * the work; a path with a leading slash stands by itself, the others are resolved below the
 * establishment given to em(). Writes pass through small rules that the reads rely on, such as a
 * null parent for top-level services. The options of establishments and services come from lists
 * that the server prepares, so they can lag behind a record just saved. Searches by short name or
 * host name go through buscar, which can insist on the server's answer.
 */
import { inject, Injectable } from '@angular/core';
import { combineLatest, firstValueFrom, map, of, type Observable } from 'rxjs';
import { TipoConteudo, type BlocoConteudo } from '../content/bloco-conteudo.model';
import { BancoDadosService } from '../data/banco-dados.service';
import { onde, ordenar } from '../data/query';
import { RecordService, type Editado } from '../data/record-service';
import { parseServerOptions, type ServerOptions } from '../data/server-options';
import { LocalStorage } from '../device/local-storage';
import { ImagensService } from '../files/imagens.service';
import { AMBIENTE } from '../tokens';
import { compararPor, compararTextos } from '../utils/comparar';
import { comUltimaLista } from '../utils/com-ultima-lista';
import { compartilhar } from '../utils/fluxos';
import { Memoizar } from '../utils/memoizar';
import type { Opcao } from '../utils/opcao.model';
import { obterTodasOpcoes } from '../utils/opcoes';
import type {
  Administrador,
  ConfigReciboPagamentoClientes,
  Estabelecimento,
  OpcaoEstabelecimento,
  SobreEstabelecimento,
  TermosServicos,
} from './estabelecimento.model';
import type { ConfigPagamentoPlataforma } from './config-pagamento.model';
import { comConfigPadrao, filtrarOpcoesEstabelecimentos } from './estabelecimento.rules';
import type {
  EtapaServico,
  Feriado,
  HorarioAtendimento,
  InformativoServico,
  OpcaoServico,
  Servico,
} from './servico.model';
import {
  compararHorarios,
  compararServicos,
  escolherInformativos,
  filtrarOpcoesServicos,
  opcaoEtapa,
  opcaoInformativo,
  somarDuracaoServicos,
} from './servico.rules';

type Id = string | null | undefined;

/** Establishments with their settings, and what each of them offers for booking. */
@Injectable({ providedIn: 'root' })
export class EstabelecimentosService {
  private readonly ambiente = inject(AMBIENTE);
  private readonly bancoDados = inject(BancoDadosService);
  private readonly imagens = inject(ImagensService);
  private readonly storage = inject(LocalStorage);

  private readonly estabelecimentos = new RecordService<Estabelecimento>('/estabelecimentos', {
    ordem: compararPor('nome'),
    imagens: ['icone', 'logomarca', 'papelParede'],
  });
  private readonly opcoes = new RecordService<ServerOptions<OpcaoEstabelecimento>>('/opcoes', {
    aguardar: true,
  });

  /**
   * The payment, receipt and terms records are three documents of the same config collection, told
   * apart by the fixed ids that their methods pass to obter and salvarEm.
   */
  private readonly pagamento = new RecordService<ConfigPagamentoPlataforma>('config', {
    aguardar: true,
  });
  private readonly recibo = new RecordService<ConfigReciboPagamentoClientes>('config', {
    imagens: ['icone'],
  });
  private readonly termos = new RecordService<TermosServicos>('config');
  private readonly sobre = new RecordService<SobreEstabelecimento>('sobre');
  /**
   * The profile id is the document's key, so a person saved twice remains one record.
   */
  private readonly administradores = new RecordService<Administrador>('administradores', {
    chave: 'usuario',
  });

  /**
   * The filter belongs to lists: a deactivated service vanishes from them, but obter still finds
   * it by id.
   */
  private readonly servicos = new RecordService<Servico>('servicos', {
    filtro: [onde('ativo', '==', true)],
    ordem: compararServicos,
  });
  private readonly opcoesServicos = new RecordService<ServerOptions<OpcaoServico>>('opcoes', {
    aguardar: true,
  });
  private readonly etapas = new RecordService<EtapaServico>('etapasServicos', {
    ordem: compararPor('nome', 'duracao'),
    opcao: opcaoEtapa,
  });
  private readonly informativos = new RecordService<InformativoServico>('informativosServicos', {
    ordem: compararPor('titulo', 'descricao'),
    opcao: opcaoInformativo,
  });
  private readonly horarios = new RecordService<HorarioAtendimento>('horariosAtendimento', {
    ordem: compararHorarios,
  });
  /**
   * The date is the key, so an establishment has at most one holiday per date. The query itself
   * sorts by it, so no comparator is given.
   */
  private readonly feriados = new RecordService<Feriado>('feriados', {
    chave: 'data',
    filtro: [ordenar('data')],
  });

  readonly comparar = compararTextos;
  readonly somarDuracaoServicos = somarDuracaoServicos;

  // Establishments

  /** Begins with the record of the last visit, as the database needs a moment to open. */
  @Memoizar()
  obterEstabelecimento(id: Id): Observable<Estabelecimento | null> {
    const atual$ = this.estabelecimentos.obter(id);
    if (!id) return atual$;
    // Another project may know another establishment by this id.
    const chave = `ESTABELECIMENTO_${this.ambiente.firebase.projectId}_${id}`;
    // comUltimaLista works on lists, so the record travels as a list of one and a missing record
    // as an empty list; the last map turns these back into the record or null.
    return atual$.pipe(
      map((registro) => (registro ? [registro] : [])),
      comUltimaLista(this.storage, chave),
      map(([registro]) => registro ?? null),
      compartilhar(),
    );
  }

  /** Those that exist, by name; null without ids. */
  @Memoizar()
  obterEstabelecimentos(
    ids: string[] | null | undefined,
    somenteAtivos = false,
  ): Observable<Estabelecimento[] | null> {
    // combineLatest of an empty array completes without a value, and whoever waits for one would
    // get nothing.
    if (!ids?.length) {
      return of(null);
    }
    // Nothing is emitted until each id has answered once; afterwards a change to one record gives
    // a new list. Ids without a record yield null and are dropped: b, apagado, a becomes Ana,
    // Bela. With somenteAtivos a record lacking admin.ativo is dropped too, though motivoFechado
    // does not treat it as inactive.
    return combineLatest(ids.map((id) => this.obterEstabelecimento(id))).pipe(
      map((registros) =>
        registros
          .filter((e): e is Estabelecimento => !!e && (!somenteAtivos || !!e.admin?.ativo))
          .sort(compararPor('nome')),
      ),
      compartilhar(),
    );
  }

  @Memoizar()
  obterTodosEstabelecimentos(ativos = false): Observable<Estabelecimento[]> {
    return ativos
      ? this.estabelecimentos.obterTodos(onde('admin.ativo', '==', true))
      : this.estabelecimentos.obterTodos();
  }

  @Memoizar()
  obterOpcoesEstabelecimentos(): Observable<OpcaoEstabelecimento[]> {
    return this.opcoes.obter('estabelecimentos').pipe(map(parseServerOptions), compartilhar());
  }

  @Memoizar()
  obterTodasOpcoesEstabelecimentos(
    ids?: string[] | null,
    ativos = false,
  ): Observable<OpcaoEstabelecimento[]> {
    // Missing ids mean no restriction, but an empty list matches nothing; in obterEstabelecimentos
    // both give null.
    return this.obterOpcoesEstabelecimentos().pipe(
      map((opcoes) => filtrarOpcoesEstabelecimentos(opcoes, ids, ativos)),
      compartilhar(),
    );
  }

  /** By the short name in addresses: the first one, or with `todos` all that the server knows, who is waited for. */
  obterEstabelecimentoNome(nome: Id): Promise<Estabelecimento | null>;
  obterEstabelecimentoNome(nome: Id, todos: true): Promise<Estabelecimento[] | null>;
  async obterEstabelecimentoNome(
    nome: Id,
    todos = false,
  ): Promise<Estabelecimento | Estabelecimento[] | null> {
    // All of them are asked for to keep names apart: what the device happens to hold is not enough.
    const encontrados = await this.buscar('admin.nome', nome, !todos);
    return todos ? encontrados : (encontrados?.[0] ?? null);
  }

  /** By its own web host name. That there is none only the server can tell: its answer is waited for. */
  async obterEstabelecimentoDominio(dominio: Id): Promise<Estabelecimento | null> {
    // A match on the device ends the search. The second search runs when the first finds nothing;
    // for a missing host name both return null without a query.
    const guardados = await this.buscar('admin.dominio', dominio);
    const encontrados = guardados?.length
      ? guardados
      : await this.buscar('admin.dominio', dominio, false);
    return encontrados?.[0] ?? null;
  }

  /** The establishment's public address. */
  async obterLinkLojasEstabelecimento(id: string): Promise<string> {
    const estabelecimento = await firstValueFrom(this.obterEstabelecimento(id));
    const { dominio, api } = this.ambiente;
    // With || an empty text falls back as well: from dominio to api, and from the short name to
    // the id. The short name salao gives /lojas/salao; an establishment c without one gives
    // /lojas/c.
    return `${dominio || api}/lojas/${estabelecimento?.admin?.nome || id}`;
  }

  /**
   * The id decides: a record with one is saved as given. A new one becomes inactive unless it
   * brings its own admin, and gets the booking defaults over its own values if agendamentos is
   * among its funcionalidades.
   */
  salvarEstabelecimento(estabelecimento: Editado<Estabelecimento>) {
    return this.estabelecimentos.salvar(comConfigPadrao(estabelecimento));
  }

  /** A map such as `admin` is replaced whole, unless an edit screen gives it. */
  atualizarEstabelecimento(estabelecimento: Partial<Estabelecimento> & { id: string }) {
    return this.estabelecimentos.atualizar(estabelecimento.id, estabelecimento);
  }

  // Settings: the given fields are written

  obterConfigPagamento(estabelecimento: Id) {
    return this.pagamento.em(estabelecimento).obter('pagamento');
  }

  salvarConfigPagamento(estabelecimento: string, config: Partial<ConfigPagamentoPlataforma>) {
    return this.pagamento.em(estabelecimento).salvarEm('pagamento', config);
  }

  obterConfigReciboPagamentoClientes(estabelecimento: Id) {
    return this.recibo.em(estabelecimento).obter('reciboPagamentoClientes');
  }

  salvarConfigReciboPagamentoClientes(
    estabelecimento: string,
    config: Editado<ConfigReciboPagamentoClientes>,
  ) {
    return this.recibo.em(estabelecimento).salvarEm('reciboPagamentoClientes', config);
  }

  obterTermosServicos(estabelecimento: Id) {
    return this.termos.em(estabelecimento).obter('termosServicos');
  }

  salvarTermosServicos(estabelecimento: string, termos: Partial<TermosServicos>) {
    return this.termos.em(estabelecimento).salvarEm('termosServicos', termos);
  }

  obterSobre(estabelecimento: Id) {
    return this.sobre.em(estabelecimento).obter('principal');
  }

  /**
   * Saves the images of the content first and the page last, so the document refers to images
   * already stored. If saving one fails, the page is not written.
   */
  async salvarSobre(estabelecimento: string, sobre: Partial<SobreEstabelecimento>) {
    // Without content there are no images to save; the fields are written as given, so a title can
    // be changed alone.
    if (!sobre.conteudo) return this.sobre.em(estabelecimento).salvarEm('principal', sobre);
    const doc = `/estabelecimentos/${estabelecimento}/sobre/principal`;
    const conteudo: Record<string, BlocoConteudo> = {};
    for (const [chave, bloco] of Object.entries(sobre.conteudo)) {
      conteudo[chave] =
        bloco.tipo === TipoConteudo.IMAGEM
          ? { ...bloco, imagem: await this.imagens.salvarImagem(doc, bloco.imagem) }
          : bloco;
    }
    return this.sobre.em(estabelecimento).salvarEm('principal', { ...sobre, conteudo });
  }

  excluirSobre(estabelecimento: string) {
    return this.sobre.em(estabelecimento).excluir('principal');
  }

  obterAdministradores(estabelecimento: Id) {
    return this.administradores.em(estabelecimento).obterTodos();
  }

  obterAdministrador(estabelecimento: Id, usuario: Id) {
    return this.administradores.em(estabelecimento).obter(usuario);
  }

  /**
   * A date that is given is kept, so saving a loaded record again does not renew it; otherwise the
   * server's clock sets it, not the device's.
   */
  salvarAdministrador(estabelecimento: string, administrador: Administrador) {
    return this.administradores.em(estabelecimento).salvar({
      ...administrador,
      dataCadastro: administrador.dataCadastro ?? this.bancoDados.dataServidor(),
    });
  }

  excluirAdministrador(estabelecimento: string, usuario: string) {
    return this.administradores.em(estabelecimento).excluir(usuario);
  }

  // Services

  /** The active services below a parent; at the top without one. With `todos` off, only what customers may book. */
  @Memoizar()
  obterServicos(
    estabelecimento: Id,
    servicoPai: string | null = null,
    agenda?: string | null,
    todos = true,
  ): Observable<Servico[]> {
    // These conditions add to the collection's ativo filter. The parent is compared even when it
    // is null, because top-level services store null; without that condition the levels would mix.
    // One level is read per call: Corte's id with bia gives the children of Corte that are on
    // bia's agenda.
    return this.servicos
      .em(estabelecimento)
      .obterTodos(
        onde('idServicoPai', '==', servicoPai),
        ...(agenda ? [onde('agendas', 'array-contains', agenda)] : []),
        ...(todos ? [] : [onde('publico', '==', true)]),
      );
  }

  @Memoizar()
  obterTodasOpcoesServicos(estabelecimento: Id): Observable<OpcaoServico[]> {
    return this.opcoesServicos
      .em(estabelecimento)
      .obter('servicos')
      .pipe(map(parseServerOptions), compartilhar());
  }

  /** Every option of the tree by its service's id. */
  @Memoizar()
  obterObjetoTodasOpcoesServicos(estabelecimento: Id): Observable<Record<string, OpcaoServico>> {
    // The nested options are laid out flat first, so a child is found by its id without knowing
    // its parent.
    return this.obterTodasOpcoesServicos(estabelecimento).pipe(
      map((opcoes) => Object.fromEntries(obterTodasOpcoes(opcoes).map((o) => [o.valor, o]))),
      compartilhar(),
    );
  }

  /** The tree as it is offered for these agendas. With `todos`, also what only the staff may book. */
  @Memoizar()
  obterOpcoesServicos(
    estabelecimento: Id,
    agendas?: string | string[] | null,
    todos = false,
  ): Observable<OpcaoServico[]> {
    // A single id is wrapped in a list, so the filter meets one form; a missing choice is passed
    // on as it is. The filtering happens here on the whole tree, so another agenda needs no other
    // record.
    const filtro = { agendas: typeof agendas === 'string' ? [agendas] : agendas, todos };
    return this.obterTodasOpcoesServicos(estabelecimento).pipe(
      map((opcoes) => filtrarOpcoesServicos(opcoes, filtro)),
      compartilhar(),
    );
  }

  obterServico(estabelecimento: Id, id: Id) {
    return this.servicos.em(estabelecimento).obter(id);
  }

  /**
   * The null parent is filled in just for new services. An existing one may arrive with only its
   * changed fields, and a null would then lift a child to the top level.
   */
  salvarServico(estabelecimento: string, servico: Editado<Servico>) {
    // Lists ask for the services without a parent by this null.
    const novo = servico.id ? {} : { idServicoPai: servico.idServicoPai ?? null };
    // novo comes last, since an idServicoPai that is present but undefined would otherwise
    // override the null.
    return this.servicos.em(estabelecimento).salvar({ ...servico, ...novo });
  }

  desativarServico(estabelecimento: string, id: string) {
    return this.servicos.em(estabelecimento).atualizar(id, { ativo: false });
  }

  obterEtapasServicos(estabelecimento: Id) {
    return this.etapas.em(estabelecimento).obterTodos();
  }

  obterOpcoesEtapasServicos(estabelecimento: Id): Observable<Opcao[]> {
    return this.etapas.em(estabelecimento).obterOpcoes();
  }

  obterEtapaServico(estabelecimento: Id, id: Id) {
    return this.etapas.em(estabelecimento).obter(id);
  }

  salvarEtapaServico(estabelecimento: string, etapa: Editado<EtapaServico>) {
    return this.etapas.em(estabelecimento).salvar(etapa);
  }

  excluirEtapaServico(estabelecimento: string, id: string) {
    return this.etapas.em(estabelecimento).excluir(id);
  }

  /** All, or those with the given ids in that order; null for an empty list of ids. */
  @Memoizar()
  obterInformativosServicos(
    estabelecimento: Id,
    ids?: string[] | null,
  ): Observable<InformativoServico[] | null> {
    const todos$ = this.informativos.em(estabelecimento).obterTodos();
    if (!ids) {
      return todos$;
    }
    // The ids are picked out of the full list, so no query per id is needed. An empty list differs
    // from a missing one: the first gives null, the second all.
    return ids.length ? todos$.pipe(map((todos) => escolherInformativos(todos, ids))) : of(null);
  }

  obterOpcoesInformativosServicos(estabelecimento: Id): Observable<Opcao[]> {
    return this.informativos.em(estabelecimento).obterOpcoes();
  }

  obterInformativoServico(estabelecimento: Id, id: Id) {
    return this.informativos.em(estabelecimento).obter(id);
  }

  salvarInformativoServico(estabelecimento: string, informativo: Editado<InformativoServico>) {
    return this.informativos.em(estabelecimento).salvar(informativo);
  }

  excluirInformativoServico(estabelecimento: string, id: string) {
    return this.informativos.em(estabelecimento).excluir(id);
  }

  // Opening hours and holidays

  obterHorariosAtendimento(estabelecimento: Id) {
    return this.horarios.em(estabelecimento).obterTodos();
  }

  obterHorarioAtendimento(estabelecimento: Id, id: Id) {
    return this.horarios.em(estabelecimento).obter(id);
  }

  salvarHorarioAtendimento(estabelecimento: string, horario: Editado<HorarioAtendimento>) {
    // A sorted copy leaves the caller's array alone; 5, 1, 3 is stored as 1, 3, 5. Subtraction
    // compares as numbers, where a plain sort would compare as text. Without dias the spread adds
    // nothing, so a partial edit does not touch the days.
    const dias = horario.dias && { dias: [...horario.dias].sort((a, b) => a - b) };
    return this.horarios.em(estabelecimento).salvar({ ...horario, ...dias });
  }

  excluirHorarioAtendimento(estabelecimento: string, id: string) {
    return this.horarios.em(estabelecimento).excluir(id);
  }

  obterFeriados(estabelecimento: Id) {
    return this.feriados.em(estabelecimento).obterTodos();
  }

  obterFeriado(estabelecimento: Id, data: Id) {
    return this.feriados.em(estabelecimento).obter(data);
  }

  salvarFeriado(estabelecimento: string, feriado: Feriado) {
    return this.feriados.em(estabelecimento).salvar(feriado);
  }

  excluirFeriado(estabelecimento: Id, data: Id) {
    return this.feriados.em(estabelecimento).excluir(data);
  }

  /**
   * Finds the establishments whose field equals the value, and takes the first answer without
   * listening on. A missing value returns null without a query, so it cannot match records that
   * hold null there. With cache off, the device's copy is not enough and the server is waited for.
   */
  private async buscar(campo: string, valor: Id, cache = true): Promise<Estabelecimento[] | null> {
    const filtro = [onde(campo, '==', valor)];
    return valor
      ? firstValueFrom(
          this.bancoDados.obterDocs<Estabelecimento>('/estabelecimentos', filtro, cache),
        )
      : null;
  }
}
