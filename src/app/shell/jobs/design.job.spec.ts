/*
 * Runs the design job against a seeded backend and reads the results where a browser shows them:
 * title, head tags, a computed CSS variable and the time zone. It moves from a fully described
 * establishment to a nearly empty one, which shows that nothing of the first is left over. The
 * colour of the status bar is tested apart, through its pure function.
 */
import { TestBed } from '@angular/core/testing';
import { Injector, runInInjectionContext } from '@angular/core';
import { semear } from '../../../testing/backend';
import { montarNucleo } from '../../../testing/nucleo';
import { I18n } from '../../core/time/i18n';
import { corTema, design } from './design.job';

const atributo = (seletor: string, nome: string) =>
  document.head.querySelector(seletor)?.getAttribute(nome);
const cor = () => getComputedStyle(document.documentElement).getPropertyValue('--cor-de-teste');

it("takes the establishment's name, icon, colours and zone, and gives them back", async () => {
  const { ambiente, mudarCasca } = montarNucleo();
  await semear(ambiente, {
    '/estabelecimentos/salao': {
      nome: 'Salão',
      icone: { url: 'http://127.0.0.1/salao.png' },
      fusoHorario: 'America/Manaus',
      admin: { descricao: 'Cortes', coresDesign: ':root { --cor-de-teste: 7 }' },
    },
    '/estabelecimentos/vazio': { nome: '' },
  });
  const trabalho = runInInjectionContext(TestBed.inject(Injector), design).subscribe();
  const i18n = TestBed.inject(I18n);
  // Twelve characters are enough to recognise the long default description, which begins with
  // "Agendamentos"; "Cortes" is shorter and stays whole.
  const marca = () => [
    document.title,
    atributo('link[rel*="icon"]', 'href'),
    atributo('meta[name="description"]', 'content')?.slice(0, 12),
    cor(),
    i18n.TIMEZONE,
  ];

  mudarCasca({ estabelecimento: 'salao' });
  await vi.waitFor(() =>
    expect(marca()).toEqual([
      'Salão',
      'http://127.0.0.1/salao.png',
      'Cortes',
      '7',
      'America/Manaus',
    ]),
  );
  // The empty name counts as missing, just like the fields that are not there.
  mudarCasca({ estabelecimento: 'vazio' });
  await vi.waitFor(() =>
    expect(marca()).toEqual(['Tarvo', 'favicon.ico', 'Agendamentos', '', 'America/Sao_Paulo']),
  );
  // Two establishments have passed by now, and the second reused the icon link of the first.
  expect(document.head.querySelectorAll('link[rel*="icon"]')).toHaveLength(1);
  trabalho.unsubscribe();
});

it.each([
  ['{"theme_color":"#aa3300"}', '#aa3300'],
  ['{}', '#262626'],
  ['no JSON', '#262626'],
  [null, '#262626'],
])('reads the status bar colour from %s', (manifest, esperada) => {
  vi.spyOn(console, 'error').mockImplementation(() => undefined);
  expect(corTema(manifest)).toBe(esperada);
});
