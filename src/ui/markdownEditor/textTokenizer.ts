import { Tokenizer, type Tokens } from 'marked';
import { isBoldBesideLetters } from '#ui/markdown/boldBesideLetters.ts';

const nothing = () => undefined;
const lineBreak = /^<br\s*\/?>$/i;
const bold = /^\*\*([^*]+)\*\*(?!\*)/;

/** Finds in a text what its readers see: nothing that is written there may be missing in the editor. */
export class TextTokenizer extends Tokenizer {
  /** The whole text. */
  source = '';

  /** Readers see HTML as it was typed, but for a new line in a table. */
  override tag(text: string): Tokens.Tag | undefined {
    const found = super.tag(text);
    return found && lineBreak.test(found.raw) ? found : undefined;
  }

  /** "[Anna]: hello" is the address of a link only where one leads there. */
  override def(text: string): Tokens.Def | undefined {
    const found = super.def(text);
    const label = `[${found?.tag}]`;
    return this.source.toLowerCase().split(label).length > 2 ? found : undefined;
  }

  override emStrong(
    text: string,
    masked: string,
    before = '',
  ): Tokens.Em | Tokens.Strong | undefined {
    const found = super.emStrong(text, masked, before);
    if (found || before === '*') return found;
    const [raw, words = ''] = bold.exec(text) ?? [];
    if (!raw || !isBoldBesideLetters(words)) return undefined;
    return { type: 'strong', raw, text: words, tokens: this.lexer.inlineTokens(words) };
  }
}
Object.assign(TextTokenizer.prototype, { html: nothing });

/** Knows no blocks, so that an item that begins with "1. May" stays what it is. */
export class ItemTokenizer extends TextTokenizer {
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
  def: nothing,
  table: nothing,
});
