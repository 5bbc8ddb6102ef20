/*
 * Lint rules for the app's TypeScript and templates, with import fences that keep its folders in
 * layers. Floors may not import from the floors above them or from features, and features reach
 * only agreed parts of one another and of the shell. The lists of folders are turned into
 * patterns, and fence() makes a config entry of them for a set of files. ESLint goes through the
 * entries in order, and where several set the same rule for a file, the last one decides.
 */
import angular from 'angular-eslint';
import { defineConfig } from 'eslint/config';
import tseslint from 'typescript-eslint';

/** The floors of src/app, lowest first: a file imports from its own floor and from those below it. */
const FLOORS = ['core', 'forms', 'media'];
/**
 * Used for three things: what floors may not import, what counts as another feature, and which
 * files get the features' fence. A new feature folder needs its name here, or those limits pass it
 * by.
 */
const FEATURES = [
  'shell',
  'scheduling',
  'agenda',
  'agenda-tools',
  'tabs',
  'clients',
  'finance',
  'restaurant',
  'orders',
  'restaurant-admin',
  'admin',
  'reports',
  'platform',
];

const IONIC_ROOT = {
  name: '@ionic/angular',
  message: 'Import each component by its own path (@ionic/angular/ion-button): smaller first load.',
};
const DATE_FNS = ['date-fns', 'date-fns/locale'].map((name) => ({
  name,
  allowImportNames: ['Locale'],
  message: 'Import each function by its own path (date-fns/addDays): the back end starts sooner.',
}));

/**
 * A later entry that matches the same file replaces this rule's options instead of adding to them.
 * That is why each fence repeats the root paths, and why patterns of an earlier fence do not carry
 * over.
 */
const fence = (files, patterns, ignores = []) => ({
  files,
  ignores,
  rules: {
    'no-restricted-imports': ['error', { paths: [IONIC_ROOT, ...DATE_FNS], patterns }],
  },
});

/**
 * For core the folders are forms, media and the features, so ../forms/x and ../../agenda/x are
 * refused. For media, the highest floor, only the features remain.
 */
const above = (folders) => ({
  regex: `^(\\.\\./)+(${folders.join('|')})/`,
  message:
    'Imports go down, never up: declare an injection token here and let the shell provide it.',
});

/** Between features only models, rules, services, modals.ts and widgets are shared. */
const OTHER_SCREENS = {
  regex: `^(\\.\\./)+(${FEATURES.join('|')})/(?!widgets/|.*\\.(model|rules|service|state|actions|routes|guard)$|modals$)`,
  message: "Another feature's screens are opened through its modals.ts or its route.",
};

/** Of the shell, features know what is current, what changes it, and who may pass. */
const INSIDE_SHELL = {
  regex: '^(\\.\\./)+shell/(?!.*\\.(state|actions|guard|routes)$)',
  message: 'What several features need lives in core/ or in the feature that it belongs to.',
};

/**
 * The general fence must come before the narrower ones, or its empty patterns would switch them
 * off. A feature may import ../clients/modals or ../clients/widgets/x, but not
 * ../clients/x.component; its spec files are exempt. The last fence leaves out core, forms and
 * media, where it would replace their ban on upward imports.
 */
export default defineConfig(
  {
    ignores: [
      ...['dist/', '.angular/', 'node_modules/', '.data/', 'test-results/', 'playwright-report/'],
      ...['**/.vitest-attachments/', '**/__screenshots__/'],
    ],
  },
  {
    files: ['**/*.ts'],
    extends: [tseslint.configs.recommended, angular.configs.tsRecommended],
    processor: angular.processInlineTemplates,
    rules: {
      '@angular-eslint/component-selector': [
        'error',
        {
          type: 'element',
          prefix: ['app', 'form', 'arq', 'conteudo', 'geo', 'nav', 'utils'],
          style: 'kebab-case',
        },
      ],
      '@angular-eslint/directive-selector': 'off',
      '@angular-eslint/prefer-on-push-component-change-detection': 'error',
      '@typescript-eslint/no-unused-vars': [
        'error',
        { argsIgnorePattern: '^_', varsIgnorePattern: '^_', ignoreRestSiblings: true },
      ],
      'no-restricted-syntax': [
        'error',
        {
          selector: 'ObjectExpression > SpreadElement > ObjectExpression',
          message: 'Write the fields themselves: inside `...{ }` a misspelt one goes unnoticed.',
        },
      ],
    },
  },
  {
    files: ['**/*.html'],
    extends: [angular.configs.templateRecommended, angular.configs.templateAccessibility],
    rules: {
      // The name of an icon button says what it does.
      '@angular-eslint/template/elements-content': ['error', { allowList: ['nome'] }],
    },
  },
  fence(['**/*.ts'], []),
  ...FLOORS.map((floor, i) =>
    fence([`src/app/${floor}/**/*.ts`], [above([...FLOORS.slice(i + 1), ...FEATURES])]),
  ),
  fence(
    FEATURES.filter((f) => f !== 'shell').map((f) => `src/app/${f}/**/*.ts`),
    [OTHER_SCREENS, INSIDE_SHELL],
    ['**/*.spec.ts'],
  ),
  // Models, rules and services never import screens or widgets, not even their own.
  fence(
    ['src/app/**/*.{model,rules,service}.ts'],
    [
      {
        regex: '(\\.component|/widgets/.*)$',
        message: 'Models, rules and services know no screens: open dialogs through modals.ts.',
      },
    ],
    ['src/app/{core,forms,media}/**'],
  ),
);
