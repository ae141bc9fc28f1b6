/*
 * Reads the text line by line in one pass and collects plain lines in `paragraph`. A blank line, a
 * heading, a list item or the end of the text turns the collected lines into one `point` block.
 */
import type { LiveSummaryBlock } from './model.ts';

const headingLine = /^ {0,3}(#{1,6})\s+\S/;
const itemLine = /^ {0,3}(?:[-*+]|\d+[.)])\s+(.*\S)$/;

/**
 * Splits a summary that is a single text into blocks. Their ids continue after the number of earlier blocks, `before`.
 */
export function liveSummaryBlocksFromMarkdown(text: string, before = 0): LiveSummaryBlock[] {
  const blocks: LiveSummaryBlock[] = [];
  let paragraph: string[] = [];
  let hasTitle = false;

  // With `before` = 3, the first two blocks get the ids `md-3` and `md-4`.
  const add = (block_type: LiveSummaryBlock['block_type'], markdown: string) =>
    blocks.push({
      block_id: `md-${before + blocks.length}`,
      block_type,
      markdown,
      segment_ids: [],
    });

  const endParagraph = () => {
    const markdown = paragraph.join('\n').trim();
    if (markdown) add('point', markdown);
    paragraph = [];
  };

  for (const line of text.split('\n').map((each) => each.trimEnd())) {
    const heading = headingLine.exec(line);
    const item = itemLine.exec(line);
    if (line && !heading && !item) {
      paragraph.push(line);
      continue;
    }
    // Runs before the heading or item is added, so that blocks keep the order of the text.
    endParagraph();
    if (heading) {
      // Only the first heading with a single `#` becomes the title; later ones are section
      // headings.
      const isTitle: boolean = heading[1] === '#' && !hasTitle;
      hasTitle ||= isTitle;
      add(isTitle ? 'title' : 'section_heading', line.trim());
    } else if (item) {
      add('point', item[1]!);
    }
  }
  endParagraph();
  return blocks;
}
