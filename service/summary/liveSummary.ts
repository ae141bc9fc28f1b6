import { SummarizeTemplateSchema } from '#schema/agent/summary/v1/document_pb.ts';
import {
  LiveSummaryBlockKind,
  LiveSummaryBlockType,
  type RealtimeLiveSummaryBlock,
} from '#schema/agent/summary/v1/live_summary_pb.ts';
import { DetailLevel } from '#schema/agent/summary/v1/summary_options_pb.ts';
import type { TranscriptSegment } from '#schema/agent/summary/v1/transcript_pb.ts';
import { create } from '#schema/runtime.ts';
import { sourceOf } from './section.ts';
import { sectionTexts } from './sectionTexts.ts';
import { summarize } from './summarize.ts';

/**
 * Titles of the sections. In a live summary, the client doesn't know the kind of a section, so it can't add a title.
 */
const titles: Record<string, string> = {
  fullContentTemplate: 'The first words',
  todoTemplate: 'To do',
  questionsTemplate: 'Questions',
};

const sectionsOf = (lines: TranscriptSegment[]) =>
  summarize(lines, [], DetailLevel.CONCISE).map((section) =>
    create(SummarizeTemplateSchema, { ...section, title: titles[section.template!.case!] ?? '' }),
  );

/** Returns the summary of the lines as blocks. Each block refers to the first line with the same text. */
export function summaryBlocks(lines: TranscriptSegment[]) {
  const upserts = sectionsOf(lines).flatMap((section) => {
    const block = (blockType: LiveSummaryBlockType, text: string) => ({
      blockId: `${section.title}: ${text}`,
      blockType,
      kind: LiveSummaryBlockKind.INFO,
      markdown: text,
      sources: lines
        .filter((line) => line.text === text)
        .slice(0, 1)
        .map(sourceOf),
    });
    const points = sectionTexts(section).map((text) => block(LiveSummaryBlockType.POINT, text));
    return [block(LiveSummaryBlockType.SECTION_HEADING, section.title), ...points];
  });
  return { upserts, full: true };
}

type Block = Pick<RealtimeLiveSummaryBlock, 'blockType' | 'markdown'>;

export const summaryInMarkdown = ({ upserts }: { upserts: Block[] }) =>
  upserts
    .map(({ blockType, markdown }) =>
      blockType === LiveSummaryBlockType.POINT ? `- ${markdown}` : `\n## ${markdown}\n`,
    )
    .join('\n')
    .trim();

/** Returns the live summary of the lines. The final summary has a higher revision, even if no line was added. */
export const liveSummary = (lines: TranscriptSegment[], final = false) => ({
  revision: BigInt(lines.length + Number(final)),
  change: { case: 'blocks' as const, value: summaryBlocks(lines) },
  final,
});
