import type { MessageInitShape } from '@bufbuild/protobuf';
import { EvidenceRefSource } from '#schema/common/v1/evidence_pb.ts';
import type { ProfileChatReferenceSchema } from '#schema/vorlane/profile/v1/chat_reference_pb.ts';
import type { Shelves } from '../shelves.ts';

type Reference = MessageInitShape<typeof ProfileChatReferenceSchema>;

/** Looks for the longer words of a question in what the user's conversations say: in all, or only in some. */
export function findAnswer(
  { moments, transcripts }: Shelves,
  uid: number,
  question: string,
  momentIds: bigint[] = [],
) {
  const words = question.toLowerCase().match(/\p{L}{4,}/gu) ?? [];
  const references = moments.of(uid).flatMap(({ moment }): Reference[] => {
    const { id, title } = moment!;
    if (momentIds.length > 0 && !momentIds.includes(id)) return [];
    const transcript = transcripts.find(uid, id);
    const line = transcript?.segments.find(({ text }) =>
      words.some((word) => text.toLowerCase().includes(word)),
    );
    if (!line) return [];
    const { revision: transcriptRevision } = transcript!;
    const place = { transcriptRevision, segmentIds: [line.segmentId] };
    return [
      {
        source: EvidenceRefSource.VORLANE_MOMENT,
        externalId: String(id),
        title,
        content: line.text,
        sourceAnchor: { locator: { case: 'momentTranscript', value: place } },
      },
    ];
  });
  const found = references.slice(0, 3);
  const quotes = found.map(
    ({ title, content }, index) => `- **${title}**: “${content}” [${index + 1}]`,
  );
  const answer =
    found.length > 0
      ? `No language model answers on this machine, but your conversations have these words:\n\n${quotes.join('\n')}`
      : 'No language model answers on this machine, and no conversation of yours has these words.';
  return { answer, references: found };
}
