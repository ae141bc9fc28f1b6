import type { AnyExtension, JSONContent } from '@tiptap/core';
import { MarkdownManager } from '@tiptap/markdown';
import { Tokenizer, type Tokens } from 'marked';
import type { InlineMode } from './editorExtensions.ts';

const nothing = () => undefined;

/** Knows no blocks, so that an item that begins with "1. May" stays what it is. */
class ItemTokenizer extends Tokenizer {
  override paragraph(text: string): Tokens.Paragraph {
    return { type: 'paragraph', raw: text, text, tokens: this.lexer.inline(text) };
  }
}
Object.assign(ItemTokenizer.prototype, {
  code: nothing,
  fences: nothing,
  heading: nothing,
  lheading: nothing,
  hr: nothing,
  blockquote: nothing,
  list: nothing,
  html: nothing,
  def: nothing,
  table: nothing,
});

const paragraph = (content: JSONContent[]): JSONContent => ({
  type: 'doc',
  content: [{ type: 'paragraph', content }],
});

/** Reads texts into the document of an editor: Markdown, but for a heading the text as it stands. */
export function documentReader(
  extensions: AnyExtension[],
  inline?: InlineMode,
): (text: string) => JSONContent {
  if (inline === 'heading') return (text) => paragraph(text ? [{ type: 'text', text }] : []);
  const markedOptions = inline && { tokenizer: new ItemTokenizer() };
  const manager = new MarkdownManager({ extensions, markedOptions });
  return (text) => {
    const document = manager.parse(text);
    return document.content?.length ? document : paragraph([]);
  };
}
