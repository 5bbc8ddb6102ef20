/*
 * Shows a pet looked up by its id, either through a template given by the parent or as a plain
 * line with the name. Nothing is rendered while there is no pet to show.
 */
import { NgTemplateOutlet } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { InfoCard } from '../../core/display/info-card';
import { PetshopService } from '../petshop.service';

@Component({
  selector: 'app-info-pet',
  imports: [NgTemplateOutlet],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (dados(); as pet) {
      @if (tplInfo(); as tplInfo) {
        <ng-container *ngTemplateOutlet="tplInfo; context: { pet }" />
      } @else {
        <strong>Pet:</strong> {{ pet.nome }}
      }
    }
  `,
})
export class InfoPetComponent extends InfoCard {
  readonly pet = input<string | null>();

  private readonly petshop = inject(PetshopService);
  /**
   * Takes the input signal itself, not its value, so the lookup can follow a change of id.
   */
  protected readonly dados = this.registro(this.pet, (id) => this.petshop.obterPet(id));
}
