import { parseUrl } from '#base/parseUrl.ts';
import { enumWord } from '#schema/readers/enumWords.ts';
import type {
  ConferenceReplayAccess,
  ConferenceReplayAccessPart,
} from '#schema/vorlane/conference/v1/replay_access_pb.ts';
import { ConferenceReplayMediaKind as ConferenceReplayMediaKindEnum } from '#schema/vorlane/conference/v1/replay_pb.ts';
import { invalidReply, requirePart, timeOnDevice } from '#transport/calls/replyChecks.ts';
import type { HttpResponse } from '#transport/http/httpRequest.ts';
import { type ConferenceReplayKind, replayNumber } from './broadcast.ts';

export interface ConferenceReplayPart {
  part_number: number;
  /** A signed URL, which works until `expires_at`. */
  playback_url: string;
  mime_type?: string;
  duration_ms: number;
  size_bytes: number;
}

/** The URLs for playing the audio or the video of a broadcast. */
export interface ConferenceReplayAccessRecord {
  kind: ConferenceReplayKind;
  /** At least one part, in playing order. */
  parts: ConferenceReplayPart[];
  /** The time at which the URLs stop working, by the clock of this device. */
  expires_at: string;
  duration_ms: number;
}

function playbackUrl(text: string): string {
  const url = parseUrl(text);
  if (!url) throw invalidReply('conference replay playback_url is invalid');
  if (url.protocol === 'https:' || url.protocol === 'http:') return url.href;
  throw invalidReply('conference replay playback_url protocol is unsafe');
}

const parsePart = (part: ConferenceReplayAccessPart): ConferenceReplayPart => ({
  part_number: part.partNumber,
  playback_url: playbackUrl(part.playbackUrl),
  mime_type: part.mimeType || undefined,
  duration_ms: replayNumber(part.durationMs, 'part duration_ms'),
  size_bytes: replayNumber(part.sizeBytes, 'part size_bytes'),
});

export function parseReplayAccess(
  answered: ConferenceReplayAccess | undefined,
  response: Pick<HttpResponse, 'headers'>,
): ConferenceReplayAccessRecord {
  const access = requirePart(answered, 'conference replay access');
  const kind = enumWord(ConferenceReplayMediaKindEnum, access.kind);
  const expiresAt = timeOnDevice(access.expiresAt, response);
  if (!kind || !expiresAt) throw invalidReply('conference replay access is incomplete');
  const numbers = new Set<number>();
  const parts = access.parts.map((part) => {
    const { partNumber } = part;
    if (partNumber <= 0 || numbers.has(partNumber))
      throw invalidReply('conference replay part number is invalid');
    numbers.add(partNumber);
    return parsePart(part);
  });
  if (parts.length === 0) throw invalidReply('conference replay has no playable parts');
  return {
    kind,
    parts: parts.toSorted((one, other) => one.part_number - other.part_number),
    expires_at: expiresAt,
    duration_ms: replayNumber(access.durationMs, 'duration_ms'),
  };
}
