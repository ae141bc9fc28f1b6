import type { MessageInitShape } from '@bufbuild/protobuf';
import { EvidenceRefSource } from '#schema/common/v1/evidence_pb.ts';
import type { ProfileChatReferenceSchema } from '#schema/vorlane/profile/v1/chat_reference_pb.ts';
import type { LanguageCode } from '#i18n/supportedLanguages.ts';
import type { Collections } from '../collections.ts';
import { queryTermsOf } from '../moments/search.ts';
import type { Store } from '../store.ts';
import { withoutMark } from '../summary/summarize.ts';
import { hitsOf, wordsOf } from './questionWords.ts';
import { assistantTexts } from './texts/assistantTexts.ts';

type Reference = MessageInitShape<typeof ProfileChatReferenceSchema>;

/** A conversation, and the id of the user who owns it. In a project, the owner may be another member. */
interface Conversation {
  id: bigint;
  reader: number;
}

export const ownConversations = ({ moments }: Collections, uid: number): Conversation[] =>
  moments.ids(uid).map((id) => ({ id: BigInt(id), reader: uid }));

/**
 * Conversations that rank below this share of the best one are left out. They share a word with the question only by
 * chance.
 */
const closeToBest = 0.5;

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

/**
 * Searches titles, speakers and transcripts of conversations for the words of a question, and quotes the best lines.
 */
export async function findAnswer(
  { collections, search }: Pick<Store, 'collections' | 'search'>,
  question: string,
  { among, areNamed, language }: Search,
) {
  const { moments, transcripts } = collections;
  const asked = wordsOf(question);
  const readers = [...new Set(among.map(({ reader }) => reader))];
  const found = await Promise.all(
    readers.map((reader) => search.rank(reader, asked.join(' '), 'OR')),
  );
  const otherNames = readers.flatMap((reader) =>
    asked.flatMap((word) => search.otherNames(reader, [word])),
  );
  const words = [
    ...new Set([...asked, ...queryTermsOf(otherNames.join('\n')).map(([term]) => term)]),
  ];
  const ranks = new Map(found.flatMap((each) => [...each]));
  const ranked = among
    .map((each) => ({ ...each, rank: ranks.get(String(each.id)) ?? 0 }))
    // A conversation that the user has named is quoted even if it shares no word with the question.
    .filter(({ rank }) => rank > 0 || areNamed)
    .sort((one, other) => other.rank - one.rank);

  const references: Reference[] = [];
  let most = 0;
  for (const { id, reader, rank } of ranked) {
    if (references.length === 3 || rank < most * closeToBest) break;
    const transcript = transcripts.find(reader, id);
    const segments = transcript?.segments ?? [];
    const speakers = segments.map(({ speaker }) => speaker?.displayName ?? '');
    const people = [...new Set(speakers)].join('\n');
    // Don't search the text for names of speakers. "What did Anna promise?" asks for Anna's own lines, not for lines
    // that mention her.
    const subject = words.filter((word) => hitsOf([word], people) === 0);
    const best = bestOf(
      segments,
      ({ speaker, text }) => 2 * hitsOf(words, speaker?.displayName ?? '') + hitsOf(subject, text),
    );
    if (!transcript || !best) continue;
    most ||= rank;
    const place = { transcriptRevision: transcript.revision, segmentIds: [best.segmentId] };
    references.push({
      source: EvidenceRefSource.VORLANE_MOMENT,
      externalId: String(id),
      title: moments.find(reader, id)?.moment?.title,
      // An edited note is one segment with many lines, so only its best line is quoted.
      content: bestOf(best.text.split('\n'), (line) => hitsOf(words, line)),
      sourceAnchor: { locator: { case: 'momentTranscript', value: place } },
    });
  }
  const quotes = references.map(
    ({ title, content }, place) => `- **${title}**: ${quoted(content!)} [${place + 1}]`,
  );
  const { found: before, notFound } = assistantTexts[language];
  const answer = quotes.length > 0 ? `${before}\n\n${quotes.join('\n')}` : notFound;
  return { answer, references };
}
