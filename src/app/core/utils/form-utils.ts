import { inject, Injectable } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import { Store } from '@ngxs/store';
import { combineLatest, filter, map, startWith, type Observable } from 'rxjs';
import { decodificarCaminho } from '../navigation/navegacao.rules';
import { NavegacaoState } from '../navigation/navegacao.state';
import { FN_REPORTAR_ERROS } from '../tokens';
import { combineLatestObj, type Fontes, type ValoresDe } from './combine-latest-obj';
import { juntarDiaMesAno, separarDiaMesAno } from './dia-mes-ano';
import { diffObjetos } from './diff-objetos';
import { mudanca } from './mudanca';
import {
  converterOptionsParaValor,
  converterOptionValor,
  isNull,
  isOp,
  obterLabelExtra,
  obterTodasOpcoes,
} from './opcoes';

/** What screens and form controls share. All but the view model are plain functions, for use without injection too. */
@Injectable({ providedIn: 'root' })
export class FormUtils {
  private readonly store = inject(Store);
  private readonly router = inject(Router);
  private readonly reportarErro = inject(FN_REPORTAR_ERROS, { optional: true });

  readonly isNull = isNull;
  readonly isOp = isOp;
  readonly converterOptionValor = converterOptionValor;
  readonly converterOptionsParaValor = converterOptionsParaValor;
  readonly diffObjetos = diffObjetos;
  readonly mudanca = mudanca;
  readonly obterTodasOpcoes = obterTodasOpcoes;
  readonly obterLabelExtra = obterLabelExtra;
  readonly separarDiaMesAno = separarDiaMesAno;
  readonly juntarDiaMesAno = juntarDiaMesAno;

  /**
   * The view model of the current screen: the latest values of named streams in one record, null under each key
   * until its stream delivers. Call it while the screen is created.
   *
   * @param somenteTelaAtiva let the streams go once the screen has been left for good
   * @param pausa one value for each burst of deliveries, this many milliseconds after the last of them
   */
  combineLatestObj<T extends Fontes>(
    fontes: T,
    somenteTelaAtiva = true,
    pausa = 200,
  ): Observable<ValoresDe<T>> {
    const url = this.store.selectSnapshot(NavegacaoState.telaAtual);
    return combineLatestObj(fontes, {
      pausa,
      telaViva$: somenteTelaAtiva ? this.telaViva(url) : undefined,
      aoFalhar: (erro, falha) => {
        console.error('combineLatestObj', falha.key, erro);
        this.reportarErro?.(erro, { ...falha, url });
      },
    });
  }

  /**
   * The history names the next screen before the router moves. While a question holds the move, or when it is
   * refused, the router still shows this one, and its form must keep what was typed.
   */
  private telaViva(caminho: string): Observable<boolean> {
    const mostrada$ = this.router.events.pipe(
      filter((evento) => evento instanceof NavigationEnd),
      startWith(null),
      map(() => decodificarCaminho(this.router.url) === caminho),
    );
    return combineLatest([this.store.select(NavegacaoState.historico), mostrada$]).pipe(
      map(([historico, mostrada]) => mostrada || historico.includes(caminho)),
    );
  }
}
