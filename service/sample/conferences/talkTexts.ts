/*
 * Turns a sample talk into its transcript, its minutes and its live summary. `segmentsOf` comes
 * first: it joins the lines of the talk with their times, and the other two search its segments
 * for quoted words to link each point to its source. Texts are tuples in the order of
 * `talkLanguages`, so the same index selects the language everywhere.
 */
import {
  type LiveSummaryBlockKind,
  LiveSummaryBlockType,
} from '#schema/agent/summary/v1/live_summary_pb.ts';
import {
  type TranscriptSegment,
  TranscriptSegmentOrigin,
  TranscriptSegmentSchema,
} from '#schema/agent/summary/v1/transcript_pb.ts';
import { create } from '#schema/runtime.ts';
import { section, sourceOf } from '../../summary/section.ts';
import { type Talk, talkLanguages, type Words } from './talk.ts';
import { spokenOf } from './talkFiles.ts';

/**
 * `spoken` is `en`, and `translated` holds the other five languages in order.
 */
const [spoken, ...translated] = talkLanguages;

/**
 * Skips the spoken text, so that index 0 is `zh` in both lists.
 */
const translationsOf = ([, ...texts]: Words) =>
  translated.map((language, index) => ({ language, text: texts[index]! }));

const markdownOf = (words: Words) =>
  translationsOf(words).map(({ language, text }) => ({ language, markdown: text }));

/**
 * The order of the keys numbers the speakers: the first becomes `speaker-1`. Reordering them
 * changes the ids in transcript and bindings alike.
 */
const speakersIn = ({ speakers }: Talk) => Object.keys(speakers);

/** Returns the id that a speaker has in the transcript. */
const speakerIdOf = (talk: Talk, key: string) => `speaker-${speakersIn(talk).indexOf(key) + 1}`;

/** Returns which speaker of the conference each speaker in the transcript is. */
export const bindingsOf = (talk: Talk) =>
  Object.entries(talk.speakers).map(([key, { speakerId }]) => ({
    transcriptSpeakerId: speakerIdOf(talk, key),
    speakerId,
  }));

/** Returns the transcript of a talk, with segment ids that begin with the run's id. */
export function segmentsOf(talk: Talk, runId: string): TranscriptSegment[] {
  // Needs one turn for each line, in the same order. A missing turn throws.
  const { turns } = spokenOf(talk);
  return talk.lines.map(([speaker, ...words], index) =>
    create(TranscriptSegmentSchema, {
      segmentId: `${runId}-${index + 1}`,
      text: words[0],
      startMs: BigInt(turns[index]!.startMs),
      durationMs: BigInt(turns[index]!.durationMs),
      origin: TranscriptSegmentOrigin.GENERATED,
      speaker: {
        speakerId: speakerIdOf(talk, speaker),
        displayName: talk.speakers[speaker]!.name,
      },
      translations: translationsOf(words),
      detectedLanguage: spoken,
    }),
  );
}

/**
 * Finds the first segment that contains the words exactly, or returns an empty list. Words that
 * are spoken twice therefore cite the earlier place.
 */
const quoted = (words: string, segments: TranscriptSegment[]) =>
  segments.filter(({ text }) => text.includes(words)).slice(0, 1);

/** Returns the minutes (the summary) of a talk in all languages. The spoken language comes first. */
export const minutesOf = (talk: Talk, segments: TranscriptSegment[]) =>
  talkLanguages.map((language, index) => ({
    title: talk.title[index]!,
    language,
    sections: talk.chapters.map(({ title, points }) =>
      section(title[index]!, 'fullContentTemplate', {
        sections: [
          {
            items: points.map(([words, ...texts]) => ({
              text: texts[index]!,
              sources: quoted(words, segments).map(sourceOf),
            })),
          },
        ],
      }),
    ),
  }));

/** Returns the live summary of the given part of the transcript. */
export function summaryAfter(
  talk: Talk,
  segments: TranscriptSegment[],
  kind: LiveSummaryBlockKind,
) {
  const upserts = talk.chapters.flatMap(({ title, points }, chapter) => {
    // A point appears once its quoted words were spoken. A chapter without such a point gets no
    // heading either.
    const usedPoints = points.filter(([words]) => quoted(words, segments).length > 0);
    if (usedPoints.length === 0) return [];
    const heading = {
      blockId: `chapter-${chapter + 1}`,
      blockType: LiveSummaryBlockType.SECTION_HEADING,
      kind,
      markdown: title[0],
      translations: markdownOf(title),
    };
    // Numbers count the used points, not all points: if just the second point of chapter 1 is
    // used, its id is `chapter-1-1`.
    const blocks = usedPoints.map(([words, ...texts], index) => ({
      blockId: `chapter-${chapter + 1}-${index + 1}`,
      blockType: LiveSummaryBlockType.POINT,
      kind,
      markdown: texts[0],
      translations: markdownOf(texts),
      sources: quoted(words, segments).map(sourceOf),
    }));
    return [heading, ...blocks];
  });
  // Contains all blocks for the given segments, not just those that are new since the last call.
  return { upserts, full: true };
}
