import { inject, Injectable } from '@angular/core';
import { concat, firstValueFrom, map, of, switchMap, take, type Observable } from 'rxjs';
import { BancoDadosService } from '../core/data/banco-dados.service';
import { aguardaServidor } from '../core/data/firestore.service';
import { limitar, ordenar } from '../core/data/query';
import { RecordService } from '../core/data/record-service';
import { EstabelecimentosService } from '../core/establishment/estabelecimentos.service';
import { ProfissionaisService } from '../core/establishment/profissionais.service';
import { PermissoesService } from '../core/identity/permissoes.service';
import { compartilhar } from '../core/utils/fluxos';
import { Memoizar } from '../core/utils/memoizar';
import type { Opcao } from '../core/utils/opcao.model';
import type { Cliente } from './cliente.model';
import {
  compararMensagens,
  ehDoEstabelecimento,
  statusMensagem,
  type NovaMensagem,
} from './conversa.rules';
import type { Mensagem, MensagemChat } from './mensagem.model';

type Id = string | null | undefined;

const LIMITE_CONVERSA = 30;
const PRIMEIRAS_CONVERSAS = 30;

/** The chat between the current establishment and each of its clients. Screens reach it through `ClientesService`. */
@Injectable({ providedIn: 'root' })
export class MensagensService {
  private readonly bancoDados = inject(BancoDadosService);
  private readonly permissoes = inject(PermissoesService);
  private readonly profissionais = inject(ProfissionaisService);
  private readonly estabelecimentos = inject(EstabelecimentosService);

  private readonly clientes = new RecordService<Cliente>('clientes', { chave: 'usuario' });
  private readonly mensagens = new RecordService<Mensagem>('clientes/:cliente/mensagens');

  /** The clients who have one, the latest first: only their files have the time of a last message. */
  obterConversasClientes(): Observable<Cliente[]> {
    return this.conversas$;
  }
  /** Thousands take their time: the first ones are asked for, and shown, ahead of them. */
  private readonly conversas$ = concat(
    this.clientes
      .obterTodos(ordenar('dataUltimaMensagem', 'desc'), limitar(PRIMEIRAS_CONVERSAS))
      .pipe(take(1)),
    this.clientes.obterTodos(ordenar('dataUltimaMensagem', 'desc')),
  );

  /** The latest ones, the newest at the end. */
  @Memoizar()
  obterMensagensCliente(cliente: Id): Observable<MensagemChat[] | null> {
    if (!cliente) return of(null);
    return this.mensagens
      .de(cliente)
      .obterTodos(ordenar('dataCadastro', 'desc'), limitar(LIMITE_CONVERSA))
      .pipe(
        map((mensagens) =>
          mensagens
            .map((mensagem) => ({
              ...mensagem,
              status: statusMensagem(mensagem, aguardaServidor(mensagem)),
              usuario$: this.obterRemetente(mensagem, cliente),
            }))
            // The database client would put two that wait within one second in any order.
            .sort(compararMensagens),
        ),
        compartilhar(),
      );
  }

  adicionarMensagemCliente(cliente: string, mensagem: NovaMensagem) {
    const id = this.bancoDados.gerarNovoId();
    return this.mensagens.de(cliente).substituir(id, {
      ...mensagem,
      id,
      dataCadastro: this.bancoDados.dataServidor(),
      dataVisualizacao: null,
    });
  }

  /** Rejects when the server could not; they stay unread then. */
  async setarVisualizacaoMensagens(cliente: string, mensagens: string[]): Promise<unknown> {
    const estabelecimento = await firstValueFrom(this.permissoes.estabelecimento$);
    return firstValueFrom(
      this.bancoDados.executarFuncao('setarVisualizacaoMensagens', {
        estabelecimento,
        cliente,
        mensagens,
      }),
    );
  }

  private obterRemetente(mensagem: Mensagem, cliente: string): Observable<Opcao | null> {
    return ehDoEstabelecimento(mensagem, cliente)
      ? this.obterDaEquipe(mensagem.usuario)
      : this.obterCliente(cliente);
  }

  /** Who only administrates, or has left, speaks for the house. */
  @Memoizar()
  private obterDaEquipe(usuario: string): Observable<Opcao | null> {
    return this.profissionais
      .obterOpcaoProfissional(usuario)
      .pipe(switchMap((profissional) => (profissional ? of(profissional) : this.casa$)));
  }
  private readonly casa$ = this.permissoes.estabelecimento$.pipe(
    switchMap((id) => this.estabelecimentos.obterEstabelecimento(id)),
    map(
      (casa) => casa && { valor: casa.id, label: casa.nome, avatar: casa.icone ?? casa.logomarca },
    ),
  );

  @Memoizar()
  private obterCliente(id: string): Observable<Opcao | null> {
    return this.clientes
      .obter(id)
      .pipe(
        map((cliente) => cliente && { valor: id, label: cliente.nome ?? '', avatar: cliente.foto }),
      );
  }
}
