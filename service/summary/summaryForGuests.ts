import { speakersOfNames } from '#models/summary/speakersOfNames.ts';
import {
  type SummarizeDocument,
  SummarizeDocumentSchema,
} from '#schema/agent/summary/v1/document_pb.ts';
import type { RunSpeakerMap } from '#schema/agent/summary/v1/speaker_map_pb.ts';
import type { TranscriptSegment } from '#schema/agent/summary/v1/transcript_pb.ts';
import { speakerIn } from './nameSpeakers.ts';
import { redactForGuests } from './redactForGuests.ts';

/** Current data of the moment to which the summary belongs. */
interface CurrentMoment {
  title: string;
  /** Lines of the current transcript, with their times in the recording that guests can play. */
  segments: TranscriptSegment[];
  speakers?: RunSpeakerMap;
}

interface Quote {
  text?: string;
  transcriptRange: { segmentId?: string };
}

interface NamedSpeaker {
  speakerId?: string;
  sourceSpeakerId?: string;
  displayName: string;
}

/**
 * Returns the summary with the current names of the moment and its speakers. Quotes that are no longer in the
 * transcript are removed.
 */
export function summaryForGuests(
  document: SummarizeDocument,
  { title, segments, speakers }: CurrentMoment,
): SummarizeDocument {
  const linesById = new Map(segments.map((line) => [line.segmentId, line]));
  const transcript = segments.map(({ text }) => text).join('\n');

  /** Returns a quote with its current time, or undefined if its line was deleted. Leaves out a text that has changed. */
  function updateQuote({ text = '', ...source }: Quote) {
    const isUnchanged = text !== '' && transcript.includes(text);
    const line =
      linesById.get(source.transcriptRange.segmentId ?? '') ??
      (isUnchanged ? segments.find((each) => each.text.includes(text)) : undefined);
    if (!line) return undefined;
    const { segmentId, startMs = 0n, durationMs = 0n } = line;
    const transcriptRange = {
      segmentId,
      startMs: String(startMs),
      durationMs: String(durationMs),
    };
    return { ...source, transcriptRange, ...(isUnchanged && { text }) };
  }

  /** Returns a speaker with the current name. */
  function updateSpeaker(speaker: NamedSpeaker) {
    const knownSpeaker =
      speakers && speakerIn(speakers, speaker.sourceSpeakerId || speaker.speakerId);
    if (!knownSpeaker) return speaker;
    return { ...speaker, speakerId: knownSpeaker.speakerId, displayName: knownSpeaker.displayName };
  }

  /** Replaces the name of a person, for example the owner of a task, by the current name of the speaker beside it. */
  function updateNames(holder: object) {
    const names = Object.entries(speakersOfNames).flatMap(([name, member]) => {
      const speaker = (holder as Record<string, NamedSpeaker | undefined>)[member];
      return name in holder && speaker?.displayName ? [[name, speaker.displayName]] : [];
    });
    return { ...holder, ...Object.fromEntries(names) };
  }

  const shown = redactForGuests(SummarizeDocumentSchema, document, (value) => {
    // Removed entries leave holes in the array, which `filter` skips.
    if (Array.isArray(value)) return value.filter(() => true);
    if (typeof value !== 'object' || value === null) return value;
    if ('transcriptRange' in value) return updateQuote(value as Quote);
    return updateNames('displayName' in value ? updateSpeaker(value as NamedSpeaker) : value);
  });
  return { ...shown, title, annotatedTitle: undefined };
}
