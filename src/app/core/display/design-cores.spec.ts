/*
 * Checks that a theme loaded repeatedly stays in one style element, and that brightness follows
 * the colour channels.
 */
import { TestBed } from '@angular/core/testing';
import { DesignCores } from './design-cores';

it('replaces the theme in one style element of its own', () => {
  // The head may hold other styles already, so only the difference counts.
  const antes = document.head.querySelectorAll('style').length;
  const design = TestBed.inject(DesignCores);
  const cor = () => getComputedStyle(document.documentElement).getPropertyValue('--tema');
  design.carregarDesignCores(':root { --tema: red }');
  design.carregarDesignCores(':root { --tema: blue }');
  expect(cor()).toBe('blue');
  expect(document.head.querySelectorAll('style')).toHaveLength(antes + 1);
  design.carregarDesignCores(null);
  expect(cor()).toBe('');
});

it('measures the brightness of a colour', () => {
  const design = TestBed.inject(DesignCores);
  expect(design.obterNivelBrilhoRGB('#ffffff')).toBeCloseTo(255);
  // Hex 26 is 38, and the three weights add up to 1, so a grey gives its channel value.
  expect(design.obterNivelBrilhoRGB('#262626')).toBeCloseTo(38);
});
