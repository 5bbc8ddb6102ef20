import { inject, Injector } from '@angular/core';
import { Store } from '@ngxs/store';
import type { Timestamp } from 'firebase/firestore';
import { firstValueFrom, map, type Observable, of, switchMap } from 'rxjs';
import type { Arquivo } from '../files/arquivo.model';
import type { Imagem } from '../files/imagem.model';
import { ImagensService } from '../files/imagens.service';
import { ESTABELECIMENTO_SELECTOR } from '../tokens';
import { compartilhar } from '../utils/fluxos';
import { Memoizar } from '../utils/memoizar';
import type { Opcao } from '../utils/opcao.model';
import { BancoDadosService, type Gravado, type OpcoesGravacao } from './banco-dados.service';
import type { PassoConsulta } from './query';
import type { Escrita } from './writes';

/** What is special about one kind of record. */
export interface RecordConfig<T> {
  /** Field that holds the document's id; `id` unless given. */
  chave?: keyof T & string;
  /** Conditions of every list. */
  filtro?: PassoConsulta[];
  ordem?: (a: T, b: T) => number;
  /** How a record is offered as a choice. */
  opcao?: (registro: T) => Opcao;
  /**
   * For documents that hold a list each, or are replaced as a whole: what this device has never read is waited for,
   * instead of counting as none.
   */
  aguardar?: boolean;
  /** Fields with a picture, which is stored along with the record. */
  imagens?: (keyof T & string)[];
}

/** A record as forms give it: only some fields, moments as dates, and pictures that are not stored yet. */
export type Editado<T> = {
  [K in keyof T]?: NonNullable<T[K]> extends Imagem
    ? Imagem | Arquivo | null
    : T[K] | (Timestamp extends NonNullable<T[K]> ? Date : never);
};

/**
 * Reads and keeps one kind of record. A domain service declares one for each kind:
 *
 *     private readonly mesas = new RecordService<Mesa>('restaurante/mesas/todas', { ordem: compararPor('nome') });
 *
 * The collection lies below the current establishment, whose changes every read follows, unless it begins with "/".
 * Equal reads share one stream, which closes a minute after its last reader.
 */
export class RecordService<T extends object> {
  constructor(
    private readonly colecao: string | null,
    private readonly config: RecordConfig<T> = {},
    private readonly contexto = injetarContexto(),
  ) {}

  /** The same kind of record in a given establishment. Without an id there are none. */
  @Memoizar()
  em(estabelecimento: string | null | undefined): RecordService<T> {
    return new RecordService(this.colecao, this.config, {
      ...this.contexto,
      estabelecimento$: of(estabelecimento ?? null),
      estabelecimentoAtual: () => estabelecimento ?? null,
    });
  }

  /** Fills the place of the owning record: "pets/:pet/vacinas" `.de(pet)`. Without an id there are none. */
  @Memoizar()
  de(dono: string | null | undefined): RecordService<T> {
    const colecao = ehId(dono) ? (this.colecao?.replace(/:\w+/, () => dono) ?? null) : null;
    return new RecordService(colecao, this.config, this.contexto);
  }

  @Memoizar()
  obterTodos(...passos: PassoConsulta[]): Observable<T[]> {
    const { filtro = [], ordem } = this.config;
    return this.caminho$.pipe(
      switchMap((caminho) =>
        this.contexto.bancoDados.obterDocs<T>(caminho, [...filtro, ...passos]),
      ),
      map((registros) => (ordem ? [...(registros ?? [])].sort(ordem) : (registros ?? []))),
      compartilhar(),
    );
  }

  /** The list as the server has it at this moment. Without a connection it never comes. */
  async lerNoServidor(...passos: PassoConsulta[]): Promise<T[]> {
    const caminho = this.montarCaminho(this.contexto.estabelecimentoAtual());
    const filtro = [...(this.config.filtro ?? []), ...passos];
    return (
      (await firstValueFrom(this.contexto.bancoDados.obterDocs<T>(caminho, filtro, false))) ?? []
    );
  }

  @Memoizar()
  obterOpcoes(...passos: PassoConsulta[]): Observable<Opcao[]> {
    const { opcao } = this.config;
    return this.obterTodos(...passos).pipe(
      map((registros) => (opcao ? registros.map(opcao) : [])),
      compartilhar(),
    );
  }

  /** Null while the record does not exist, and without an id. */
  @Memoizar()
  obter(id: string | null | undefined): Observable<T | null> {
    return this.caminho$.pipe(
      switchMap((caminho) => {
        const { aguardar } = this.config;
        return this.contexto.bancoDados.obterDoc<T>(caminhoDoc(caminho, id), true, aguardar);
      }),
      compartilhar(),
    );
  }

  /** Whether the record is kept from who is signed in, for whom `obter` never answers. */
  negado(id: string | null | undefined): Observable<boolean> {
    return this.caminho$.pipe(
      switchMap((caminho) => this.contexto.bancoDados.leituraNegada(caminhoDoc(caminho, id))),
    );
  }

