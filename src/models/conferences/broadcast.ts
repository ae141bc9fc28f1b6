import { isId } from '#base/isId.ts';
import { enumWord, type WordOf } from '#schema/readers/enumWords.ts';
import type {
  ConferenceBroadcast,
  ConferenceBroadcastList,
} from '#schema/vorlane/conference/v1/broadcast_pb.ts';
import {
  type ConferenceReplayMedia,
  ConferenceReplayMediaKind as ConferenceReplayMediaKindEnum,
  ConferenceReplayMediaStatus as ConferenceReplayMediaStatusEnum,
} from '#schema/vorlane/conference/v1/replay_pb.ts';
import { toCursorPage } from '#transport/calls/pages.ts';
import { invalidReply, requirePart, timestampToIso } from '#transport/calls/replyChecks.ts';

export type ConferenceReplayKind = WordOf<typeof ConferenceReplayMediaKindEnum>;
export type ConferenceReplayStatus = WordOf<typeof ConferenceReplayMediaStatusEnum>;

/** The audio or the video of a replay, and how much of it is ready. */
export interface ConferenceReplayMediaRecord {
  kind: ConferenceReplayKind;
  /** The status is "partial" as soon as some parts can be played. */
  status: ConferenceReplayStatus;
  duration_ms: number;
  size_bytes: number;
  part_count: number;
  ready_part_count: number;
  mime_type?: string;
  updated_at?: string;
}

/** A broadcast of a session. A session can have several. */
export interface ConferenceBroadcastRecord {
  broadcast_id: number;
  session_id: number;
  /** The number of the broadcast within its session, starting at 1. */
  sequence: number;
  started_at: string;
  ended_at?: string;
  /** Whether the page of the session shows this broadcast by default. */
  current: boolean;
  live: boolean;
  /** Whether the organizer can resume the broadcast. Undefined if the service doesn't say. */
  resumable?: boolean;
  has_minutes: boolean;
  replay?: { audio?: ConferenceReplayMediaRecord; video?: ConferenceReplayMediaRecord };
}

/** Returns a number from a response. Throws if the number is negative, or too large for an exact value. */
export function replayNumber(value: bigint | number, name: string): number {
  const number = Number(value);
  if (Number.isSafeInteger(number) && number >= 0) return number;
  throw invalidReply(`conference replay ${name} is invalid`);
}

function broadcastIdentity(value: bigint): number {
  const id = Number(value);
  if (isId(id)) return id;
  throw new Error('Invalid broadcast identity');
}

function parseReplayMedia(media: ConferenceReplayMedia): ConferenceReplayMediaRecord {
  const kind = enumWord(ConferenceReplayMediaKindEnum, media.kind);
  const status = enumWord(ConferenceReplayMediaStatusEnum, media.status);
  if (!kind || !status) throw invalidReply('conference replay metadata is invalid');
  return {
    kind,
    status,
    duration_ms: replayNumber(media.durationMs, 'duration_ms'),
    size_bytes: replayNumber(media.sizeBytes, 'size_bytes'),
    part_count: media.partCount,
    ready_part_count: media.readyPartCount,
    mime_type: media.mimeType || undefined,
    updated_at: timestampToIso(media.updatedAt),
  };
}

export function parseConferenceBroadcast(
  broadcast: ConferenceBroadcast,
): ConferenceBroadcastRecord {
  const { replay } = broadcast;
  return {
    started_at: requirePart(timestampToIso(broadcast.startedAt), 'broadcast.started_at'),
    replay: replay && {
      audio: replay.audio && parseReplayMedia(replay.audio),
      video: replay.video && parseReplayMedia(replay.video),
    },
    broadcast_id: broadcastIdentity(broadcast.broadcastId),
    session_id: broadcastIdentity(broadcast.sessionId),
    sequence: broadcast.sequence,
    ended_at: timestampToIso(broadcast.endedAt),
    current: broadcast.current,
    live: broadcast.live,
    resumable: broadcast.resumable,
    has_minutes: broadcast.hasMinutes,
  };
}

/** Reads a page of broadcasts. The audience and the organizers get the same kind of response. */
export const parseBroadcastList = ({
  broadcasts: list,
}: {
  broadcasts?: ConferenceBroadcastList;
}) => toCursorPage((list?.broadcasts ?? []).map(parseConferenceBroadcast), list?.pageInfo);
