import { timestampMs } from '@bufbuild/protobuf/wkt';
import { SpeakerSubject } from '#schema/agent/summary/v1/speaker_pb.ts';
import { EvidenceRefSource } from '#schema/common/v1/evidence_pb.ts';
import { SourceType } from '#schema/vorlane/moment/v1/asset_pb.ts';
import { dayMs } from '../ground/days.ts';
import type { Shelves } from '../shelves.ts';

/** Something that was said in a conversation of the user's. */
export interface Line {
  segmentId: string;
  text: string;
  startMs: number;
  durationMs: number;
  isUser: boolean;
  moment: { id: bigint; title: string; assetId?: bigint };
  /** When the conversation took place, in milliseconds since the epoch. */
  at: number;
}

/** The user's conversations from one time to another, with their times, the newest first. */
function conversations(shelves: Shelves, uid: number, from: number, until: number) {
  if (!(from < until)) return [];
  return shelves.moments.latest(uid, 'moment.occurredAt', from, until).flatMap((id) => {
    const { moment, sources } = shelves.moments.get(uid, id);
    const at = timestampMs(moment!.occurredAt!);
    return from <= at && at < until ? { moment: moment!, sources, at } : [];
  });
}

/** How many conversations were written down after that time. */
export const countSince = (shelves: Shelves, uid: number, at: number) =>
  conversations(shelves, uid, at + 1, Date.now()).filter(
    ({ moment }) => moment.transcriptRevision > 0n,
  ).length;

/** All that was said in the user's conversations from one time to another, the newest conversation first. */
export function linesSaid(shelves: Shelves, uid: number, from = 0, until = Date.now()): Line[] {
  return conversations(shelves, uid, from, until).flatMap(
    ({ moment: { id, title }, sources, at }) => {
      const assetId = sources.find(({ type }) => type === SourceType.AUDIO)?.assetId;
      const segments = shelves.transcripts.find(uid, id)?.segments ?? [];
      return segments.map(({ segmentId, text, startMs, durationMs = 0n, speaker }) => ({
        segmentId,
        text,
        startMs: Number(startMs),
        durationMs: Number(durationMs),
        isUser: speaker?.subject === SpeakerSubject.SELF,
        moment: { id, title, assetId },
        at,
      }));
    },
  );
}

/** The same for one day or month, such as "2026-03", which begins and ends earlier or later elsewhere. */
export function linesOfTime(
  shelves: Shelves,
  uid: number,
  time: string,
  dayOf: (at: number) => string,
): Line[] {
  const begins = Date.parse(time);
  const longest = (time.length > 'yyyy-mm'.length ? 1 : 31) * dayMs;
  const lines = linesSaid(shelves, uid, begins - dayMs, begins + longest + dayMs);
  return lines.filter(({ at }) => at < Date.now() && dayOf(at).startsWith(time));
}

export const countConversations = (lines: readonly Line[]) =>
  new Set(lines.map(({ moment }) => moment.id)).size;

export const countDays = (lines: readonly Line[]) =>
  new Set(lines.map(({ at }) => new Date(at).toDateString())).size;

/** How long people spoke. */
export const spokenMs = (lines: readonly Line[]) =>
  lines.reduce((sum, { durationMs }) => sum + durationMs, 0);

export const evidenceOf = ({ moment, text, at }: Line) => ({
  source: EvidenceRefSource.VORLANE_MOMENT,
  externalId: String(moment.id),
  occurredAt: { seconds: BigInt(Math.floor(at / 1000)) },
  quote: text,
});

/** The stretch of the recording in which it was said; nothing where no sound was kept. */
export const playbackOf = ({ moment, startMs, durationMs, segmentId }: Line) =>
  moment.assetId
    ? {
        momentId: moment.id,
        assetId: moment.assetId,
        startMs,
        endMs: startMs + durationMs,
        transcriptSegmentId: segmentId,
      }
    : undefined;