  /**
   * Writes the given fields, under a new id when the record has none. Edit screens name every record by `id`, whatever
   * its own field is called. Resolves with what was written, or with null when it was not saved.
   */
  salvar(registro: Editado<T>, opcoes?: OpcoesGravacao): Promise<Gravado<Editado<T>> | null> {
    const { bancoDados } = this.contexto;
    const chave = this.config.chave ?? 'id';
    const { id: daTela, ...campos } = registro as Editado<T> & Record<string, string>;
    const id = campos[chave] || daTela || bancoDados.gerarNovoId();
    return this.gravar(id, async (caminho) => {
      const gravado = await this.guardarImagens(caminho, campos as Editado<T>);
      return bancoDados.setarAtualizarValor(caminho, { ...gravado, [chave]: id }, opcoes);
    });
  }

  /** The given fields of a document that is known by its name alone, such as settings: it holds no id. */
  salvarEm(nome: string, campos: Editado<T>): Promise<Gravado<Editado<T>> | null> {
    const { id: _, ...semId } = campos as Editado<T> & { id?: string };
    return this.gravar(nome, async (caminho) =>
      this.contexto.bancoDados.setarAtualizarValor(
        caminho,
        await this.guardarImagens(caminho, semId as Editado<T>),
      ),
    );
  }

  /** Replaces the whole record: what is not given is gone, also what somebody else has just written. */
  substituir(
    id: string,
    registro: Editado<T>,
    opcoes?: OpcoesGravacao,
  ): Promise<Gravado<Editado<T>> | null> {
    return this.gravar(id, async (caminho) => {
      const gravado = await this.guardarImagens(caminho, registro);
      return this.contexto.bancoDados.setarValor(caminho, gravado, opcoes);
    });
  }

  /** Changes fields of an existing record; `{ ativo: false }` takes it out of use. */
  atualizar(id: string, campos: Editado<T>): Promise<Gravado<Editado<T>> | null> {
    return this.gravar(id, (caminho) => this.contexto.bancoDados.atualizarValor(caminho, campos));
  }

  excluir(id: string | null | undefined): Promise<true | null> {
    return this.gravar(id, (caminho) => this.contexto.bancoDados.removerValor(caminho));
  }

  /**
   * The same four as writes for `gravarTudo` and `conferirEGravar` of `BancoDadosService`, which take several records,
   * also of several kinds. Pictures must be stored already.
   */
  paraSalvar(id: string, registro: Editado<T>): Escrita {
    const valor = { ...registro, [this.config.chave ?? 'id']: id };
    return { operacao: 'setarAtualizar', caminho: this.caminhoAtual(id), valor };
  }

  paraSubstituir(id: string, registro: T): Escrita {
    return { operacao: 'setar', caminho: this.caminhoAtual(id), valor: registro };
  }

  paraAtualizar(id: string, campos: Editado<T>): Escrita {
    return { operacao: 'atualizar', caminho: this.caminhoAtual(id), valor: campos };
  }

  paraExcluir(id: string): Escrita {
    return { operacao: 'excluir', caminho: this.caminhoAtual(id) };
  }

  /** Where the record is stored at this moment; null without an establishment. */
  caminhoAtual(id: string | null | undefined): string | null {
    return caminhoDoc(this.montarCaminho(this.contexto.estabelecimentoAtual()), id);
  }

  /** Path of the collection as it is now; null while there is nothing to read. */
  private get caminho$(): Observable<string | null> {
    const { colecao } = this;
    return !colecao || colecao.startsWith('/')
      ? of(colecao)
      : this.contexto.estabelecimento$.pipe(map((id) => this.montarCaminho(id)));
  }

  private montarCaminho(estabelecimento: string | null | undefined): string | null {
    const { colecao } = this;
    if (!colecao || colecao.startsWith('/')) return colecao;
    return ehId(estabelecimento) ? `/estabelecimentos/${estabelecimento}/${colecao}` : null;
  }

  private async gravar<R>(
    id: string | null | undefined,
    escrever: (caminho: string) => Promise<R | null>,
  ): Promise<R | null> {
    const caminho = this.caminhoAtual(id);
    return caminho ? escrever(caminho) : null;
  }

  private async guardarImagens(caminho: string, registro: Editado<T>): Promise<Editado<T>> {
    const gravado: Record<string, unknown> = { ...registro };
    for (const campo of this.config.imagens ?? []) {
      // A picture that was not given stays as it is stored.
      if (campo in gravado) {
        gravado[campo] = await this.contexto.injector
          .get(ImagensService)
          .salvarImagem(caminho, gravado[campo] as Imagem | Arquivo | null);
      }
    }
    return gravado as Editado<T>;
  }
}

function injetarContexto() {
  const store = inject(Store);
  const estabelecimento = inject(ESTABELECIMENTO_SELECTOR);
  return {
    bancoDados: inject(BancoDadosService),
    injector: inject(Injector),
    estabelecimento$: store.select(estabelecimento),
    estabelecimentoAtual: () => store.selectSnapshot(estabelecimento),
  };
}

/** Ids also come out of addresses that anybody can type: one with a "/" would lead to another document. */
function ehId(id: string | null | undefined): id is string {
  return !!id && !id.includes('/');
}

function caminhoDoc(colecao: string | null, id: string | null | undefined): string | null {
  return colecao && ehId(id) ? `${colecao}/${id}` : null;
}
