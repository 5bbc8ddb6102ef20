/*
 * Drives the three lookups of the card base through a small card and a host component around it. A
 * subject stands in for the store: a read stays silent until its id is a key there, then emits
 * again with each later write. A test sets the host's signals, writes to the subject, waits for
 * rendering and compares the text of the whole host. The host gives one pet to two cards, the
 * second with a template, so a known pet is seen twice, as in "Pet: Rex [Rex]".
 */
import { NgTemplateOutlet } from '@angular/common';
import { ChangeDetectionStrategy, Component, input, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { BehaviorSubject, filter, map, type Observable } from 'rxjs';
import { InfoCard } from './info-card';

interface Pet {
  nome: string;
}

/** What has been read by now, by id: null for a record that does not exist. */
const banco = new BehaviorSubject<Record<string, Pet | null>>({});
/**
 * Ids in the order they were asked for, counted when the read is requested and not when it is
 * subscribed to.
 */
const lidos: string[] = [];
function obterPet(id: string): Observable<Pet | null> {
  lidos.push(id);
  return banco.pipe(
    filter((registros) => id in registros),
    map((registros) => registros[id]),
  );
}

@Component({
  selector: 'app-info-teste',
  imports: [NgTemplateOutlet],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (um(); as pet) {
      @if (tplInfo(); as tplInfo) {
        <ng-container *ngTemplateOutlet="tplInfo; context: { pet }" />
      } @else {
        Pet: {{ pet.nome }}
      }
    }
    @if (varios(); as pets) {
      Pets: {{ nomes(pets) }}
    }
    @if (escolhidos(); as opcoes) {
      Opções: {{ nomes(opcoes) }}
    }
  `,
})
class InfoTesteComponent extends InfoCard {
  readonly pet = input<Pet | string | null>();
  readonly pets = input<string[] | null>();
  readonly opcoesPets = input<string[] | null>();

  protected readonly um = this.registro(this.pet, obterPet);
  protected readonly varios = this.lista(this.pets, obterPet);
  /**
   * These options are subscribed to only when there are ids to pick, so the null records of other
   * tests never reach `pet!.nome`.
   */
  protected readonly escolhidos = this.entreOpcoes(
    this.opcoesPets,
    banco.pipe(
      map((todos) => Object.entries(todos).map(([valor, pet]) => ({ valor, label: pet!.nome }))),
    ),
  );
  /**
   * Records carry `nome` and options `label`; a missing entry becomes an empty string but keeps
   * its place between the separators.
   */
  protected nomes = (todos: ({ nome?: string; label?: string } | null | undefined)[]) =>
    todos.map((um) => um?.nome ?? um?.label ?? '').join(' & ');
}

@Component({
  selector: 'app-teste',
  imports: [InfoTesteComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <app-info-teste [opcoesPets]="opcoes()" [pet]="pet()" [pets]="pets()" />
    <app-info-teste [pet]="pet()">
      <ng-template #tplInfo let-pet="pet">[{{ pet.nome }}]</ng-template>
    </app-info-teste>
  `,
})
class TesteComponent {
  readonly pet = signal<Pet | string | null>(null);
  readonly pets = signal<string[] | null>(null);
  readonly opcoes = signal<string[] | null>(null);
}

// Both are shared by the whole module, so what one test leaves behind would count as already read
// in the next.
beforeEach(() => {
  banco.next({});
  lidos.length = 0;
});

function montar() {
  const fixture = TestBed.createComponent(TesteComponent);
  const texto = async () => {
    await fixture.whenStable();
    // Collapsing white space turns the gap of a missing name into "B & & A".
    return fixture.nativeElement.textContent.replace(/\s+/g, ' ').trim();
  };
  return { ...fixture.componentInstance, texto };
}

it('shows the newest record once it is known, and follows it', async () => {
  const { pet, texto } = montar();
  pet.set('rex');
  expect(await texto()).toBe('');
  banco.next({ rex: { nome: 'Rex' } });
  expect(await texto()).toBe('Pet: Rex [Rex]');
  banco.next({ rex: { nome: 'Rex II' } });
  expect(await texto()).toBe('Pet: Rex II [Rex II]');

  // The new read starts with null, so the old name goes at once instead of standing until the new
  // record arrives.
  pet.set('bidu');
  expect(await texto()).toBe('');
  banco.next({ rex: { nome: 'Rex III' }, bidu: null });
  expect(await texto()).toBe('');

  // A record given as an object is shown without a read, hence the empty list below.
  lidos.length = 0;
  pet.set({ nome: 'Dado' });
  expect(await texto()).toBe('Pet: Dado [Dado]');
  expect(lidos).toEqual([]);
});

it('shows a list once all of it is read, in its order, and reads the same ids once', async () => {
  const { pets, texto } = montar();
  pets.set([]);
  expect(await texto()).toBe('');
  // `x` is not known after the first write, so the combined list waits although `a` and `b` are
  // there.
  pets.set(['b', 'x', 'a']);
  banco.next({ a: { nome: 'A' }, b: { nome: 'B' } });
  expect(await texto()).toBe('');
  banco.next({ a: { nome: 'A' }, b: { nome: 'B' }, x: null });
  expect(await texto()).toBe('Pets: B & & A');
  // A new array with equal ids does not start the reads again: three ids stay on record, not six.
  pets.set(['b', 'x', 'a']);
  expect(await texto()).toBe('Pets: B & & A');
  expect(lidos).toEqual(['b', 'x', 'a']);
});

it('picks options by their ids', async () => {
  const { opcoes, texto } = montar();
  banco.next({ a: { nome: 'A' }, b: { nome: 'B' } });
  opcoes.set([]);
  expect(await texto()).toBe('');
  opcoes.set(['b', 'x', 'a']);
  expect(await texto()).toBe('Opções: B & & A');
});
