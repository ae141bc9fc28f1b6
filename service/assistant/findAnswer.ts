import type { MessageInitShape } from '@bufbuild/protobuf';
import { EvidenceRefSource } from '#schema/common/v1/evidence_pb.ts';
import type { ProfileChatReferenceSchema } from '#schema/vorlane/profile/v1/chat_reference_pb.ts';
import type { Collections } from '../collections.ts';
import type { Store } from '../store.ts';
import { withoutMark } from '../summary/summarize.ts';

type Reference = MessageInitShape<typeof ProfileChatReferenceSchema>;

const askingWords = new Set(
  'the and for what when where which whose about does have with from this that they there were could would should last talk said tell know'.split(
    ' ',
  ),
);

/** In lower case: it says what a question is about, not only that it is one. */
export const isTelling = (word: string) => !askingWords.has(word);

/** So many words say what a question is about. Each more would be looked for in everything that was said. */
const mostWords = 50;

/** What to look for: the longer words and the names, and of Chinese each two characters. */
export function wordsOf(question: string) {
  const words = question.match(/\p{Script=Han}{2}|\p{L}{4,}|(?<!^)\p{Lu}\p{L}{2}/gu) ?? [];
  const telling = words.map((word) => word.toLowerCase()).filter(isTelling);
  return [...new Set(telling)].slice(0, mostWords);
}

/** A conversation, and in whose place the user reads it. */
interface Conversation {
  id: bigint;
  reader: number;
}

export const ownConversations = ({ moments }: Collections, uid: number): Conversation[] =>
  moments.ids(uid).map((id) => ({ id: BigInt(id), reader: uid }));

/** With less than this part of the best one's rank, a conversation only happens to have a word in common. */
const closeToBest = 0.5;

/** Looks for the words of a question in the conversations: in their titles, their people and what was said. */
export async function findAnswer(
  { collections, search }: Pick<Store, 'collections' | 'search'>,
  question: string,
  { among, areNamed }: { among: Conversation[]; areNamed?: boolean },
) {
  const { moments, transcripts } = collections;
  const words = wordsOf(question);
  const hitsIn = (text: string) => words.filter((word) => text.toLowerCase().includes(word)).length;
  const byHits = (one: string, other: string) => hitsIn(other) - hitsIn(one);
  const readers = [...new Set(among.map(({ reader }) => reader))];
  const found = await Promise.all(
    readers.map((reader) => search.rank(reader, words.join(' '), 'OR')),
  );
  const ranks = new Map(found.flatMap((each) => [...each]));
  const ranked = among
    .map((each) => ({ ...each, rank: ranks.get(String(each.id)) ?? 0 }))
    // Of a conversation that the user names, the first words are better than none.
    .filter(({ rank }) => rank > 0 || areNamed)
    .sort((one, other) => other.rank - one.rank);

  const references: Reference[] = [];
  let most = 0;
  for (const { id, reader, rank } of ranked) {
    if (references.length === 3 || rank < most * closeToBest) break;
    const transcript = transcripts.find(reader, id);
    const [best] =
      transcript?.segments.toSorted((one, other) => byHits(one.text, other.text)) ?? [];
    if (!transcript || !best) continue;
    most ||= rank;
    const place = { transcriptRevision: transcript.revision, segmentIds: [best.segmentId] };
    references.push({
      source: EvidenceRefSource.VORLANE_MOMENT,
      externalId: String(id),
      title: moments.find(reader, id)?.moment?.title,
      // A note that was edited is one segment with many lines.
      content: best.text.split('\n').toSorted(byHits)[0],
      sourceAnchor: { locator: { case: 'momentTranscript', value: place } },
    });
  }
  const quotes = references.map(
    ({ title, content }, place) => `- **${title}**: “${withoutMark(content!)}” [${place + 1}]`,
  );
  const answer =
    quotes.length > 0
      ? `No language model answers on this machine, but this is what your conversations have about it:\n\n${quotes.join('\n')}`
      : 'No language model answers on this machine, and none of the conversations that were searched has these words.';
  return { answer, references };
}
