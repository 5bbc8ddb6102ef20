/*
 * Edits the print settings: the fixed fields described in CAMPOS_IMPRESSAO and, beside them, a
 * printer name for each area. The areas are known only after they are read, so their rows live in
 * a FormArray that the constructor attaches and `dados$` rebuilds when areas or settings arrive.
 * The stored printer names reach the form through that rebuild alone, which is why
 * `paraFormulario` drops them.
 */
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { FormArray, FormControl, FormGroup, Validators } from '@angular/forms';
import { combineLatest, tap } from 'rxjs';
import { AMBIENTE } from '../../core/tokens';
import type { Opcao } from '../../core/utils/opcao.model';
import { IMPORTS_EDICAO } from '../../forms/imports-formulario';
import { TelaEdicao } from '../../forms/tela-edicao';
import { AreasService } from '../../restaurant/areas.service';
import type { ConfigImpressao } from '../../restaurant/impressao-pedido.model';
import { RestaurantesService } from '../../restaurant/restaurantes.service';
import { formularioConfig } from '../widgets/campo-config';
import { LinhaConfigComponent } from '../widgets/linha-config.component';
import { CAMPOS_IMPRESSAO } from './campos-impressao';

/**
 * One row: `valor` holds the id of the area, `label` the name typed for its printer.
 */
type CampoImpressora = FormGroup<{ valor: FormControl<string>; label: FormControl<string> }>;

/** How orders are printed, and on which printer of which area. */
@Component({
  selector: 'app-config-impressao',
  imports: [IMPORTS_EDICAO, LinhaConfigComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './config-impressao.component.html',
  styles: `
    .arquivos {
      display: flex;
      flex-wrap: wrap;
      gap: 8px;
    }
  `,
})
export class ConfigImpressaoComponent extends TelaEdicao<ConfigImpressao> {
  private readonly api = inject(AMBIENTE).api;
  private readonly restaurantes = inject(RestaurantesService);

  protected readonly campos = CAMPOS_IMPRESSAO;
  readonly formulario = formularioConfig(CAMPOS_IMPRESSAO);
  /** A name for each area, in their order, whatever is stored. */
  protected readonly impressoras = Object.assign(new FormArray<CampoImpressora>([]), {
    guarda: 'opcoes' as const,
  });
  /**
   * Null until the first rows are built. It is set after them, so a list found here already has
   * its controls.
   */
  protected readonly areas = signal<Opcao[] | null>(null);

  /**
   * `combineLatest` holds the rows back until the settings have arrived too, since the stored
   * names are copied into them.
   */
  protected readonly dados$ = this.formUtils.combineLatestObj({
    config: combineLatest([
      inject(AreasService).obterOpcoesArea(),
      this.lerDoEstabelecimento(() => this.restaurantes.obterConfigImpressao()),
    ]).pipe(tap(([areas]) => this.criarCamposImpressoras(areas))),
  });

  /**
   * Once attached, the rows count towards the validity of the whole form: one area without a
   * printer name makes it invalid.
   */
  constructor() {
    super();
    this.formulario.addControl('impressoras', this.impressoras);
  }

  /**
   * A FormArray is filled by position, while the stored list may differ from the current areas in
   * length and order.
   */
  protected override paraFormulario({ impressoras: _, ...config }: ConfigImpressao): object {
    return config;
  }

  protected salvar() {
    return this.salvarRegistro((config) => this.restaurantes.salvarConfigImpressao(config));
  }

  /** For the print agent: what it has to know of all areas, or of one. */
  protected arquivo(area: unknown = ''): string {
    return `${this.api}/pedidos/config/impressao/${this.estabelecimento}/${area}`;
  }

  /** Names that somebody is typing stay. */
  private criarCamposImpressoras(areas: Opcao[]): void {
    // Leaving here also keeps the old `areas`, so list and rows still match.
    if (this.impressoras.dirty) return;
    const guardadas = new Map(
      this.guardado()?.impressoras?.map(({ valor, label }) => [valor, label]),
    );
    // Names are matched by area id, not by position: with 'Bar' stored for 'a2' and areas 'a1' and
    // 'a2', the labels become '' and 'Bar'. Names stored for areas that no longer exist drop out.
    const novas = areas.map(({ valor }) => {
      const id = valor as string;
      return new FormGroup({
        valor: new FormControl(id, { nonNullable: true }),
        label: new FormControl(guardadas.get(id) ?? '', {
          nonNullable: true,
          validators: Validators.required,
        }),
      });
    });
    // Clearing and pushing stay silent so that listeners get one event from
    // `updateValueAndValidity`, with the full set of rows, rather than one for each step.
    this.impressoras.clear({ emitEvent: false });
    novas.forEach((impressora) => this.impressoras.push(impressora, { emitEvent: false }));
    this.impressoras.updateValueAndValidity();
    this.areas.set(areas);
  }
}
