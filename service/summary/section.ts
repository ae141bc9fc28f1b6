import type { MessageInitShape } from '@bufbuild/protobuf';
import type { SummarizeTemplateSchema } from '#schema/agent/summary/v1/document_pb.ts';
import type { SourceRefSchema } from '#schema/agent/summary/v1/evidence_pb.ts';
import type { TranscriptSegment } from '#schema/agent/summary/v1/transcript_pb.ts';

/** A section of a summary that is yet to be filed. */
export type Section = MessageInitShape<typeof SummarizeTemplateSchema>;
type Content = NonNullable<Section['template']>;
type Kind = NonNullable<Content['case']>;

export function section<Case extends Kind>(
  title: string,
  kind: Case,
  value: Extract<Content, { case: Case }>['value'],
): Section {
  return { title, template: { case: kind, value } as Content };
}

/** Ties a statement to the words that it rests on. */
export const sourceOf = ({
  segmentId,
  startMs,
  durationMs,
  text,
  speaker,
}: TranscriptSegment): MessageInitShape<typeof SourceRefSchema> => ({
  locator: { case: 'transcriptRange', value: { segmentId, startMs, durationMs } },
  text,
  speaker,
});
