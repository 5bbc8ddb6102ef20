import { inject, Injectable } from '@angular/core';
import {
  combineLatest,
  distinctUntilChanged,
  filter,
  firstValueFrom,
  map,
  of,
  shareReplay,
  switchMap,
  type Observable,
} from 'rxjs';
import { BancoDadosService } from '../core/data/banco-dados.service';
import { ordenar } from '../core/data/query';
import { RecordService } from '../core/data/record-service';
import { parseServerOptions, type ServerOptions } from '../core/data/server-options';
import { MostrarBotaoAgendeAgora } from '../core/enums/estabelecimento';
import { PermissoesProfissional } from '../core/enums/profissional';
import type { Estabelecimento } from '../core/establishment/estabelecimento.model';
import { EstabelecimentosService } from '../core/establishment/estabelecimentos.service';
import { ProfissionaisService } from '../core/establishment/profissionais.service';
import { PermissoesService } from '../core/identity/permissoes.service';
import { Memoizar } from '../core/utils/memoizar';
import { isNull } from '../core/utils/opcoes';
import type { RespostaInformativo } from '../scheduling/agendamento.model';
import type { Cadastro } from '../shell/account/cadastro.model';
import type { Avaliacao, AvaliacaoComProfissional } from './avaliacao.model';
import type { Cliente, OpcaoCliente } from './cliente.model';

/** The client files of the current establishment. */
@Injectable({ providedIn: 'root' })
export class ClientesService {
  private readonly bancoDados = inject(BancoDadosService);
  private readonly estabelecimentos = inject(EstabelecimentosService);
  private readonly permissoes = inject(PermissoesService);
  private readonly profissionais = inject(ProfissionaisService);

  private readonly clientes = new RecordService<Cliente>('clientes', {
    chave: 'usuario',
    imagens: ['foto'],
    manter: 'registros',
  });
  private readonly opcoes = new RecordService<ServerOptions<OpcaoCliente> & { particoes?: number }>(
    'opcoes',
  );
  private readonly avaliacoes = new RecordService<Avaliacao>('clientes/:cliente/avaliacoes', {
    manter: 'registros',
  });

  obterCliente(id: string | null | undefined): Observable<Cliente | null> {
    return this.clientes.obter(id);
  }

  /** All clients as choices. The server keeps them ready, a long list in several documents. */
  @Memoizar()
  obterOpcoesCliente(): Observable<OpcaoCliente[]> {
    const opcoes$ = this.opcoes.obter('clientes').pipe(
      switchMap((principal) => {
        const outras = Array.from(
          { length: Math.max((principal?.particoes ?? 1) - 1, 0) },
          (_, i) => this.opcoes.obter(`clientes-${i + 1}`),
        );
        return combineLatest([of(principal), ...outras]);
      }),
      map((documentos) => documentos.flatMap(parseServerOptions)),
    );
    return combineLatest([
      opcoes$,
      this.profissionais.possuiPermissao(PermissoesProfissional.clientesPodeVisualizarTelefone),
    ]).pipe(
      map(([opcoes, comTelefone]) => (comTelefone ? opcoes : opcoes.map(semTelefone))),
      shareReplay({ bufferSize: 1, refCount: true }),
    );
  }

  /** Whether the signed-in person may book: everybody, or only whom the establishment has allowed to. */
  @Memoizar()
  clientePodeAgendar({ mostrarBotaoAgendeAgora }: Estabelecimento): Observable<boolean> {
    if (
      (mostrarBotaoAgendeAgora || MostrarBotaoAgendeAgora.Todos) === MostrarBotaoAgendeAgora.Todos
    ) {
      return of(true);
    }
    return this.permissoes.idUsuario$.pipe(
      filter((id) => !!id),
      distinctUntilChanged(),
      switchMap((id) => this.obterCliente(id)),
      map((cliente) => !!cliente?.permiteAgendar),
    );
  }

  obterAvaliacaoCliente(
    cliente: string | null | undefined,
    avaliacao: string | null | undefined,
  ): Observable<Avaliacao | null> {
    return this.avaliacoes.de(cliente).obter(avaliacao);
  }

  /** The latest first. */
  @Memoizar()
  obterAvaliacoesCliente(
    cliente: string | null | undefined,
  ): Observable<AvaliacaoComProfissional[]> {
    return this.avaliacoes
      .de(cliente)
      .obterTodos(ordenar('dataAvaliacao', 'desc'))
      .pipe(
        map((avaliacoes) =>
          avaliacoes.map((avaliacao) => ({
            ...avaliacao,
            profissional$: this.profissionais.obterProfissional(avaliacao.profissional),
          })),
        ),
        shareReplay({ bufferSize: 1, refCount: true }),
      );
  }

  /**
   * Makes the signed-in person a client of the establishment, or renews the own file. What the staff filled in stays
   * where the profile has nothing to say, and so does the e-mail.
   */
  async cadastrarCliente(
    estabelecimento: string | null | undefined,
    perfil: Cadastro | null | undefined,
    cliente?: Cliente | null,
  ): Promise<unknown> {
    if (!estabelecimento || !perfil?.id) return null;
    const { id, nome, telefone, diaMesAniversario, anoNascimento, localizacao } = perfil;
    const mesmaFoto = !!perfil.foto?.url && cliente?.foto?.url === perfil.foto.url;
    const registro: Partial<Cliente> = {
      usuario: id,
      nome: nome?.trim() ?? '',
      foto: mesmaFoto ? cliente!.foto : perfil.foto,
      email: cliente?.email || perfil.email,
      ...{ telefone, diaMesAniversario, anoNascimento, localizacao },
      dataUltimoAcesso: this.bancoDados.dataServidor(),
    };
    const preenchidos = Object.entries(registro).filter(([, valor]) => valor);
    return this.clientes
      .em(estabelecimento)
      .salvar(Object.fromEntries(preenchidos), { silencioso: true });
  }

  /** Copies answers into the client's file, where the establishment bound their questions to fields of it. */
  async atualizarCamposCadastroClienteInformativos(
    id: string | null | undefined,
    respostas: readonly RespostaInformativo[] | null | undefined,
  ): Promise<void> {
    const dadas = (respostas ?? []).filter(({ valor }) => !isNull(valor));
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
}

function semTelefone(opcao: OpcaoCliente): OpcaoCliente {
  const { strTelefone: _, ...extras } = opcao.extras ?? {};
  return { ...opcao, extras };
}
