import { inject, Injectable } from '@angular/core';
import {
  combineLatest,
  distinctUntilChanged,
  filter,
  firstValueFrom,
  map,
  of,
  startWith,
  switchMap,
  timeout,
  type Observable,
} from 'rxjs';
import { BancoDadosService } from '../core/data/banco-dados.service';
import { Conexao } from '../core/data/conexao';
import { ordenar } from '../core/data/query';
import { RecordService, type Editado } from '../core/data/record-service';
import { parseServerOptions, type ServerOptions } from '../core/data/server-options';
import { PermissoesProfissional } from '../core/enums/profissional';
import type { Estabelecimento } from '../core/establishment/estabelecimento.model';
import { EstabelecimentosService } from '../core/establishment/estabelecimentos.service';
import { ProfissionaisService } from '../core/establishment/profissionais.service';
import type { RespostaInformativo } from '../core/establishment/servico.model';
import { FormatarDados } from '../core/format/formatar-dados';
import type { Cadastro } from '../core/identity/cadastro.model';
import { PermissoesService } from '../core/identity/permissoes.service';
import { compararPor } from '../core/utils/comparar';
import { iguais } from '../core/utils/diff-objetos';
import { compartilhar } from '../core/utils/fluxos';
import { Memoizar } from '../core/utils/memoizar';
import { isNull } from '../core/utils/opcoes';
import { podeAgendar } from '../scheduling/pedido-agendamento.rules';
import { AvaliacoesService } from './avaliacoes.service';
import type { Cliente, OpcaoCliente } from './cliente.model';
import {
  CAMPOS_BUSCA_CLIENTE,
  clienteDaOpcao,
  copiarPerfil,
  type TrocaTelefone,
} from './cliente.rules';
import type { Contato } from './contatos.rules';
import { ContatosService } from './contatos.service';
import { ConveniosService } from './convenios.service';
import { MensagensService } from './mensagens.service';

/** Then the list has to do. */
const ESPERA_FICHA = 2_000;

type Id = string | null | undefined;

/** `particoes` is on the first document: how many there are. */
type DocumentoOpcoes = ServerOptions<OpcaoCliente> & { particoes?: number };

/**
 * The client files of the current establishment, and everything that lies below them: messages, health plans and
 * assessments have services of their own, which callers reach through this one.
 */
@Injectable({ providedIn: 'root' })
export class ClientesService {
  private readonly bancoDados = inject(BancoDadosService);
  private readonly conexao = inject(Conexao);
  private readonly estabelecimentos = inject(EstabelecimentosService);
  private readonly formatar = inject(FormatarDados);
  private readonly permissoes = inject(PermissoesService);
  private readonly profissionais = inject(ProfissionaisService);

  private readonly clientes = new RecordService<Cliente>('clientes', {
    chave: 'usuario',
    ordem: compararPor('nome'),
    imagens: ['foto'],
  });
  private readonly opcoes = new RecordService<DocumentoOpcoes>('opcoes', { aguardar: true });

  readonly estabelecimento$ = this.permissoes.estabelecimento$.pipe(filter((id) => !!id));

  private readonly podeVerTelefone$ = this.profissionais.possuiPermissao(
    PermissoesProfissional.clientesPodeVisualizarTelefone,
  );

  private readonly mensagens = inject(MensagensService);
  readonly obterConversasClientes = this.mensagens.obterConversasClientes.bind(this.mensagens);
  readonly obterMensagensCliente = this.mensagens.obterMensagensCliente.bind(this.mensagens);
  readonly adicionarMensagemCliente = this.mensagens.adicionarMensagemCliente.bind(this.mensagens);
  readonly setarVisualizacaoMensagens = this.mensagens.setarVisualizacaoMensagens.bind(
    this.mensagens,
  );

  private readonly convenios = inject(ConveniosService);
  readonly obterConveniosCliente = this.convenios.obterConveniosCliente.bind(this.convenios);
  readonly obterConvenioCliente = this.convenios.obterConvenioCliente.bind(this.convenios);
  readonly salvarConvenioCliente = this.convenios.salvarConvenioCliente.bind(this.convenios);
  readonly excluirConvenioCliente = this.convenios.excluirConvenioCliente.bind(this.convenios);

