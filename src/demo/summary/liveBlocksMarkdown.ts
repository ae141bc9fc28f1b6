/*
 * Turns live summary blocks into one Markdown text, with a blank line between blocks. Each block
 * is first parsed for structured content; tables, card grids and timelines are written out from
 * that, and other blocks use their own Markdown.
 */
import { parseLiveSummaryStructuredContent } from '#features/summary/liveView/structuredContent.ts';
import type { LiveSummaryBlock } from '#models/liveSummary/model.ts';

const paragraphs = (parts: readonly string[]): string => parts.join('\n\n');

/**
 * A bare bar would end the cell early and shift the rest of the row.
 */
const tableRow = (cells: readonly string[]): string =>
  `| ${cells.map((cell) => cell.replaceAll('|', '\\|')).join(' | ')} |`;

const headings: Partial<Record<LiveSummaryBlock['block_type'], string>> = {
  title: '## ',
  section_heading: '### ',
};

function blockMarkdown(block: LiveSummaryBlock): string {
  const content = parseLiveSummaryStructuredContent(block);
  switch (content?.type) {
    case 'table': {
      const { caption, headers, rows } = content;
      // The separator row is built from the headers, so two headers give | --- | --- |. Single
      // line breaks keep the rows together as one table.
      return [caption, ...[headers, headers.map(() => '---'), ...rows].map(tableRow)].join('\n');
    }
    case 'card_grid':
      return paragraphs([
        `### ${content.label}`,
        ...content.cards.map(({ title, items }) =>
          paragraphs([`#### ${title}`, items.map((item) => `- ${item}`).join('\n')]),
        ),
      ]);
    case 'timeline':
      return [
        `### ${content.label}`,
        ...content.nodes.map(({ label, description }) => `- ${label}：${description}`),
      ].join('\n');
    // Blocks without structured content also come here; types without an entry in `headings` get
    // no prefix.
    default:
      return (headings[block.block_type] ?? '') + block.markdown;
  }
}

export const liveBlocksMarkdown = (blocks: readonly LiveSummaryBlock[]): string =>
  paragraphs(blocks.map(blockMarkdown));
