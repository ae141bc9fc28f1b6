import type { Processor } from 'unified';

const blocks = [
  'blockQuote',
  'codeFenced',
  'codeIndented',
  'definition',
  'gfmFootnoteDefinition',
  'headingAtx',
  'htmlFlow',
  'list',
  'setextUnderline',
  'table',
  'thematicBreak',
];

/**
 * Reads a text as a single paragraph, without lists, headings or other blocks. In such a text, "24. May" is a date and
 * not an item of a list.
 */
export function oneParagraphPlugin(this: Processor): void {
  const data = this.data();
  data.micromarkExtensions = [...(data.micromarkExtensions ?? []), { disable: { null: blocks } }];
}
