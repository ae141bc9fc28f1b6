import {
  LiveSummaryBlockKind,
  LiveSummaryBlockType,
  type RealtimeLiveSummaryBlock,
} from '#schema/agent/summary/v1/live_summary_pb.ts';
import { SummarizeTemplateSchema } from '#schema/agent/summary/v1/document_pb.ts';
import { DetailLevel } from '#schema/agent/summary/v1/summary_options_pb.ts';
import type { TranscriptSegment } from '#schema/agent/summary/v1/transcript_pb.ts';
import { create } from '#schema/runtime.ts';
import { sectionsInBlocks } from './blocks.ts';
import { sourceOf } from './section.ts';
import { summarize } from './summarize.ts';

/** Blocks have no kind by which a reader could call them. */
const titles: Record<string, string> = {
  fullContentTemplate: 'The first words',
  todoTemplate: 'To do',
  questionsTemplate: 'Questions',
};

const sectionsOf = (lines: TranscriptSegment[]) =>
  summarize(lines, [], DetailLevel.CONCISE).map((section) =>
    create(SummarizeTemplateSchema, { ...section, title: titles[section.template!.case!] ?? '' }),
  );

/** Every part of the summary of what was said until now, tied to the first line that says so. */
export function summaryBlocks(lines: TranscriptSegment[]) {
  const upserts = sectionsOf(lines).flatMap((section) =>
    sectionsInBlocks([section]).map(({ kind, text }) => {
      const { SECTION_HEADING, POINT } = LiveSummaryBlockType;
      return {
        blockId: `${section.title}: ${text}`,
        blockType: kind === 'heading' ? SECTION_HEADING : POINT,
        kind: LiveSummaryBlockKind.INFO,
        markdown: text,
        sources: lines
          .filter((line) => line.text === text)
          .slice(0, 1)
          .map(sourceOf),
      };
    }),
  );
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

/** The summary of what was said until now; the final one counts as one more change. */
export const liveSummary = (lines: TranscriptSegment[], final = false) => ({
  revision: BigInt(lines.length + Number(final)),
  change: { case: 'blocks' as const, value: summaryBlocks(lines) },
  final,
});
