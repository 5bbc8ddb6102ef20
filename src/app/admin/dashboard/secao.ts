/*
 * Gives each section its input, the establishment id and the start of its links, and gathers the
 * imports their templates share. All follows from dados: the id is taken from it, and url from the
 * id.
 */
import { computed, Directive, input } from '@angular/core';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { NavLinkDirective } from '../../core/navigation/nav-link.directive';
import { AtalhoComponent } from './atalho.component';
import type { VisaoPainel } from './dados-painel';
import { ListaRegistrosComponent } from './lista-registros.component';
import { RegistroDirective } from './registro.directive';
import { SecaoPainelComponent } from './secao-painel.component';

/** What the template of every section uses. */
export const SECAO = [
  AtalhoComponent,
  IonItem,
  IonLabel,
  ListaRegistrosComponent,
  NavLinkDirective,
  RegistroDirective,
  SecaoPainelComponent,
] as const;

/** A section of the dashboard. */
@Directive()
export abstract class Secao {
  /**
   * Required, so subclasses may read it in computed or in the template, but not directly in a
   * field.
   */
  readonly dados = input.required<VisaoPainel>();

  /**
   * New data with the same id changes nothing here, so streams that depend on it are not built
   * again.
   */
  protected readonly estabelecimento = computed(() => this.dados().estabelecimento?.id ?? null);
  /** Where the addresses of its administration begin. */
  protected readonly url = computed(() => `/admin/e/${this.estabelecimento()}`);
}
