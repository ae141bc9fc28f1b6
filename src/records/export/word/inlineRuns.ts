/*
 * Turns the inline tokens that marked parses into runs and links for a docx paragraph.
 * `writtenParagraph` takes the direction from the whole text, puts it into the format and passes
 * both to `inlineRuns`, which flattens what `inlineRun` returns for each token. Nested tokens come
 * back to `inlineRuns` with a format that has grown on the way down, so the innermost text carries
 * the styles of all the tokens around it.
 */
import { isLinkAddress } from '#base/isLinkAddress.ts';
import { ExternalHyperlink, type IParagraphOptions, type ParagraphChild, TextRun } from 'docx';
import type { Token } from 'marked';
import { fill, isRightToLeft, paragraph, type ParagraphFormat, type RunFormat } from './formats.ts';

const lineBreak = (format: RunFormat) => new TextRun({ ...format, break: 1 });

/** One run for each line. */
export const textRuns = (text: string, format: RunFormat): TextRun[] =>
  text
    .replace(/\r\n?/g, '\n')
    .split('\n')
    .map((line, index) => new TextRun({ ...format, text: line, break: index > 0 ? 1 : undefined }));

/** A paragraph of words, as bold and slanted as they are written, which begins where their script does. */
export function writtenParagraph(
  { text, tokens }: { text: string; tokens: readonly Token[] },
  format: RunFormat,
  ...formats: ParagraphFormat[]
): IParagraphOptions {
  // False becomes undefined, so left-to-right text leaves the direction unset in both the runs and
  // the paragraph.
  const fromRight = isRightToLeft(text) || undefined;
  // Without a direction of its own, punctuation would stand at the wrong end.
  const runs = inlineRuns(tokens, { ...format, rightToLeft: fromRight });
  return paragraph(runs, ...formats, { bidirectional: fromRight });
}

const inlineRuns = (tokens: readonly Token[], format: RunFormat): ParagraphChild[] =>
  tokens.flatMap((token) => inlineRun(token, format));

function inlineRun(token: Token, format: RunFormat): ParagraphChild[] {
  // The added styles are spread last and join the inherited ones: an `em` inside a `strong` gets
  // bold and italics. A token without children gives an empty list.
  const inside = (more: RunFormat = {}) =>
    inlineRuns(('tokens' in token && token.tokens) || [], { ...format, ...more });
  switch (token.type) {
    case 'strong':
      return inside({ bold: true, boldComplexScript: true });
    case 'em':
      return inside({ italics: true });
    case 'del':
      return inside({ strike: true });
    case 'codespan':
      return textRuns(token.text, { ...format, shading: fill('F0F1F3') });
    case 'br':
      return [lineBreak(format)];
    case 'html':
      // Only a lone break tag such as `<br>` or `<BR />` breaks the line. Other HTML appears as
      // literal text, tags included.
      return /^<br\s*\/?>$/i.test(token.raw.trim())
        ? [lineBreak(format)]
        : textRuns(token.raw, format);
    case 'link':
      // If the address fails the check, the words of the link stay and only the address is
      // dropped.
      return isLinkAddress(token.href)
        ? [new ExternalHyperlink({ link: token.href, children: inside() })]
        : inside();
    case 'image':
      return textRuns(token.text || token.href, format);
    case 'text':
      // A text token can have children of its own, and its `text` would then show their Markdown
      // marks unparsed.
      return 'tokens' in token && token.tokens ? inside() : textRuns(token.text, format);
    case 'escape':
      return textRuns(token.text, format);
    default:
      return [];
  }
}
