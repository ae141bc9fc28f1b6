import { text } from 'node:stream/consumers';
import {
  type TranscriptSegment,
  TranscriptSegmentSchema,
} from '#schema/agent/summary/v1/transcript_pb.ts';
import { create } from '#schema/runtime.ts';
import type { ProfileChatRequest } from '#schema/vorlane/profile/v1/chat_stream_pb.ts';
import { findLines } from '../conferences/findLines.ts';
import type { Store } from '../store.ts';
import type { QuestionContext } from './questionContext.ts';
import { assistantTexts } from './texts/assistantTexts.ts';

/** Size limit of an attached transcript. A larger file can't be a transcript from the client, so it isn't read. */
const mostBytes = 1_000_000;

interface Snapshot {
  source: string;
  segments: { text: string; speaker?: string }[];
}

function linesIn(file: string): TranscriptSegment[] | undefined {
  try {
    const { source, segments } = JSON.parse(file.slice(file.indexOf('\n'))) as Snapshot;
    if (source !== 'live_meeting_transcript') return undefined;
    return segments.map((said) =>
      create(TranscriptSegmentSchema, { text: said.text, speaker: { displayName: said.speaker } }),
    );
  } catch {
    return undefined;
  }
}

/** Answers a question about a running meeting with quotes. The client attaches the transcript up to now as a file. */
export async function quoteMeetingSoFar(
  { collections, objects }: Store,
  { content }: Pick<ProfileChatRequest, 'content'>,
  question: string,
  { uid, language }: QuestionContext,
): Promise<string | undefined> {
  for (const { part } of content) {
    const file =
      part.case === 'inputFile' ? collections.assets.find(uid, part.value.assetId) : undefined;
    if (!file || file.sizeBytes > mostBytes) continue;
    const lines = linesIn(await text(objects.stream(file.uri)));
    if (!lines) continue;
    const found = findLines(lines, question).map(({ segment }) => segment);
    const quotes = (found.length > 0 ? found : lines.slice(-3)).map(
      ({ speaker, text: said }) =>
        `- ${speaker?.displayName && `**${speaker.displayName}**: `}“${said}”`,
    );
    return `${assistantTexts[language].said}\n\n${quotes.join('\n')}`;
  }
  return undefined;
}
