import type { AnyExtension, JSONContent } from '@tiptap/core';
import { OrderedList, TaskItem, TaskList } from '@tiptap/extension-list';
import { TableKit } from '@tiptap/extension-table';
import { Markdown } from '@tiptap/markdown';
import { StarterKit, type StarterKitOptions } from '@tiptap/starter-kit';
import { t } from '#texts/texts.ts';
import { CjkInlineMarkdown } from './cjkInlineMarkdown.ts';
import { withLiteralBeginnings } from './literalBeginnings.ts';
import { Picture } from './pictures.ts';
import { withPlainCharacters } from './plainCharacters.ts';
import { SingleParagraph } from './singleParagraph.ts';
import { SlashHint } from './slashHint.ts';

/** What an editor of one paragraph takes: a text with marks, or a plain heading. Without it, a whole document. */
export type InlineMode = 'item' | 'heading';

const kit: Partial<StarterKitOptions> = {
  link: { openOnClick: false, autolink: true, defaultProtocol: 'https' },
  underline: false,
  trailingNode: false,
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
  code: false,
  link: false,
};

const ReadableMarkdown = Markdown.extend({
  onBeforeCreate(event) {
    this.parent?.(event);
    const { editor } = this;
    const write = (document: JSONContent) => editor.markdown!.serialize(document);
    editor.getMarkdown = () => {
      const document = editor.getJSON();
      const hasBlocks = editor.schema.nodes.heading !== undefined;
      return withPlainCharacters(hasBlocks ? withLiteralBeginnings(document) : document, write);
    };
  },
});

/** Read like every other list. Its own way adds a blank to each line of code within an item. */
const NumberedList = OrderedList.extend({
  markdownTokenizer: {
    name: 'orderedList',
    level: 'block',
    start: () => -1,
    tokenize: () => undefined,
  },
  parseMarkdown: ({ ordered, start, items = [] }, { createNode, parseChildren }) =>
    ordered ? createNode('orderedList', { start }, parseChildren(items)) : [],
});

const checkboxLabel = (node: { textContent: string }) => node.textContent;

export function editorExtensions(inline?: InlineMode): AnyExtension[] {
  if (inline === 'heading') return [StarterKit.configure(plain), ReadableMarkdown, SingleParagraph];
  const texts = [ReadableMarkdown, CjkInlineMarkdown, Picture];
  if (inline) return [StarterKit.configure(oneParagraph), ...texts, SingleParagraph];
  return [
    StarterKit.configure({ ...kit, orderedList: false }),
    NumberedList,
    ...texts,
    TableKit.configure({ table: { resizable: false } }),
    TaskList,
    TaskItem.configure({ nested: true, a11y: { checkboxLabel } }),
    SlashHint.configure({ text: () => t('ui2.editor.slashHint') }),
  ];
}
