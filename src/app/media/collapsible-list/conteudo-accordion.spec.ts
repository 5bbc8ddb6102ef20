/*
 * Mounts the accordion in a small host component and checks what it draws and when it subscribes
 * to its source. The host's signals feed the accordion's inputs, so a test changes an input by
 * setting a signal. The sources are mostly Subjects, whose "observed" flag tells whether the
 * accordion is listening at that moment. Drawing follows a change with some delay, so most
 * expectations sit inside vi.waitFor and are tried again until they hold.
 */
import { ChangeDetectionStrategy, Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideIonicAngular } from '@ionic/angular/provide';
import { defer, of, Subject, throwError, type Observable } from 'rxjs';
import { ConteudoAccordionComponent } from './conteudo-accordion.component';

interface Registro {
  id?: string;
  nome: string;
}

/**
 * Each tag marks one origin, and the tests count on it: "b" is a record of the outer list, "i" an
 * extra or the notice for an empty list, "u" an extra of the accordion nested in a row. Using one
 * of these tags elsewhere in the template would upset the selectors.
 */
@Component({
  selector: 'app-teste',
  imports: [ConteudoAccordionComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  styles: 'conteudo-accordion { --conteudo-max-height: 300px; }',
  template: `
    <conteudo-accordion
      trackId="id"
      [itens$]="itens$()"
      [aberto]="aberto()"
      [mostrarQtdRegistros]="contar()"
      [exibirExtraSempre]="extraSempre()"
      [paginacao]="paginacao()"
      [virtualScroll]="virtual()"
    >
      <ng-template #accCabecalho>Clientes</ng-template>
      <ng-template #accExtraStart><i>antes</i></ng-template>
      <ng-template #accNenhumItem><i>nenhum</i></ng-template>
      <ng-template #accItem let-item="item">
        <b>{{ item.nome }}</b>
        <conteudo-accordion [itens]="[1]" aberto>
          <ng-template #accExtraEnd><u>de dentro</u></ng-template>
        </conteudo-accordion>
      </ng-template>
    </conteudo-accordion>
  `,
})
class TesteComponent {
  readonly itens$ = signal<Observable<Registro[] | null> | null>(null);
  /**
   * Typed as unknown because the tests open and close the list with 1, 0 and "sim" as well as
   * through the header.
   */
  readonly aberto = signal<unknown>(1);
  readonly contar = signal(false);
  readonly extraSempre = signal(false);
  readonly paginacao = signal<number | undefined>(undefined);
  readonly virtual = signal(false);
}

/**
 * Ids and names are the same running number: registros(2) gives "1" and "2", registros(1, 7) gives
 * just "7".
 */
const registros = (quantidade: number, inicio = 1): Registro[] =>
  Array.from({ length: quantidade }, (_, i) => ({ id: `${i + inicio}`, nome: `${i + inicio}` }));

const montar = (preparar: (tela: TesteComponent) => void = () => undefined) => {
  TestBed.configureTestingModule({ providers: [provideIonicAngular({ mode: 'md' })] });
  const fixture = TestBed.createComponent(TesteComponent);
  const tela = fixture.componentInstance;
  // Runs before the first change detection, so the accordion sees these values from its first
  // drawing on.
  preparar(tela);
  fixture.autoDetectChanges();
  const elemento: HTMLElement = fixture.nativeElement;
  const textos = (seletor: string) =>
    [...elemento.querySelectorAll(seletor)].map((item) => item.textContent!.trim());
  return {
    tela,
    elemento,
    textos,
    nomes: () => textos('b'),
    // Takes the first match in the page, as nested accordions may bring toggles of their own.
    alternar: () => elemento.querySelector<HTMLElement>('.alternar')!.click(),
  };
};

it('reads its source only while it is open or counts, and follows the newest one', async () => {
  const antiga = new Subject<Registro[]>();
  const nova = new Subject<Registro[]>();
  const { tela, textos, nomes, alternar } = montar((t) => {
    t.aberto.set(0);
    t.itens$.set(antiga);
  });
  await vi.waitFor(() => expect(textos('.olho')).toEqual(['Visualizar']));
  // Closed and not counting, the list has no use for the records, so there must be no
  // subscription.
  expect(antiga.observed).toBe(false);

  alternar();
  await vi.waitFor(() => expect(antiga.observed).toBe(true));
  antiga.next(registros(2));
  await vi.waitFor(() => expect(nomes()).toEqual(['1', '2']));

  tela.itens$.set(nova);
  await vi.waitFor(() => expect(nova.observed).toBe(true));
  // The old source has to be let go, or a late answer from it could replace the records of the new
  // one.
  expect(antiga.observed).toBe(false);
  // The rows of the old source disappear before the new one has answered.
  expect(nomes()).toEqual([]);
  nova.next(registros(1, 7));
  await vi.waitFor(() => expect(nomes()).toEqual(['7']));

  alternar();
  await vi.waitFor(() => expect(nova.observed).toBe(false));
  // The number in the header needs the records even while the list is closed, so counting alone
  // brings the subscription back.
  tela.contar.set(true);
  await vi.waitFor(() => expect(nova.observed).toBe(true));
  nova.next(registros(3));
  await vi.waitFor(() => expect(textos('.quantidade')).toEqual(['3']));
  expect(nomes()).toEqual([]);

  // Nothing is emitted after this, and a Subject does not repeat itself: the three rows must come
  // from the records that were received for counting.
  tela.aberto.set('sim');
  await vi.waitFor(() => expect(nomes()).toHaveLength(3));
});

it('shows pages, and the first one again when the chosen one is gone', async () => {
  const fonte = new Subject<Registro[]>();
  const { elemento, textos, nomes, tela } = montar((t) => {
    t.paginacao.set(10);
    t.itens$.set(fonte);
  });
  // A Subject drops what is emitted while nobody listens, so the test waits for the subscription
  // first.
  await vi.waitFor(() => expect(fonte.observed).toBe(true));
  // 25 records at 10 a page make pages of 10, 10 and 5.
  fonte.next(registros(25));
  await vi.waitFor(() => expect(textos('ion-segment-button')).toEqual(['1', '2', '3']));
  await vi.waitFor(() => expect(nomes()).toHaveLength(10));

  elemento.querySelectorAll<HTMLElement>('ion-segment-button')[2].click();
  await vi.waitFor(() => expect(nomes()).toEqual(['21', '22', '23', '24', '25']));

  // Ten records fit on one page. The third page, still chosen, no longer exists, so the first is
  // shown and the page buttons go away.
  fonte.next(registros(10));
  await vi.waitFor(() => expect(nomes()).toHaveLength(10));
  expect(textos('ion-segment-button')).toEqual([]);

  // Without a page size all 25 records are drawn together.
  tela.paginacao.set(undefined);
  fonte.next(registros(25));
  await vi.waitFor(() => expect(nomes()).toHaveLength(25));
});

it.each([
  { caso: 'no source', fonte: null, extraSempre: true, visiveis: [] },
  { caso: 'no list yet', fonte: of(null), extraSempre: true, visiveis: [] },
  { caso: 'an empty list', fonte: of([]), extraSempre: false, visiveis: ['nenhum'] },
  { caso: 'extras always', fonte: of([]), extraSempre: true, visiveis: ['antes', 'nenhum'] },
  { caso: 'a record', fonte: of(registros(1)), extraSempre: false, visiveis: ['antes'] },
])('$caso: shows $visiveis', async ({ caso, fonte, extraSempre, visiveis }) => {
  const { elemento, textos } = montar((t) => {
    t.extraSempre.set(extraSempre);
    t.itens$.set(fonte);
  });
  // Without this wait, the cases that expect no extras would pass before the body is even there.
  await vi.waitFor(() => expect(elemento.querySelector('.corpo')).not.toBeNull());
  await vi.waitFor(() => expect(textos('i')).toEqual(visiveis));
  // The list in the row keeps its templates to itself.
  await vi.waitFor(() => expect(textos('u')).toEqual(caso === 'a record' ? ['de dentro'] : []));
});

it('a failed source can be asked again', async () => {
  // The failure is intended, so its message is kept out of the test output.
  vi.spyOn(console, 'error').mockImplementation(() => undefined);
  // Counts the subscriptions, as defer calls its function for each one: the first finds 0 and
  // fails, the second finds 1 and gets a record. The retry therefore has to subscribe anew.
  let vezes = 0;
  const { elemento, nomes } = montar((t) =>
    t.itens$.set(defer(() => (vezes++ ? of(registros(1)) : throwError(() => new Error('x'))))),
  );
  await vi.waitFor(() =>
    expect(elemento.querySelector('[role=alert]')?.textContent).toContain('Não foi possível'),
  );
  elemento.querySelector<HTMLElement>('[role=alert] ion-button')!.click();
  await vi.waitFor(() => expect(nomes()).toEqual(['1']));
});

it('a long list draws only the rows on screen', async () => {
  const { elemento, nomes } = montar((t) => {
    t.virtual.set(true);
    t.itens$.set(of(registros(5000)));
  });
  await vi.waitFor(() => expect(nomes().length).toBeGreaterThan(2));
  expect(nomes().length).toBeLessThan(30);
  const area = elemento.querySelector('.corpo')!;
  // The limit comes from --conteudo-max-height in the styles of the host.
  expect(area.getBoundingClientRect().height).toBe(300);
  // The scroll height can change while rows are being drawn, so each attempt scrolls to the end
  // again.
  await vi.waitFor(() => {
    area.scrollTop = area.scrollHeight;
    expect(nomes()).toContain('5000');
  });
});
