import type { MessageInitShape } from '@bufbuild/protobuf';
import type { LanguageCode } from '#i18n/supportedLanguages.ts';
import type { TranscriptSegment } from '#schema/agent/summary/v1/transcript_pb.ts';
import { EvidenceRefSource } from '#schema/common/v1/evidence_pb.ts';
import type { ProfileChatReferenceSchema } from '#schema/vorlane/profile/v1/chat_reference_pb.ts';
import type { Collections } from '../collections.ts';
import { queryTermsOf } from '../moments/searchTerms.ts';
import type { Store } from '../store.ts';
import { withoutMark } from '../summary/summarize.ts';
import { hitsOf, wordsOf } from './questionWords.ts';
import { assistantTexts } from './texts/assistantTexts.ts';

type Reference = MessageInitShape<typeof ProfileChatReferenceSchema>;

interface Conversation {
  id: bigint;
  /** The user who owns the conversation. In a project, this may be another member. */
  ownerUid: number;
}

export const ownConversations = ({ moments }: Collections, uid: number): Conversation[] =>
  moments.ids(uid).map((id) => ({ id: BigInt(id), ownerUid: uid }));

/** Returns the item with the highest fit. Between equals, the first item wins. */
const bestOf = <Item>(items: Item[], fitOf: (item: Item) => number) =>
  items.map((item) => ({ item, fit: fitOf(item) })).toSorted((one, other) => other.fit - one.fit)[0]
    ?.item;

interface Search {
  among: Conversation[];
  /** Set when the user has named these conversations in the question. */
  areNamed?: boolean;
  /** Language of the text around the quotes. */
  language: LanguageCode;
}

/** Returns a line in quotation marks, as answers show it. */
export const quoted = (line: string) => `“${withoutMark(line)}”`;

const ownersOf = (conversations: Conversation[]): number[] => [
  ...new Set(conversations.map(({ ownerUid }) => ownerUid)),
];

/** Returns the conversations that share words with the question, the best first. */
async function rankConversations(
  search: Store['search'],
  questionWords: string[],
  { among, areNamed }: Search,
) {
  const query = questionWords.join(' ');
  const found = await Promise.all(ownersOf(among).map((uid) => search.rank(uid, query, 'OR')));
  const ranks = new Map(found.flatMap((each) => [...each]));
  return (
    among
      .map((each) => ({ ...each, rank: ranks.get(String(each.id)) ?? 0 }))
      // A conversation that the user has named is quoted even if it shares no word with the question.
      .filter(({ rank }) => rank > 0 || areNamed)
      .sort((one, other) => other.rank - one.rank)
  );
}

/** Adds the other names of the people whom the question names. */
function withOtherNames(search: Store['search'], words: string[], among: Conversation[]): string[] {
  const names = ownersOf(among).flatMap((uid) =>
    words.flatMap((word) => search.otherNames(uid, [word])),
  );
  return [...new Set([...words, ...queryTermsOf(names.join('\n')).map(([term]) => term)])];
}

/** Returns the segment of a transcript that fits best. What a person in the question has said counts twice. */
function bestSegment(segments: TranscriptSegment[], words: string[]) {
  const speakers = segments.map(({ speaker }) => speaker?.displayName ?? '');
  const people = [...new Set(speakers)].join('\n');
  // Don't search the text for names of speakers. "What did Anna promise?" asks for Anna's own lines, not for lines that
  // mention her.
  const subject = words.filter((word) => hitsOf([word], people) === 0);
  return bestOf(
    segments,
    ({ speaker, text }) => 2 * hitsOf(words, speaker?.displayName ?? '') + hitsOf(subject, text),
  );
}

const maxQuotes = 3;

/**
 * Conversations that rank below this share of the best one are left out. They share a word with the question only by
 * chance.
 */
const closeToBest = 0.5;

/**
 * Searches titles, speakers and transcripts of conversations for the words of a question, and quotes the best lines.
 */
export async function findAnswer(
  { collections, search }: Pick<Store, 'collections' | 'search'>,
  question: string,
  wanted: Search,
) {
  const { moments, transcripts } = collections;
  const questionWords = wordsOf(question);
  const ranked = await rankConversations(search, questionWords, wanted);
  const words = withOtherNames(search, questionWords, wanted.among);

  const references: Reference[] = [];
  let bestRank = 0;
  for (const { id, ownerUid, rank } of ranked) {
    if (references.length === maxQuotes || rank < bestRank * closeToBest) break;
    const transcript = transcripts.find(ownerUid, id);
    const segment = transcript && bestSegment(transcript.segments, words);
    if (!segment) continue;
    bestRank ||= rank;
    const evidence = { transcriptRevision: transcript.revision, segmentIds: [segment.segmentId] };
    references.push({
      source: EvidenceRefSource.VORLANE_MOMENT,
      externalId: String(id),
      title: moments.find(ownerUid, id)?.moment?.title,
      // An edited note is one segment with many lines, so only its best line is quoted.
      content: bestOf(segment.text.split('\n'), (line) => hitsOf(words, line)),
      sourceAnchor: { locator: { case: 'momentTranscript', value: evidence } },
    });
  }

  const quotes = references.map(
    ({ title, content }, index) => `- **${title}**: ${quoted(content!)} [${index + 1}]`,
  );
  const { found, notFound } = assistantTexts[wanted.language];
  const answer = quotes.length > 0 ? `${found}\n\n${quotes.join('\n')}` : notFound;
  return { answer, references };
}