  private readonly avaliacoes = inject(AvaliacoesService);
  readonly atualizarAvaliacoes$ = this.avaliacoes.atualizarAvaliacoes$;
  readonly obterAvaliacoesCliente = this.avaliacoes.obterAvaliacoesCliente.bind(this.avaliacoes);
  readonly obterAvaliacaoCliente = this.avaliacoes.obterAvaliacaoCliente.bind(this.avaliacoes);
  readonly salvarAvaliacaoCliente = this.avaliacoes.salvarAvaliacaoCliente.bind(this.avaliacoes);
  readonly excluirAvaliacaoCliente = this.avaliacoes.excluirAvaliacaoCliente.bind(this.avaliacoes);
  readonly consultarAvaliacoesMeses = this.avaliacoes.consultarAvaliacoesMeses.bind(
    this.avaliacoes,
  );

  private readonly contatos = inject(ContatosService);
  readonly pluginContatos = this.contatos.pluginContatos.bind(this.contatos);
  readonly carregarContatos = this.contatos.carregarContatos.bind(this.contatos);

  obterCliente(id: Id): Observable<Cliente | null> {
    return this.clientes.obter(id);
  }

  /** Names and phones. While the server is out of reach, the ready list knows them of files that this device never read. */
  @Memoizar()
  obterContato(id: Id): Observable<Cliente | null> {
    return this.obterCliente(id).pipe(
      switchMap((cliente) =>
        cliente || !id || this.conexao.online
          ? of(cliente)
          : this.obterOpcoesCliente().pipe(
              map((opcoes) => opcoes.find(({ valor }) => valor === id)),
              map((opcao) => (opcao ? clienteDaOpcao(opcao) : null)),
              startWith(null),
            ),
      ),
      compartilhar(),
    );
  }

  /** Reads every file: for lists and pickers there is `obterOpcoesCliente`. */
  @Memoizar()
  obterClientes(somenteCadastrados = false): Observable<Cliente[]> {
    // Files without the field drop out of the order.
    return somenteCadastrados
      ? this.clientes.obterTodos(ordenar('dataUltimoAcesso', 'desc'))
      : this.clientes.obterTodos();
  }

  /** One document of the ready list: the first, or the given one of those that follow it. */
  consultaOpcoesCliente(estabelecimento: Id, particao = 0): Observable<DocumentoOpcoes | null> {
    const id = particao ? `clientes-${particao}` : 'clientes';
    return this.opcoes.em(estabelecimento).obter(id);
  }

  /**
   * All clients as choices, by name. The server keeps them ready in one or more documents; each is read once for
   * everybody, again when it has changed. Without the right to see phones they can still be searched by them.
   *
   * @param somenteCadastrados only those who have the app
   */
  @Memoizar()
  obterOpcoesCliente(somenteCadastrados = false): Observable<OpcaoCliente[]> {
    const opcoes$ = somenteCadastrados
      ? this.obterOpcoesCliente().pipe(
          map((opcoes) => opcoes.filter(({ extras }) => extras?.cadastrado)),
        )
      : this.estabelecimento$.pipe(switchMap((id) => this.juntarOpcoes(id)));
    return opcoes$.pipe(compartilhar());
  }

  /** As the ready list has it, made of the client's own file. */
  @Memoizar()
  obterOpcaoCliente(id: Id): Observable<OpcaoCliente | null> {
    return combineLatest([this.obterContato(id), this.podeVerTelefone$]).pipe(
      map(([cliente, comTelefone]) => cliente && this.opcaoCliente(cliente, comTelefone)),
      compartilhar(),
    );
  }

  /**
   * What pickers of clients search with. Keep it in a field of the screen:
   *
   *     protected readonly buscarCliente = this.clientes.buscaClientes();
   *     <form-campo-autocomplete [fnBusca]="buscarCliente" />
   */
  buscaClientes({ campos = CAMPOS_BUSCA_CLIENTE, somenteCadastrados = false } = {}) {
    return (texto: string, escolhido?: unknown): Observable<OpcaoCliente[]> => {
      if (typeof escolhido === 'string') {
        return this.procurarCliente(escolhido).pipe(map((opcao) => (opcao ? [opcao] : [])));
      }
      return combineLatest([
        this.obterOpcoesCliente(somenteCadastrados),
        import('../core/format/search'),
      ]).pipe(
        switchMap(([clientes, { buscarEnquantoDigita }]) =>
          buscarEnquantoDigita(texto, clientes, campos),
        ),
      );
    };
  }

