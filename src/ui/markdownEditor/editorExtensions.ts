import { type AnyExtension, Extension, Mark, Node } from '@tiptap/core';
import { Code } from '@tiptap/extension-code';
import { Image } from '@tiptap/extension-image';
import { TableCell, TableHeader, TableKit } from '@tiptap/extension-table';
import { type EditorState, NodeSelection, Plugin, PluginKey } from '@tiptap/pm/state';
import { Decoration, DecorationSet } from '@tiptap/pm/view';
import { StarterKit, type StarterKitOptions } from '@tiptap/starter-kit';
import { t } from '#i18n/texts.ts';
import { addressLength } from '#ui/markdown/bareAddress.ts';
import { ownDirection } from '#ui/markdown/ownDirectionPlugin.ts';
import { isOwnPicture } from '#ui/markdown/pictures.ts';
import { LeaveTable } from './leaveTable.ts';
import { lists } from './lists.ts';
import { placeCaret } from './placeCaret.ts';
import { TypedMarks } from './typedMarks.ts';

/** Shows a hint about the "/" menu in an empty paragraph, unless the document has no other blocks. */
const SlashHint = Extension.create<{ text: () => string }>({
  name: 'vlSlashHint',
  addOptions: () => ({ text: () => '' }),
  addProseMirrorPlugins() {
    const { text } = this.options;
    const decorations = (state: EditorState) => {
      const { $from, empty } = state.selection;
      const { parent } = $from;
      const isEmptyParagraph = parent.type.name === 'paragraph' && parent.content.size === 0;
      if (!empty || $from.depth !== 1 || !isEmptyParagraph || state.doc.childCount < 2) return null;
      const hint = text();
      if (!hint) return null;
      const attributes = { class: 'vl-u2-md__hint', 'data-hint': hint };
      return DecorationSet.create(state.doc, [
        Decoration.node($from.before(), $from.after(), attributes),
      ]);
    };
    return [new Plugin({ key: new PluginKey('vlSlashHint'), props: { decorations } })];
  },
});

/** Inserts typed text below a selected horizontal rule. By default, the text would replace the rule. */
const TypingBesideRules = Extension.create({
  name: 'typingBesideRules',
  addProseMirrorPlugins: () => [
    new Plugin({
      props: {
        handleTextInput({ state: { selection, tr }, dispatch }, _from, to, text) {
          const isRule =
            selection instanceof NodeSelection && selection.node.type.name === 'horizontalRule';
          if (isRule) dispatch(placeCaret(tr, to).insertText(text).scrollIntoView());
          return isRule;
        },
      },
    }),
  ],
});

const SingleParagraph = Node.create({
  name: 'doc',
  topNode: true,
  content: 'paragraph',
});

/**
 * A picture in the text. A picture from another server is shown as text, because that server would learn who edits the
 * text.
 */
const Picture = Image.extend({
  parseHTML() {
    return [{ tag: 'span[data-picture]' }, ...(this.parent?.() ?? [])];
  },
  renderHTML({ HTMLAttributes: { src, alt, title } }) {
    if (isOwnPicture(String(src))) return ['img', { src, alt, title }];
    const words = ['span', { title: src }, String(alt || src)] as const;
    return ['span', { 'data-picture': '', src, alt, title }, words];
  },
}).configure({ inline: true, allowBase64: true });

/** Marks text that is Markdown syntax, such as a footnote. The editor shows this text and saves it unchanged. */
const AsWritten = Mark.create({
  name: 'asWritten',
  inclusive: false,
  /**
   * Original text of a part that readers don't see, such as the address of a link. If the user changes this part, it
   * becomes normal text.
   */
  addAttributes: () => ({ unseen: { default: null, rendered: false } }),
  parseHTML: () => [{ tag: 'span[data-as-written]' }],
  renderHTML: () => ['span', { 'data-as-written': '' }, 0],
});

/**
 * The kind of an editor with a single paragraph. An `item` can be formatted, a `heading` is plain text. Undefined for
 * an editor with a whole document.
 */
export type InlineMode = 'item' | 'heading';

/**
 * Changes to the marks of the library. Its rules for typed formatting also format text that isn't formatted in Markdown,
 * so `TypedMarks` replaces them. Text that is typed after a link doesn't belong to the link, even without a space.
 */
const markChanges: Record<string, Parameters<Mark['extend']>[0]> = {
  bold: { addInputRules: () => [] },
  italic: { addInputRules: () => [] },
  strike: { addInputRules: () => [] },
  link: { inclusive: () => false },
};

const Kit = StarterKit.extend({
  addExtensions() {
    const extensions = this.parent!();
    return extensions.map((each) => {
      const changes = markChanges[each.name];
      return changes ? (each as Mark).extend(changes) : each;
    });
  },
});

/** Matches a text that begins with a domain, but not a file name such as "notes.md". */
const addressEnding = /^[^/?#:]+\.(?!(?:md|mov|pl|py|rs|sh|zip)\b)[a-z]{2,}(?:[/?#:]|$)/;

/**
 * Whether a typed text becomes a link. A file name that became a link by mistake would lead to an unknown website. An
 * address with other words behind it stays text, because readers see a link that ends before these words.
 */
const shouldAutoLink = (text: string) =>
  addressLength(text) === text.length &&
  (/^(?:[a-z][a-z\d+.-]*:\/\/|www\.)|@/i.test(text) || addressEnding.test(text));

const kit: Partial<StarterKitOptions> = {
  link: { openOnClick: false, autolink: true, shouldAutoLink, defaultProtocol: 'https' },
  underline: false,
  trailingNode: false,
  code: false,
};

const oneParagraph: Partial<StarterKitOptions> = {
  ...kit,
  document: false,
  heading: false,
  bulletList: false,
  orderedList: false,
  listItem: false,
  listKeymap: false,
  blockquote: false,
  codeBlock: false,
  horizontalRule: false,
};

const plain: Partial<StarterKitOptions> = {
  ...oneParagraph,
  bold: false,
  italic: false,
  strike: false,
  link: false,
};

/** In Markdown, code can also be bold or a link. */
const InlineCode = Code.extend({ excludes: 'code', addInputRules: () => [] });

/** Table cells contain only paragraphs, because Markdown doesn't support lists and code blocks there. */
const lines = { content: 'paragraph+' };

export function editorExtensions(inline?: InlineMode): AnyExtension[] {
  if (inline === 'heading') return [Kit.configure(plain), SingleParagraph];
  const texts = [InlineCode, AsWritten, TypedMarks, Picture];
  if (inline) return [Kit.configure(oneParagraph), ...texts, SingleParagraph];
  return [
    Kit.configure({
      ...kit,
      blockquote: { HTMLAttributes: ownDirection },
      bulletList: { HTMLAttributes: ownDirection },
      orderedList: false,
      listItem: false,
    }),
    ...lists,
    ...texts,
    TableKit.configure({ table: { resizable: false }, tableCell: false, tableHeader: false }),
    TableCell.extend(lines),
    TableHeader.extend(lines),
    LeaveTable,
    TypingBesideRules,
    SlashHint.configure({ text: () => t('ui2.editor.slashHint') }),
  ];
}
