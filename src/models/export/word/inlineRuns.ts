import { ExternalHyperlink, type IParagraphOptions, type ParagraphChild, TextRun } from 'docx';
import type { Parents, PhrasingContent } from 'mdast';
import { isLinkAddress } from '#base/isLinkAddress.ts';
import { plainTextOf } from '../paperMarkdown.ts';
import { fill, isRightToLeft, paragraph, type ParagraphFormat, type RunFormat } from './formats.ts';

/** Returns one `TextRun` for each line of the text. */
export const textRuns = (text: string, format: RunFormat): TextRun[] =>
  text
    .replace(/\r\n?/g, '\n')
    .split('\n')
    .map((line, index) => new TextRun({ ...format, text: line, break: index > 0 ? 1 : undefined }));

/**
 * Returns a paragraph with the inline formatting of its Markdown. The script of the text decides on which side the
 * paragraph begins.
 */
export function writtenParagraph(
  words: Parents,
  format: RunFormat,
  ...formats: ParagraphFormat[]
): IParagraphOptions {
  const fromRight = isRightToLeft(plainTextOf(words)) || undefined;
  // Each `TextRun` needs the direction as well. Otherwise, punctuation appears at the wrong end.
  const runs = inlineRuns(words, { ...format, rightToLeft: fromRight });
  return paragraph(runs, ...formats, { bidirectional: fromRight });
}

const asLink = (format: RunFormat): RunFormat => ({ ...format, color: '0969DA', underline: {} });

const inlineRuns = ({ children }: Parents, format: RunFormat): ParagraphChild[] =>
  (children as PhrasingContent[]).flatMap((word) => inlineRun(word, format));

function inlineRun(word: PhrasingContent, format: RunFormat): ParagraphChild[] {
  switch (word.type) {
    case 'strong':
      return inlineRuns(word, { ...format, bold: true, boldComplexScript: true });
    case 'emphasis':
      return inlineRuns(word, { ...format, italics: true });
    case 'delete':
      return inlineRuns(word, { ...format, strike: true });
    case 'inlineCode':
      return textRuns(word.value, { ...format, shading: fill('F0F1F3') });
    case 'break':
      return [new TextRun({ ...format, break: 1 })];
    case 'link':
      return isLinkAddress(word.url)
        ? [new ExternalHyperlink({ link: word.url, children: inlineRuns(word, asLink(format)) })]
        : inlineRuns(word, format);
    default:
      return textRuns(plainTextOf(word), format);
  }
}
