import { inject, Injectable } from '@angular/core';
import {
  combineLatest,
  defer,
  distinctUntilChanged,
  firstValueFrom,
  of,
  startWith,
  switchMap,
  tap,
  type Observable,
} from 'rxjs';
import { PermissoesService } from '../identity/permissoes.service';
import { iguais } from '../utils/diff-objetos';
import { BancoDadosService } from './banco-dados.service';

export interface OpcoesConsulta {
  /** What follows the establishment's id in the path. */
  parametros?: (string | null | undefined)[];
  /** With it the request is a POST, else a GET. */
  body?: object;
  /** In place of the calling screen's establishment. */
  estabelecimento$?: Observable<string | null | undefined>;
  /** A failure ends the stream with the server's message, for screens that say so. Else it is null. */
  lancarErro?: boolean;
  /** What the same person was answered last comes first, for what seldom changes and a screen waits for. */
  comAnterior?: boolean;
}

/** The server about one establishment: its REST API, for who is signed in, and its functions. */
@Injectable({ providedIn: 'root' })
export class ApiEstabelecimentoService {
  private readonly bancoDados = inject(BancoDadosService);
  private readonly permissoes = inject(PermissoesService);
  private readonly anteriores = new Map<string, unknown>();

  /**
   * Asks again when the establishment or the person changes; then the request under way is dropped. Null after a
   * failure, and while an establishment, a sign-in or a parameter is missing.
   */
  consultar<T>(caminho: string, opcoes: OpcoesConsulta = {}): Observable<T | null> {
    const { parametros = [], body, lancarErro, comAnterior } = opcoes;
    const estabelecimento$ = opcoes.estabelecimento$ ?? this.permissoes.obterEstabelecimentoTela();
    return defer(() => {
      let respondida = false;
      return combineLatest([estabelecimento$, this.permissoes.usuario$]).pipe(
        // A renewed token is no reason to take away what somebody is reading or has marked.
        distinctUntilChanged(
          ([e, antes], [outro, agora]) =>
            e === outro && antes?.id === agora?.id && (respondida || antes?.token === agora?.token),
        ),
        switchMap(([estabelecimento, usuario]) => {
          respondida = false;
          const partes = [estabelecimento, ...parametros, usuario?.token].filter(
            (parte) => !!parte,
          );
          if (partes.length !== parametros.length + 2) return of(null);
          const resposta$ = this.bancoDados
            .consultarApi<T>(
              [caminho, ...partes.map((parte) => encodeURIComponent(parte!))].join('/'),
              body,
              lancarErro,
            )
            .pipe(tap((resposta) => (respondida = resposta !== null)));
          const pergunta = [caminho, estabelecimento, ...parametros, usuario!.id].join('/');
          return comAnterior ? this.depoisDaAnterior(pergunta, resposta$) : resposta$;
        }),
      );
    });
  }

  /** As `consultar`, with null at once: what a screen shows while it loads. */
  carregar<T>(caminho: string, opcoes?: OpcoesConsulta): Observable<T | null> {
    return this.consultar<T>(caminho, opcoes).pipe(startWith<T | null>(null));
  }

  /** Calls a server function about the establishment of the moment. Rejects with the server's reason. */
  async executar(funcao: string, params: object): Promise<unknown> {
    const e = await firstValueFrom(this.permissoes.estabelecimento$);
    return firstValueFrom(this.bancoDados.executarFuncao(funcao, { e, ...params }));
  }

  private depoisDaAnterior<T>(
    pergunta: string,
    resposta$: Observable<T | null>,
  ): Observable<T | null> {
    const anterior = this.anteriores.get(pergunta) as T | undefined;
    const nova$ = resposta$.pipe(tap((resposta) => this.anteriores.set(pergunta, resposta)));
    return anterior
      ? nova$.pipe(startWith(anterior), distinctUntilChanged<T | null>(iguais))
      : nova$;
  }
}