  opcaoCliente({ usuario, nome, foto, ...cliente }: Cliente, comTelefone = false): OpcaoCliente {
    const telefone = this.formatar.formatarInformacao('celular', cliente.telefone);
    return {
      valor: usuario,
      label: nome ?? '',
      avatar: foto,
      extras: {
        cadastrado: !!cliente.dataUltimoAcesso,
        telefone,
        ...(comTelefone && { strTelefone: telefone }),
        apelido: cliente.apelido,
        nomePets: cliente.nomePets,
      },
    };
  }

  /**
   * The stored client whose file a new one with this phone would get: a file made by the staff has the phone as id. Or who
   * has the app, and this phone.
   */
  async obterClienteDoTelefone(telefone: string | null | undefined): Promise<OpcaoCliente | null> {
    const id = this.formatar.formatarInformacaoSys('celular', telefone);
    if (!id) return null;
    const semLista = { first: 2 * ESPERA_FICHA, with: () => of(null) };
    const naLista$ = this.obterOpcoesCliente().pipe(
      map((opcoes) => opcoes.find(({ extras }) => extras?.telefone === id) ?? null),
    );
    return firstValueFrom(
      this.procurarCliente(id).pipe(
        switchMap((cliente) => (cliente ? of(cliente) : naLista$)),
        timeout(semLista),
      ),
    );
  }

  /**
   * Writes the given fields. Edit screens name a stored client by `id`: with another phone the file may have moved
   * meanwhile, and must not come back as a second one. A new client gets the phone as id, or a new one when it is no
   * mobile number. Somebody may have entered the same phone without this device knowing: of a new client only what was
   * filled in is written.
   */
  salvarCliente({ id, ...campos }: Editado<Cliente> & { id?: string }) {
    const cliente = id || campos.usuario ? campos : preenchidos(campos);
    const telefone = this.formatar.formatarInformacaoSys('celular', cliente.telefone);
    const usuario = cliente.usuario || id || telefone || this.bancoDados.gerarNovoId();
    const registro = { ...cliente, ...(telefone && { telefone }), usuario };
    return id ? this.clientes.atualizar(id, registro) : this.clientes.salvar(registro);
  }

  /** All of them or none. Their numbers are in the stored form already. */
  importarContatos(contatos: readonly Contato[]): Promise<true | null> {
    return this.bancoDados.gravarTudo(
      contatos.map(({ nome, numero }) =>
        this.clientes.paraSalvar(numero, { nome, telefone: numero }),
      ),
    );
  }

  /** Moves the whole file to the new phone's id, or only changes the phone of who has the app: the server decides. */
  atualizarTelefoneCliente(
    troca: TrocaTelefone & { estabelecimento: string },
  ): Promise<{ novoCliente: string }> {
    return firstValueFrom(this.bancoDados.executarFuncao('atualizarTelefoneCliente', troca));
  }

  /** Whether the signed-in person may book: everybody, or only whom the establishment has allowed to. */
  @Memoizar()
  clientePodeAgendar(estabelecimento: Estabelecimento): Observable<boolean> {
    if (podeAgendar(estabelecimento, null)) return of(true);
    return this.permissoes.idUsuario$.pipe(
      filter((id) => !!id),
      distinctUntilChanged(),
      switchMap((id) => this.obterCliente(id)),
      map((cliente) => podeAgendar(estabelecimento, cliente)),
    );
  }

  /**
   * Makes the signed-in person a client of the establishment, or renews the own file. What the staff filled in or corrected
   * stays as long as the profile says nothing new, and so does the e-mail.
   */
  async cadastrarCliente(
    estabelecimento: string | null | undefined,
    perfil: Cadastro | null | undefined,
  ): Promise<unknown> {
    if (!estabelecimento || !perfil?.id) return null;
    const clientes = this.clientes.em(estabelecimento);
    const cliente = await firstValueFrom(
      this.bancoDados.obterDocAtual<Cliente>(clientes.caminhoAtual(perfil.id)),
    );
    const mesmaFoto = !!perfil.foto?.url && cliente?.foto?.url === perfil.foto.url;
    const registro: Partial<Cliente> = {
      ...copiarPerfil(perfil, cliente),
      usuario: perfil.id,
      nome: perfil.nome?.trim() ?? '',
      foto: mesmaFoto ? cliente!.foto : perfil.foto,
      email: cliente?.email || perfil.email,
      dataUltimoAcesso: this.bancoDados.dataServidor(),
    };
    const preenchidos = Object.entries(registro).filter(([, valor]) => valor);
    return clientes.salvar(Object.fromEntries(preenchidos), { silencioso: true });
  }

