/*
 * Answers chat questions about a broadcast with literal quotes of its public transcript lines. In
 * quoteAnswer, the lines from linesOf pass through linesFor, which picks the relevant ones; these
 * become the text of the answer and its sources, and knowledgeOf adds earlier material on the same
 * speakers. All times are positions in the replay, not in a single recording. quotesDeleted goes
 * the other way: it takes a message and checks its quotes against the lines that are public now.
 */
import type { MessageInitShape } from '@bufbuild/protobuf';
import type { TranscriptSegment } from '#schema/agent/summary/v1/transcript_pb.ts';
import { EvidenceRefSource } from '#schema/common/v1/evidence_pb.ts';
import type { ConferenceBroadcast } from '#schema/vorlane/conference/v1/broadcast_pb.ts';
import type {
  ConferenceChatCompletedSchema,
  ConferenceChatMessageSchema,
  ConferenceChatRequest,
  ConferenceChatSourceSchema,
  ConferenceChatTranscriptSourceSchema,
} from '#schema/vorlane/conference/v1/chat_pb.ts';
import type { AssistantTexts } from '../assistant/texts/texts.ts';
import { timestampOf } from '../core/days.ts';
import type { Store } from '../store.ts';
import { broadcastRecordingOf } from './broadcastRecording.ts';
import { findLines } from './findLines.ts';
import { linesOf } from './publicParts.ts';

export type Answer = MessageInitShape<typeof ConferenceChatCompletedSchema>;
type BroadcastRef = Pick<ConferenceBroadcast, 'broadcastId'>;

/**
 * Minutes are not carried into hours, and fractions of a second are dropped: 65,900 ms gives
 * "1:05", and 3,725,000 ms gives "62:05".
 */
const clock = (startMs: bigint) => {
  const seconds = Math.floor(Number(startMs) / 1000);
  return `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, '0')}`;
};

/** Returns a quote of a line, from which clients can open the line. */
export const quoteOf = (
  { broadcastId }: BroadcastRef,
  { segmentId, startMs, durationMs, speaker, text }: TranscriptSegment,
): MessageInitShape<typeof ConferenceChatTranscriptSourceSchema> => ({
  broadcastId,
  segmentId,
  startMs,
  durationMs,
  speaker: speaker?.displayName,
  excerpt: text,
});

/** Returns a function that checks whether a message quotes lines that were deleted from the broadcast. */
export function quotesDeleted(store: Store, { broadcastId }: BroadcastRef) {
  // Built once, so that the returned function can check many messages cheaply. It does not notice
  // lines that are deleted afterwards.
  const said = new Set(linesOf(store, { broadcastId }).map(({ segmentId }) => segmentId));
  // One missing line is enough, be it the message's own transcript or one of its sources. Sources
  // without a segmentId and quotes from other broadcasts are passed over, because the set knows
  // nothing about them.
  return ({ transcript, sources = [] }: MessageInitShape<typeof ConferenceChatMessageSchema>) =>
    [transcript, ...sources.map(({ source }) => source?.value)].some(
      (quoted) =>
        quoted &&
        'segmentId' in quoted &&
        quoted.broadcastId === broadcastId &&
        !said.has(quoted.segmentId!),
    );
}

/** Returns what the speakers of the quoted lines have said on other occasions. */
function knowledgeOf(
  store: Store,
  broadcast: ConferenceBroadcast,
  quoted: TranscriptSegment[],
): MessageInitShape<typeof ConferenceChatSourceSchema>[] {
  const { bindings, knowledge = [] } = broadcastRecordingOf(store, broadcast)!;
  const speakers = quoted.map(({ speaker }) => speaker?.speakerId);
  // The lines and the knowledge identify speakers by different ids, and the bindings lead from the
  // transcript's id to the other one.
  const listed = bindings
    .filter(({ transcriptSpeakerId }) => speakers.includes(transcriptSpeakerId))
    .map(({ speakerId }) => speakerId);
  return knowledge
    .filter(({ speakerId }) => listed.includes(speakerId))
    .map(({ speakerId, publishedAt, ...about }) => ({
      source: {
        case: 'knowledge',
        value: {
          ...about,
          source: EvidenceRefSource.VORLANE_CONFERENCE_SPEAKER_HISTORY,
          speakerAuthorityId: speakerId,
          publishedAt: timestampOf(publishedAt),
        },
      },
    }));
}

/** Returns the lines that answer a question: those around the line that the user has quoted, or else those it matches. */
function linesFor({ message, transcript }: ConferenceChatRequest, lines: TranscriptSegment[]) {
  // Without a quoted line, or if that line is no longer public, nothing matches and the message
  // itself is searched for.
  const quoted = lines.findIndex(({ segmentId }) => segmentId === transcript?.segmentId);
  if (quoted < 0) return findLines(lines, message);
  const around = lines.slice(Math.max(0, quoted - 1), quoted + 2);
  return around.map((segment) => ({ segment, text: segment.text }));
}

/** Answers a question with quotes from a broadcast. */
export function quoteAnswer(
  store: Store,
  request: ConferenceChatRequest,
  broadcast: ConferenceBroadcast | undefined,
  texts: AssistantTexts,
): Answer {
  const lines = broadcast ? linesOf(store, broadcast) : [];
  const found = linesFor(request, lines);
  if (!broadcast || found.length === 0) return { text: texts.notSaid };
  // The bare ">" keeps the text and its speaker in one Markdown quote, but in separate paragraphs.
  const said = found.map(
    ({ segment, text }) =>
      `> ${text}\n>\n> — ${segment.speaker?.displayName}, ${clock(segment.startMs)}`,
  );
  const segments = found.map(({ segment }) => segment);
  const quotes = segments.map((segment) => ({
    source: { case: 'transcript' as const, value: quoteOf(broadcast, segment) },
  }));
  // contextSequence counts all public lines at this moment, not the quoted ones: 3 quotes from 40
  // lines give 40.
  return {
    text: `${texts.said}\n\n${said.join('\n\n')}`,
    sources: [...quotes, ...knowledgeOf(store, broadcast, segments)],
    contextSequence: BigInt(lines.length),
  };
}
