import { Lexer, type Token, type Tokens } from 'marked';
import { markdownOptions } from '#records/export/word/blocks.ts';
import { calloutOf } from '#records/export/word/callouts.ts';
import { columnWidths } from '#records/export/word/wordTable.ts';
import { quoted } from './typst.ts';

/** Gives the drawing of a diagram, if there is one left. */
type TakeDrawing = (diagram: string) => string | undefined;

/** Several pieces of a document, one behind the other. */
const joined = (pieces: readonly string[]): string => `{${pieces.join('\n')}}`;

const isFromRight = (text: string): boolean =>
  /^[^\p{L}]*[\p{Script=Hebrew}\p{Script=Arabic}]/u.test(text);

/** A text whose lines begin where its script does. */
const directed = (text: string, code: string): string =>
  isFromRight(text) ? `text(dir: rtl, ${code})` : code;

const linesOf = (text: string): string[] =>
  text.split('\n').flatMap((line, index) => [...(index > 0 ? ['linebreak()'] : []), quoted(line)]);

/** The words of a paragraph, as bold and slanted as they are written. */
const inline = (tokens: readonly Token[]): string => joined(tokens.flatMap(inlinePieces));

function inlinePieces(token: Token): string[] {
  const inside = () => inline(('tokens' in token && token.tokens) || []);
  switch (token.type) {
    case 'strong':
      return [`strong(${inside()})`];
    case 'em':
      return [`emph(${inside()})`];
    case 'del':
      return [`strike(${inside()})`];
    case 'codespan':
      return [`named(${quoted(token.text)})`];
    case 'br':
      return ['linebreak()'];
    case 'html':
      return /^<br\s*\/?>$/i.test(token.raw.trim()) ? ['linebreak()'] : linesOf(token.raw);
    case 'link':
      return [
        /^(https?|mailto):/i.test(token.href)
          ? `link(${quoted(token.href)}, ${inside()})`
          : inside(),
      ];
    case 'image':
      return linesOf(token.text || token.href);
    case 'text':
      return 'tokens' in token && token.tokens ? [inside()] : linesOf(token.text);
    case 'escape':
      return linesOf(token.text);
    default:
      return [];
  }
}

function list({ ordered, start, items, loose }: Tokens.List, take: TakeDrawing): string {
  const bodies = items.map((item) => {
    const body = joined(item.tokens.flatMap((token) => block(token, take)));
    return item.task ? `task(${item.checked}, ${body})` : body;
  });
  if (items.some(({ task }) => task)) return `stack(spacing: 0.7em, ${bodies.join(', ')})`;
  const kind = ordered ? `enum(start: ${start || 1}, ` : 'list(';
  return `${kind}tight: ${!loose}, ${bodies.join(', ')})`;
}

function table({ header, rows, align }: Tokens.Table): string {
  const widths = columnWidths([header, ...rows].map((cells) => cells.map(({ text }) => text)));
  const cellsOf = (cells: Tokens.TableCell[]) =>
    cells.map(({ text, tokens }) => directed(text, inline(tokens))).join(', ');
  return `sheet((${widths.map((width) => `${width}fr`).join(', ')},), (${align
    .map((each) => each ?? 'start')
    .join(', ')},), table.header(${cellsOf(header)}), ${rows.map(cellsOf).join(', ')})`;
}

function block(token: Token, take: TakeDrawing): string[] {
  switch (token.type) {
    case 'heading':
      return [directed(token.text, `heading(level: ${token.depth}, ${inline(token.tokens!)})`)];
    case 'paragraph':
      return [directed(token.text, `par(${inline(token.tokens!)})`)];
    case 'text': {
      const words = 'tokens' in token && token.tokens;
      return [directed(token.text, inline(words || Lexer.lexInline(token.text, markdownOptions)))];
    }
    case 'table':
      return [table(token as Tokens.Table)];
    case 'blockquote': {
      const callout = calloutOf(token as Tokens.Blockquote);
      return callout
        ? [
            `callout(${quoted(callout.label)}, rgb("#${callout.color}"), ${typstBlocks(token.tokens!.slice(1), take)})`,
          ]
        : [`quoted(${typstBlocks(token.tokens!, take)})`];
    }
    case 'list':
      return [list(token as Tokens.List, take)];
    case 'code':
      return [(token.lang === 'mermaid' && take(token.text)) || `listing(${quoted(token.text)})`];
    case 'html':
      return [`par(${joined(linesOf(token.raw.trim()))})`];
    default:
      return [];
  }
}

/** Puts Markdown blocks into those of the document engine, each apart from the others. */
export const typstBlocks = (tokens: readonly Token[], take: TakeDrawing): string =>
  joined(
    tokens.flatMap((token) =>
      token.type === 'list' ? [`block(${list(token as Tokens.List, take)})`] : block(token, take),
    ),
  );
