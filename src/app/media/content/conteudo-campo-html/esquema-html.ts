import { Extension, type Extensions, Mark, Node, type NodeConfig } from '@tiptap/core';
import { StarterKit } from '@tiptap/starter-kit';

/**
 * What a text may hold: everything that is left of it when it is shown. Much of it this editor does not offer, but
 * texts written elsewhere have it (tables, coloured words), and must not lose it when somebody mends a comma.
 */
export const esquemaHtml: Extensions = [
  StarterKit.configure({
    code: false,
    codeBlock: false,
    horizontalRule: false,
    italic: false,
    strike: false,
    // It would change a text that was only opened.
    trailingNode: false,
    heading: { levels: [1, 2, 3, 4] },
    link: {
      openOnClick: false,
      defaultProtocol: 'https',
      isAllowedUri: (endereco) => /^(https?|mailto|tel):/i.test(endereco),
      HTMLAttributes: { target: null, rel: null },
    },
  }),
  // The framework's own writes <em>, which is not shown.
  Mark.create({
    name: 'italico',
    parseHTML: () => [{ tag: 'i' }, { tag: 'em' }, { style: 'font-style=italic' }],
    renderHTML: ({ HTMLAttributes }) => ['i', HTMLAttributes, 0],
    addKeyboardShortcuts() {
      return { 'Mod-i': () => this.editor.commands.toggleMark(this.name) };
    },
  }),
  Mark.create({
    name: 'trecho',
    // Spans may lie in each other.
    excludes: '',
    parseHTML: () => [{ tag: 'span[style]' }, { tag: 'span[class]' }],
    renderHTML: ({ HTMLAttributes }) => ['span', HTMLAttributes, 0],
  }),
  elemento('figure', { group: 'block', content: 'block+' }),
  elemento('table', { group: 'block', content: '(thead | tbody)+', isolating: true }),
  elemento('thead', { content: 'tr+' }),
  elemento('tbody', { content: 'tr+' }),
  elemento('tr', { content: '(th | td)*' }),
  elemento('th', { content: 'block+', isolating: true }),
  elemento('td', { content: 'block+', isolating: true }),
  Extension.create({
    name: 'aparencia',
    addGlobalAttributes: () => [
      {
        types: [
          ...['paragraph', 'heading', 'bulletList', 'orderedList', 'listItem', 'blockquote'],
          ...['trecho', 'figure', 'table', 'tr', 'th', 'td'],
        ],
        attributes: { style: atributo('style'), class: atributo('class') },
      },
      {
        types: ['th', 'td'],
        attributes: { colspan: atributo('colspan'), rowspan: atributo('rowspan') },
      },
    ],
  }),
];

function elemento(name: string, config: Partial<NodeConfig>): Node {
  return Node.create({
    name,
    parseHTML: () => [{ tag: name }],
    renderHTML: ({ HTMLAttributes }) => [name, HTMLAttributes, 0],
    ...config,
  });
}

function atributo(nome: string) {
  return { default: null, parseHTML: (elemento: HTMLElement) => elemento.getAttribute(nome) };
}
