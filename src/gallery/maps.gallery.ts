/*
 * Shows the fields for an address and for a location, empty, filled, in parts and disabled, and
 * below them the read-only address in its full and simplified forms. The choice about the map
 * falls once, when the module is evaluated and before the component exists. It reads the query,
 * which ends at the "#", so the address has to be written as "?sem-mapa#maps" for the case without
 * a map.
 */
import { ChangeDetectionStrategy, Component } from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import type { Endereco, Localizacao } from '../app/core/location/endereco.model';
import { IMPORTS_FORMULARIO } from '../app/forms/imports-formulario';
import { GeoCampoEnderecoComponent } from '../app/media/maps/geo-campo-endereco/geo-campo-endereco.component';
import { GeoCampoLocalizacaoComponent } from '../app/media/maps/geo-campo-localizacao/geo-campo-localizacao.component';
import { GeoEnderecoComponent } from '../app/media/maps/geo-endereco/geo-endereco.component';
import { ValidadoresGeo } from '../app/media/maps/validadores-geo';
import { instalarGoogleMaps } from '../testing/google-maps';

// "?sem-mapa" shows what people see when the map cannot be loaded.
if (!location.search.includes('sem-mapa')) instalarGoogleMaps();

/**
 * One object serves two controls and both read-only addresses, so a change made in place would
 * show in all of them. South and west are negative in the coordinates.
 */
const CASA: Endereco = {
  endereco: 'Rua dos Andradas, 1234, Centro Histórico, Porto Alegre',
  pontoReferencia: 'Em frente à praça',
  localizacao: { latitude: -30.0297, longitude: -51.2312 },
};

/**
 * The first four fields use the same component: they differ in the starting value and state of
 * their control and, for "Parte por parte", in the attribute completo. The max-width needs
 * display: block, since a component's host element is inline by default and would ignore it.
 */
@Component({
  selector: 'app-maps-gallery',
  imports: [
    IMPORTS_FORMULARIO,
    GeoCampoEnderecoComponent,
    GeoCampoLocalizacaoComponent,
    GeoEnderecoComponent,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <form formFormulario [formGroup]="formulario">
      <form-linha rotulo="Seu Endereço">
        <geo-campo-endereco formControlName="novo" formCampoFormulario />
      </form-linha>
      <form-linha rotulo="Endereço com ponto">
        <geo-campo-endereco formControlName="casa" formCampoFormulario />
      </form-linha>
      <form-linha rotulo="Parte por parte">
        <geo-campo-endereco formControlName="partes" formCampoFormulario completo />
      </form-linha>
      <form-linha rotulo="Desabilitado">
        <geo-campo-endereco formControlName="fixo" formCampoFormulario />
      </form-linha>
      <form-linha rotulo="Localização">
        <geo-campo-localizacao formControlName="localizacao" formCampoFormulario />
      </form-linha>
      <button type="submit">Enviar</button>
    </form>
    <h2>Endereço</h2>
    <geo-endereco [endereco]="casa" />
    <h2>Simplificado</h2>
    <geo-endereco simplificado [endereco]="casa" />
  `,
  styles: `
    :host {
      display: block;
      max-width: var(--largura);
      margin: 0 auto;
    }
  `,
})
export class MapsGalleryComponent {
  /**
   * Makes the constant of the module readable by the template.
   */
  protected readonly casa = CASA;
  /**
   * Validators.required turns down null but accepts any address object, even one with blank texts,
   * so it is left to enderecoObrigatorio to judge what the object holds. Of the controls here novo
   * alone is given validators, while partes and localizacao may stay null. A disabled control
   * counts neither in the value nor in the validity of the group, so fixo cannot hold back the
   * form.
   */
  protected readonly formulario = new FormGroup({
    novo: new FormControl<Endereco | null>(null, [
      Validators.required,
      ValidadoresGeo.enderecoObrigatorio,
    ]),
    casa: new FormControl(CASA),
    partes: new FormControl<Endereco | null>(null),
    fixo: new FormControl({ value: CASA, disabled: true }),
    localizacao: new FormControl<Localizacao | null>(null),
  });
}