  /** Makes the signed-in person a client where he is none yet: the staff would not know whose pet it sees. */
  async cadastrarSeNovo(estabelecimento: string | null | undefined): Promise<void> {
    const perfil = (await firstValueFrom(this.permissoes.obterUsuarioLogin())) as Cadastro | null;
    const cliente = await firstValueFrom(this.clientes.em(estabelecimento).obter(perfil?.id));
    if (!cliente) await this.cadastrarCliente(estabelecimento, perfil);
  }

  /**
   * Copies answers into the client's file, where the establishment bound their questions to fields of it.
   *
   * @param antigas given in the same record before: the file may know better by now
   */
  async atualizarCamposCadastroClienteInformativos(
    id: string | null | undefined,
    respostas: readonly RespostaInformativo[] | null | undefined,
    antigas?: readonly RespostaInformativo[] | null,
  ): Promise<void> {
    const antiga = ({ id, valor }: RespostaInformativo) =>
      antigas?.some((outra) => outra.id === id && iguais(outra.valor, valor));
    const dadas = (respostas ?? []).filter((uma) => !isNull(uma.valor) && !antiga(uma));
    if (!id || !dadas.length) return;

    const estabelecimento = await firstValueFrom(this.permissoes.estabelecimento$);
    if (!estabelecimento) return;
    const cliente = await firstValueFrom(this.clientes.em(estabelecimento).obter(id));
    const perguntas = await firstValueFrom(
      this.estabelecimentos.obterInformativosServicos(estabelecimento),
    );
    const campos = dadas.flatMap(({ id: pergunta, valor }) => {
      const campo = perguntas?.find((outra) => outra.id === pergunta)?.campoCliente;
      return campo && cliente?.[campo as keyof Cliente] !== valor ? [[campo, valor]] : [];
    });
    if (!campos.length) return;

    if (!cliente) {
      const perfil = await firstValueFrom(this.permissoes.obterUsuarioLogin());
      await this.cadastrarCliente(estabelecimento, perfil as Cadastro | null);
    }
    await this.clientes
      .em(estabelecimento)
      .salvar({ ...Object.fromEntries(campos), usuario: id }, { silencioso: true });
  }

  /** By the own file. Without an answer this device may know the person from the list alone. */
  private procurarCliente(id: string): Observable<OpcaoCliente | null> {
    return this.obterOpcaoCliente(id).pipe(
      timeout({ first: ESPERA_FICHA, with: () => of(null) }),
      switchMap((opcao) =>
        opcao
          ? of(opcao)
          : this.obterOpcoesCliente().pipe(
              map((opcoes) => opcoes.find(({ valor }) => valor === id) ?? null),
            ),
      ),
    );
  }

  private juntarOpcoes(estabelecimento: Id): Observable<OpcaoCliente[]> {
    return this.consultaOpcoesCliente(estabelecimento).pipe(
      map((primeiro) => Math.max(primeiro?.particoes ?? 1, 1)),
      distinctUntilChanged(),
      switchMap((particoes) =>
        combineLatest(
          Array.from({ length: particoes }, (_, i) => this.lerOpcoes(estabelecimento, i)),
        ),
      ),
      map((partes) => partes.flat()),
    );
  }

  @Memoizar()
  private lerOpcoes(estabelecimento: Id, particao: number): Observable<OpcaoCliente[]> {
    return combineLatest([
      this.consultaOpcoesCliente(estabelecimento, particao).pipe(map(parseServerOptions)),
      this.podeVerTelefone$,
    ]).pipe(
      map(([opcoes, comTelefone]) => (comTelefone ? opcoes : opcoes.map(semTelefone))),
      compartilhar(),
    );
  }
}

/** Who is not blocked has nothing filled in there. */
function preenchidos({ bloqueio, ...campos }: Editado<Cliente>): Editado<Cliente> {
  const valores = Object.entries({ ...campos, bloqueio: bloqueio?.ativo ? bloqueio : null });
  return Object.fromEntries(valores.filter(([, valor]) => !isNull(valor)));
}

function semTelefone(opcao: OpcaoCliente): OpcaoCliente {
  const { strTelefone: _, ...extras } = opcao.extras ?? {};
  return { ...opcao, extras };
}
