import type { MessageInitShape } from '@bufbuild/protobuf';
import { EvidenceRefSource } from '#schema/common/v1/evidence_pb.ts';
import type { ProfileChatReferenceSchema } from '#schema/vorlane/profile/v1/chat_reference_pb.ts';
import type { Shelves } from '../shelves.ts';
import { withoutMark } from '../summary/sumUp.ts';

type Reference = MessageInitShape<typeof ProfileChatReferenceSchema>;

const askingWords = new Set(
  'what when where which whose about does have with from this that they there were could would should'.split(
    ' ',
  ),
);

/** What to look for: the longer words, and of Chinese each two characters. */
export const wordsOf = (question: string) =>
  (question.toLowerCase().match(/\p{Script=Han}{2}|\p{L}{4,}/gu) ?? []).filter(
    (word) => !askingWords.has(word),
  );

/** A conversation, and in whose place the user reads it. */
interface Conversation {
  id: bigint;
  reader: number;
}

export const ownConversations = ({ moments }: Shelves, uid: number): Conversation[] =>
  moments.of(uid).map(({ moment }) => ({ id: moment!.id, reader: uid }));

/** Looks for the words of a question in what was said in the conversations. */
export function findAnswer(
  { moments, transcripts }: Shelves,
  question: string,
  { among, areNamed }: { among: Conversation[]; areNamed?: boolean },
) {
  const words = wordsOf(question);
  const hitsIn = (text: string) => words.filter((word) => text.toLowerCase().includes(word)).length;

  const lines = among.flatMap(({ id, reader }) => {
    const title = moments.find(reader, id)?.moment?.title;
    const transcript = transcripts.find(reader, id);
    if (!transcript) return [];
    const [best] = transcript.segments
      .map((segment) => ({ segment, hits: hitsIn(segment.text) }))
      .toSorted((one, other) => other.hits - one.hits);
    // Of a conversation that the user names, the first words are better than none.
    if (!best || (!best.hits && !areNamed)) return [];
    const place = { transcriptRevision: transcript.revision, segmentIds: [best.segment.segmentId] };
    const reference: Reference = {
      source: EvidenceRefSource.VORLANE_MOMENT,
      externalId: String(id),
      title,
      content: best.segment.text,
      sourceAnchor: { locator: { case: 'momentTranscript', value: place } },
    };
    return [{ reference, hits: best.hits }];
  });
  const most = Math.max(0, ...lines.map(({ hits }) => hits));
  const references = lines
    .filter(({ hits }) => hits === most)
    .map(({ reference }) => reference)
    .slice(0, 3);
  const quotes = references.map(
    ({ title, content }, place) => `- **${title}**: “${withoutMark(content!)}” [${place + 1}]`,
  );
  const answer =
    quotes.length > 0
      ? `No language model answers on this machine, but your conversations have these words:\n\n${quotes.join('\n')}`
      : 'No language model answers on this machine, and no conversation of yours has these words.';
  return { answer, references };
}
