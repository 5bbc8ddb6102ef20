/*
 * Builds a Tiptap editor on a given element, and the list of toolbar buttons that act on it. The
 * buttons hold no editor of their own: whoever draws the toolbar passes one to usar and ativa at
 * each call. Commands are gathered in a chain that first gives the focus back to the text and
 * changes it only at run(). The link button alone has to wait, since it asks for an address
 * through the callback before it changes anything.
 */
import { Editor } from '@tiptap/core';
import { addIcons } from 'ionicons';
import { arrowRedo, arrowUndo, link, list } from 'ionicons/icons';
import { completarEndereco } from '../../../core/navigation/navegacao.rules';
import { esquemaHtml } from './esquema-html';

/** A button of the editor's toolbar: an icon, or a letter in its own style. */
export interface Ferramenta {
  nome: string;
  icone?: string;
  letra?: string;
  usar(editor: Editor): unknown;
  ativa?(editor: Editor): boolean;
}

export function criarEditor(
  mount: HTMLElement,
  content: string,
  attributes: Record<string, string>,
): Editor {
  return new Editor({
    element: { mount },
    extensions: esquemaHtml,
    content,
    editorProps: { attributes },
  });
}

export function criarFerramentas(
  pedirEndereco: (atual: string) => Promise<string | null>,
): Ferramenta[] {
  addIcons({ arrowRedo, arrowUndo, link, list });
  return [
    {
      nome: 'Negrito',
      letra: 'N',
      usar: (editor) => editor.chain().focus().toggleBold().run(),
      ativa: (editor) => editor.isActive('bold'),
    },
    {
      nome: 'Itálico',
      letra: 'I',
      // Toggled by the name of the mark, since esquemaHtml switches the stock italic off and puts
      // its own "italico" in its place.
      usar: (editor) => editor.chain().focus().toggleMark('italico').run(),
      ativa: (editor) => editor.isActive('italico'),
    },
    {
      nome: 'Sublinhado',
      letra: 'S',
      usar: (editor) => editor.chain().focus().toggleUnderline().run(),
      ativa: (editor) => editor.isActive('underline'),
    },
    {
      nome: 'Título',
      letra: 'T',
      // On a heading of level 3 this makes level 2 of it, not a paragraph, while ativa below is
      // true for a heading of whatever level.
      usar: (editor) => editor.chain().focus().toggleHeading({ level: 2 }).run(),
      ativa: (editor) => editor.isActive('heading'),
    },
    {
      nome: 'Lista',
      icone: 'list',
      usar: (editor) => editor.chain().focus().toggleBulletList().run(),
      ativa: (editor) => editor.isActive('bulletList'),
    },
    {
      nome: 'Lista numerada',
      letra: '1.',
      usar: (editor) => editor.chain().focus().toggleOrderedList().run(),
      ativa: (editor) => editor.isActive('orderedList'),
    },
    {
      nome: 'Citação',
      letra: '“”',
      usar: (editor) => editor.chain().focus().toggleBlockquote().run(),
      ativa: (editor) => editor.isActive('blockquote'),
    },
    {
      nome: 'Link',
      icone: 'link',
      usar: async (editor) => mudarLink(editor, await pedirEndereco(enderecoAtual(editor))),
      ativa: (editor) => editor.isActive('link'),
    },
    {
      nome: 'Desfazer',
      icone: 'arrow-undo',
      usar: (editor) => editor.chain().focus().undo().run(),
    },
    { nome: 'Refazer', icone: 'arrow-redo', usar: (editor) => editor.chain().focus().redo().run() },
  ];
}

const enderecoAtual = (editor: Editor): string => editor.getAttributes('link')['href'] ?? '';

/** Null leaves the link as it is, an empty address takes it away. */
function mudarLink(editor: Editor, endereco: string | null): void {
  // The answer comes after a wait, and the editor may be gone by then.
  if (endereco === null || editor.isDestroyed) return;
  // With the cursor merely inside a link, the selection grows to the whole link, so that all of it
  // is changed or removed.
  const comando = editor.chain().focus().extendMarkRange('link');
  if (!endereco) {
    comando.unsetLink().run();
    return;
  }
  const href = completarEndereco(endereco);
  // The chain has not run yet, so this still sees the selection as the person left it. A bare
  // cursor outside a link has no text to mark: the address goes in as typed, and only its href is
  // completed.
  if (editor.state.selection.empty && !editor.isActive('link')) {
    const marks = [{ type: 'link', attrs: { href } }];
    comando.insertContent({ type: 'text', text: endereco, marks }).run();
  } else {
    comando.setLink({ href }).run();
  }
}
