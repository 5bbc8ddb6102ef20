import { inject, Injectable } from '@angular/core';
import {
  combineLatest,
  distinctUntilChanged,
  map,
  of,
  switchMap,
  timer,
  type Observable,
} from 'rxjs';
import { BancoDadosService } from '../core/data/banco-dados.service';
import { RecordService, type Editado } from '../core/data/record-service';
import { I18N } from '../core/tokens';
import { naZona } from '../core/time/zones';
import { compartilhar, distintos } from '../core/utils/fluxos';
import { Memoizar } from '../core/utils/memoizar';
import type { Opcao } from '../core/utils/opcao.model';
import {
  datasDoPedido,
  foraDoHorario,
  type DatasPedido,
  type OpcaoData,
} from './datas-entrega.rules';
import { OpcoesPublicadas } from './opcoes-publicadas';
import type { HorarioAtendimentoDia, HorarioAtendimentoRestaurante } from './restaurante.model';
import { RestaurantesService } from './restaurantes.service';

type Id = string | null | undefined;

const INTERVALO = 10_000;

/** When orders are taken, and for which dates. */
@Injectable({ providedIn: 'root' })
export class HorariosService {
  private readonly bancoDados = inject(BancoDadosService);
  private readonly i18n = inject(I18N);
  private readonly restaurantes = inject(RestaurantesService);
  private readonly datas = new OpcoesPublicadas<OpcaoData>('horarios');
  private readonly horarios = new RecordService<HorarioAtendimentoRestaurante>(
    'restaurante/horarios/atendimento',
  );
  private readonly dias = new RecordService<HorarioAtendimentoDia>('restaurante/horarios/data');

  obterHorariosAtendimento(): Observable<HorarioAtendimentoRestaurante[]> {
    return this.horarios.obterTodos();
  }

  obterHorarioAtendimento(id: Id): Observable<HorarioAtendimentoRestaurante | null> {
    return this.horarios.obter(id);
  }

  salvarHorarioAtendimento(horario: Editado<HorarioAtendimentoRestaurante>) {
    return this.horarios.salvar(horario);
  }

  excluirHorarioAtendimento(id: string): Promise<true | null> {
    return this.horarios.excluir(id);
  }

  /** The hours of single days, which hold over the weekly ones. */
  obterHorarioAtendimentoDia(): Observable<HorarioAtendimentoDia | null> {
    return this.dias.obter('atual');
  }

  /** @param mudar gets the days as they are stored: two people may change different ones at once */
  salvarHorarioAtendimentoDia(
    mudar: (guardado: HorarioAtendimentoDia | null) => HorarioAtendimentoDia,
  ): Promise<true | null> {
    return this.bancoDados.conferirEGravar<[HorarioAtendimentoDia]>(
      [this.dias.caminhoAtual('atual')!],
      ([guardado]) => [this.dias.paraSubstituir('atual', mudar(guardado))],
    );
  }

  excluirHorarioAtendimentoDia(): Promise<true | null> {
    return this.dias.excluir('atual');
  }

  /** The dates for which orders are taken; null when the establishment keeps none. */
  @Memoizar()
  obterTodosHorarios(): Observable<OpcaoData[] | null> {
    return this.datas.obterTodas().pipe(
      map((opcoes) => (opcoes.length ? opcoes : null)),
      compartilhar(),
    );
  }

  /** By the clock at the establishment. */
  @Memoizar()
  verificarSeEstaForaHorarioAtendimento(): Observable<boolean> {
    return combineLatest([this.obterTodosHorarios(), timer(0, INTERVALO)]).pipe(
      map(([datas]) => foraDoHorario(this.agora(), datas ?? [])),
      distinctUntilChanged(),
      compartilhar(),
    );
  }

  /** An establishment without a notice for those hours takes orders at any time. */
  foraHorarioPedidos(): Observable<boolean> {
    return this.restaurantes.obterConfiguracoes().pipe(
      map((config) => !!config?.msgForaHorarioAtendimento),
      distinctUntilChanged(),
      switchMap((comAviso) =>
        comAviso ? this.verificarSeEstaForaHorarioAtendimento() : of(false),
      ),
    );
  }

  /** @param categorias of the menu, those of the order's items */
  buscarOpcoesDataEntrega(
    categorias: Opcao<string>[] | null | undefined,
    formaRetirada: Id,
    teleEntrega: Id,
  ): Observable<DatasPedido | null> {
    if (!categorias?.length) return of(null);
    // Times pass while somebody looks at them.
    return combineLatest([this.obterTodosHorarios(), timer(0, INTERVALO)]).pipe(
      map(
        ([datas]) =>
          datas && datasDoPedido(this.agora(), datas, categorias, formaRetirada, teleEntrega),
      ),
      distintos(),
    );
  }

  private agora(): Date {
    return naZona(this.i18n.obterHorarioAtual(), this.i18n.TIMEZONE);
  }
}
