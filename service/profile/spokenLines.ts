import { timestampMs } from '@bufbuild/protobuf/wkt';
import { SpeakerSubject } from '#schema/agent/summary/v1/speaker_pb.ts';
import { EvidenceRefSource } from '#schema/common/v1/evidence_pb.ts';
import { SourceType } from '#schema/vorlane/moment/v1/asset_pb.ts';
import type { Collections } from '../collections.ts';
import { dayMs } from '../core/days.ts';
import { yieldRegularly } from '../core/patience.ts';
import { dayFormatter } from './dayFormatter.ts';

/** A line from the transcript of a conversation. */
export interface Line {
  segmentId: string;
  text: string;
  startMs: number;
  durationMs: number;
  isUser: boolean;
  moment: { id: bigint; title: string; assetId?: bigint };
  /** Time of the conversation, in milliseconds since the epoch. */
  at: number;
}

/** Yields the user's conversations in a time span, newest first, without blocking the service. */
async function* conversations(collections: Collections, uid: number, from: number, until: number) {
  // An invalid date in a request becomes NaN, for which `latest` would throw.
  if (!(from < until)) return;
  const nextTurn = yieldRegularly();
  for (const id of collections.moments.latest(uid, 'moment.occurredAt', from, until)) {
    // The moment may have been deleted since the ids were read.
    const { moment, sources = [] } = collections.moments.find(uid, id) ?? {};
    const at = moment?.occurredAt ? timestampMs(moment.occurredAt) : NaN;
    if (moment && from <= at && at < until) yield { moment, sources, at };
    await nextTurn();
  }
}

/**
 * Returns the conversations from `startDay` to `endDay`, earliest first. Searches a day more on both sides, because
 * days begin earlier or later in other time zones.
 */
export async function conversationsOfDays(
  collections: Collections,
  uid: number,
  { timeZone, startDay, endDay }: { timeZone: string; startDay: string; endDay: string },
) {
  const dayOf = dayFormatter(timeZone);
  const [from, until] = [Date.parse(startDay) - dayMs, Date.parse(endDay) + 2 * dayMs];
  const found = [];
  for await (const { moment, at } of conversations(collections, uid, from, until)) {
    const day = dayOf(at);
    if (startDay <= day && day <= endDay) found.push({ day, moment });
  }
  return found.reverse();
}

/**
 * Returns how many conversations with a transcript took place after a time. Only their ids are read, because there may
 * be thousands.
 */
export function countSince(collections: Collections, uid: number, at: number): number {
  // `latest` compares whole seconds, and would otherwise also return the conversation at this time.
  const nextSecond = at + 1000;
  const since = collections.moments.latest(uid, 'moment.occurredAt', nextSecond, Date.now());
  const writtenDown = new Set(collections.transcripts.ids(uid));
  return since.filter((id) => writtenDown.has(id)).length;
}

/**
 * Returns all lines of the user's conversations in a time span, newest conversation first. `isMeant` can exclude
 * conversations by their time.
 */
export async function linesSaid(
  collections: Collections,
  uid: number,
  from = 0,
  until = Date.now(),
  isMeant = (_at: number) => true,
): Promise<Line[]> {
  const lines: Line[] = [];
  for await (const { moment, sources, at } of conversations(collections, uid, from, until)) {
    if (!isMeant(at)) continue;
    const { id, title } = moment;
    const assetId = sources.find(({ type }) => type === SourceType.AUDIO)?.assetId;
    const lineFields = { moment: { id, title, assetId }, at };
    for (const segment of collections.transcripts.find(uid, id)?.segments ?? [])
      lines.push({
        segmentId: segment.segmentId,
        text: segment.text,
        startMs: Number(segment.startMs),
        durationMs: Number(segment.durationMs ?? 0n),
        isUser: segment.speaker?.subject === SpeakerSubject.SELF,
        ...lineFields,
      });
  }
  return lines;
}

/** Returns all lines from a day or month, such as "2026-03", in the time zone of `dayOf`. */
export function linesOfTime(
  collections: Collections,
  uid: number,
  time: string,
  dayOf: (at: number) => string,
): Promise<Line[]> {
  const begins = Date.parse(time);
  const longest = (time.length > 'yyyy-mm'.length ? 1 : 31) * dayMs;
  const isThen = (at: number) => at < Date.now() && dayOf(at).startsWith(time);
  return linesSaid(collections, uid, begins - dayMs, begins + longest + dayMs, isThen);
}

export const countConversations = (lines: readonly Line[]) =>
  new Set(lines.map(({ moment }) => moment.id)).size;

export const countDays = (lines: readonly Line[]) =>
  new Set([...new Set(lines.map(({ at }) => at))].map((at) => new Date(at).toDateString())).size;

/** Returns the speaking time of all lines together. */
export const spokenMs = (lines: readonly Line[]) =>
  lines.reduce((sum, { durationMs }) => sum + durationMs, 0);

export const evidenceOf = ({ moment, text, at }: Line) => ({
  source: EvidenceRefSource.VORLANE_MOMENT,
  externalId: String(moment.id),
  occurredAt: { seconds: BigInt(Math.floor(at / 1000)) },
  quote: text,
});

/** Returns the part of the recording that contains a line, or undefined if there is no recording. */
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
