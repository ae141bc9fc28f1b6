import type { MessageInitShape } from '@bufbuild/protobuf';
import type { SummarizeTemplateSchema } from '#schema/agent/summary/v1/document_pb.ts';
import type { SourceRefSchema } from '#schema/agent/summary/v1/evidence_pb.ts';
import type { TranscriptSegment } from '#schema/agent/summary/v1/transcript_pb.ts';

/** A section of a summary that is not stored yet. */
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

/** Returns a reference to the line of the transcript on which a statement is based. */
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
