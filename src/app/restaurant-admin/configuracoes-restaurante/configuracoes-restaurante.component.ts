/*
 * Edits the order settings described in CAMPOS_PEDIDOS, drawing one row per entry. The same list
 * feeds the form and the template, so a setting added there appears here without further code.
 * `dados$` loads the stored settings, brings the options for `informativos` and keeps one rule
 * between two fields running while the template is subscribed.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { tap } from 'rxjs';
import { EstabelecimentosService } from '../../core/establishment/estabelecimentos.service';
import { mudanca } from '../../core/utils/mudanca';
import { IMPORTS_EDICAO } from '../../forms/imports-formulario';
import { exigir } from '../../forms/regras-campos';
import { TelaEdicao } from '../../forms/tela-edicao';
import type { ConfigPedidos } from '../../restaurant/config-pedidos.model';
import { RestaurantesService } from '../../restaurant/restaurantes.service';
import { formularioConfig } from '../widgets/campo-config';
import { LinhaConfigComponent } from '../widgets/linha-config.component';
import { CAMPOS_PEDIDOS } from './campos-pedidos';

/** How the establishment takes and shows orders. */
@Component({
  selector: 'app-configuracoes',
  imports: [IMPORTS_EDICAO, LinhaConfigComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <form-tela
      titulo="Configurações"
      [formGroup]="formulario"
      [carregando]="carregando()"
      (formSubmit)="salvar()"
    >
      @if (dados$ | async; as dados) {
        @for (campo of campos; track campo.campo) {
          @if (campo.campo !== 'informativos') {
            <app-linha-config [campo]="campo" />
          } @else if (dados.informativos?.length) {
            <app-linha-config
              [campo]="campo"
              [labelsExtras]="['tipo']"
              [opcoes]="dados.informativos"
            />
          }
        }
      }
    </form-tela>
  `,
})
export class ConfiguracoesRestauranteComponent extends TelaEdicao<ConfigPedidos> {
  private readonly restaurantes = inject(RestaurantesService);

  protected readonly campos = CAMPOS_PEDIDOS;
  /**
   * Has to stand above `dados$`, whose initializer already looks up controls in it.
   */
  readonly formulario = formularioConfig(CAMPOS_PEDIDOS);

  /**
   * The template never reads `foraDoHorario`; it is part of the object so that the async pipe
   * subscribes to it and its `tap` runs. With blocking on, the out-of-hours message becomes
   * required; with false or null it is optional again. The `!` after each `get` relies on both
   * names existing in CAMPOS_PEDIDOS.
   */
  protected readonly dados$ = this.formUtils.combineLatestObj({
    config: this.lerDoEstabelecimento(() => this.restaurantes.obterConfiguracoes()),
    informativos: inject(EstabelecimentosService).obterOpcoesInformativosServicos(
      this.estabelecimento,
    ),
    // Who is turned away must be told why.
    foraDoHorario: mudanca<boolean | null>(
      this.formulario.get('bloquearPedidosForaHorarioAtendimento')!,
      true,
      true,
    ).pipe(
      tap((bloqueia) => exigir(this.formulario.get('msgForaHorarioAtendimento')!, !!bloqueia)),
    ),
  });

  protected salvar() {
    return this.salvarRegistro((config) => this.restaurantes.salvarConfiguracoes(config));
  }
}
