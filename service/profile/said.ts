import { timestampMs } from '@bufbuild/protobuf/wkt';
import { SpeakerSubject } from '#schema/agent/summary/v1/speaker_pb.ts';
import { EvidenceRefSource } from '#schema/common/v1/evidence_pb.ts';
import { SourceType } from '#schema/vorlane/moment/v1/asset_pb.ts';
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

/** All that was said in the user's conversations from one time to another, the newest conversation first. */
export function linesSaid(shelves: Shelves, uid: number, from = 0, until = Date.now()): Line[] {
  const details = shelves.moments.of(uid).flatMap(({ moment, sources }) => {
    const at = moment?.occurredAt ? timestampMs(moment.occurredAt) : 0;
    return moment && from <= at && at < until ? { moment, sources, at } : [];
  });
  return details
    .sort((one, other) => other.at - one.at)
    .flatMap(({ moment: { id, title }, sources, at }) => {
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
    });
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
