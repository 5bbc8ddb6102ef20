import { computed, inject, Injectable, signal } from '@angular/core';
import { takeUntilDestroyed, toObservable, toSignal } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { combineLatest, filter, map, pairwise, switchMap } from 'rxjs';
import { FormatarDados } from '../../core/format/formatar-dados';
import { PermissoesService } from '../../core/identity/permissoes.service';
import { HojeService } from '../../core/time/hoje.service';
import { I18N } from '../../core/tokens';
import { iguais } from '../../core/utils/diff-objetos';
import { mudanca } from '../../core/utils/mudanca';
import type { Opcao } from '../../core/utils/opcao.model';
import { escolha, valoresGravados } from '../../forms/escolha';
import { AreasService } from '../../restaurant/areas.service';
import { RestaurantesService } from '../../restaurant/restaurantes.service';
import { segueHoje, telaPorArea, type FiltroGestao } from './filtro-gestao.rules';

/** The evening before is still being worked on in the small hours, also on a screen that was loaded anew. */
const NOITE = 5 * 60 * 60_000;

/** The day, view and area that somebody looks at, out of those that are open to this person. */
@Injectable()
export class FormularioGestao {
  private readonly areas = inject(AreasService);
  private readonly formatar = inject(FormatarDados);
  private readonly permissoes = inject(PermissoesService);
  private readonly restaurantes = inject(RestaurantesService);

  private readonly agora = inject(I18N).obterHorarioAtual();
  private readonly hoje = this.dia(this.agora);
  private readonly vespera = this.dia(new Date(this.agora.getTime() - NOITE));

  readonly grupo = new FormGroup({
    data: new FormControl<string | null>(this.hoje, Validators.required),
    tela: escolha<string>('painel', Validators.required),
    area: escolha<string>(),
  });
  private readonly valores = toSignal(
    mudanca(this.grupo, true).pipe(
      map(() => valoresGravados(this.grupo) as Pick<FiltroGestao, 'data' | 'tela' | 'area'>),
    ),
  );
  private readonly anterior = signal(this.vespera === this.hoje ? null : this.vespera);

  readonly telas = toSignal(this.restaurantes.obterOpcoesTelasGestaoPedidos());
  private readonly config = toSignal(this.restaurantes.obterConfiguracoes());
  /** An administrator works in all of them. */
  private readonly minhasAreas = toSignal(
    combineLatest([
      this.permissoes.possuiPermissaoEstabelecimento(true),
      this.permissoes.idUsuario$,
    ]).pipe(
      switchMap(([administrador, usuario]) =>
        this.areas.obterOpcoesArea(administrador ? null : usuario),
      ),
    ),
  );

  private readonly tela = computed(() => escolhida(this.telas(), this.valores()?.tela));
  /** None where all are shown together; null until they are known. */
  readonly opcoesArea = computed(() => {
    const config = this.config();
    if (config === undefined) return null;
    return telaPorArea(this.tela(), !!config?.separarPainelAreas)
      ? (this.minhasAreas() ?? null)
      : [];
  });
  /** Nothing until it is known what the person may see. The segments follow its first choices a moment later. */
  readonly filtro = computed(
    (): FiltroGestao | null => {
      const [valores, opcoesArea] = [this.valores(), this.opcoesArea()];
      if (!valores || !opcoesArea) return null;
      return {
        data: valores.data,
        anterior: this.anterior(),
        tela: this.tela(),
        area: escolhida(opcoesArea, valores.area),
      };
    },
    { equal: iguais },
  );

  constructor() {
    // For the cards, whose menus offer what can be printed.
    this.restaurantes.obterConfigImpressao().pipe(takeUntilDestroyed()).subscribe();
    const { data, area } = this.grupo.controls;
    inject(HojeService)
      .hoje$.pipe(pairwise(), takeUntilDestroyed())
      .subscribe(([antes, hoje]) => {
        if (!segueHoje(data.value, antes, hoje)) return;
        data.setValue(hoje);
        this.anterior.set(antes);
      });
    data.valueChanges.pipe(takeUntilDestroyed()).subscribe(() => this.anterior.set(null));
    toObservable(this.opcoesArea)
      .pipe(
        filter((opcoes) => opcoes?.length === 0),
        takeUntilDestroyed(),
      )
      .subscribe(() => area.setValue(null));
  }

  private dia(momento: Date): string {
    return this.formatar.formatarData(momento, 'yyyy-MM-dd');
  }

  /** Stays at the cash desk, which takes payments by itself. False for who may open neither. */
  irParaPagamento(): boolean {
    if (this.tela() === 'caixa') return true;
    const tela = ['pagamento', 'caixa']
      .map((uma) => this.telas()?.find(({ valor }) => valor === uma))
      .find(Boolean);
    if (tela) this.grupo.controls.tela.setValue(tela);
    return !!tela;
  }
}

/** What is not on offer gives way to the first that is. */
const escolhida = (
  opcoes: readonly Opcao[] | null | undefined,
  valor: string | null | undefined,
): string | null =>
  ((opcoes?.find((opcao) => opcao.valor === valor) ?? opcoes?.[0])?.valor as string) ?? null;
