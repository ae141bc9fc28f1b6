import { timestampNow } from '@bufbuild/protobuf/wkt';
import {
  GetTemporalRecallRequestSchema,
  GetTemporalRecallResponseSchema,
  TemporalRecallScope,
  TemporalRecallState,
} from '#schema/vorlane/profile/v1/temporal_recall_pb.ts';
import type { Controller } from '../controller.ts';
import { dayMs } from '../core/days.ts';
import { read, reply } from '../core/messages.ts';
import type { ApiRequest } from '../core/routeTypes.ts';
import { dayFormatter } from './dayFormatter.ts';
import { countSince, evidenceOf, type Line, linesSaid, playbackOf } from './spokenLines.ts';
import { textsFor } from './texts/profileTexts.ts';

/** Conversations are included if they took place at most this many days before or after the wanted day. */
const nearDays = 3;

/**
 * Returns the same day of an earlier month, in milliseconds since the epoch. In a shorter month, this may be its last
 * day.
 */
function monthsBefore(day: string, months: number): number {
  const date = new Date(`${day}T12:00:00Z`);
  const dayOfMonth = date.getUTCDate();
  date.setUTCMonth(date.getUTCMonth() - months, 1);
  const last = new Date(Date.UTC(date.getUTCFullYear(), date.getUTCMonth() + 1, 0)).getUTCDate();
  return date.setUTCDate(Math.min(dayOfMonth, last));
}

/**
 * Handles requests for memories: something that the user said about a year ago, and something from about a month ago.
 */
export const recall: Controller = ({ collections }) => {
  async function get(call: ApiRequest) {
    const { day, timeZone } = read(GetTemporalRecallRequestSchema, call);
    const dayOf = dayFormatter(timeZone);
    const { sinceThen } = textsFor(call.headers['accept-language']);

    /**
     * Returns what the user said around that day. Lines with sound come first, then the closest conversation, then the
     * longest text.
     */
    async function lineNear(months: number): Promise<Line | undefined> {
      const wantedDay = monthsBefore(day, months);
      const [from, until] = [wantedDay - nearDays * dayMs, wantedDay + nearDays * dayMs + 1];
      const near = await linesSaid(collections, call.uid, from, until);
      return near
        .filter(({ isUser }) => isUser)
        .sort(
          (one, other) =>
            Number(Boolean(other.moment.assetId)) - Number(Boolean(one.moment.assetId)) ||
            Math.abs(one.at - wantedDay) - Math.abs(other.at - wantedDay) ||
            other.text.length - one.text.length,
        )[0];
    }

    async function look(
      steps: readonly number[],
      first: TemporalRecallScope,
      later: TemporalRecallScope,
    ) {
      for (const [index, months] of steps.entries()) {
        const line = await lineNear(months);
        if (!line) continue;
        return [
          {
            recallId: `recall-${line.segmentId}`,
            scope: index === 0 ? first : later,
            occurredOn: dayOf(line.at),
            headline: line.text,
            comparison: sinceThen(countSince(collections, call.uid, line.at)),
            playback: playbackOf(line),
            evidence: [evidenceOf(line)],
          },
        ];
      }
      return [];
    }

    const { LAST_YEAR, EARLIER_YEAR, LAST_MONTH, EARLIER_MONTH } = TemporalRecallScope;
    const yearly = await look([12, 24, 36], LAST_YEAR, EARLIER_YEAR);
    const monthly = await look([1, 2, 3, 4, 5, 6], LAST_MONTH, EARLIER_MONTH);
    const hasAny = yearly.length + monthly.length > 0;
    return reply(GetTemporalRecallResponseSchema, {
      recall: {
        yearly,
        monthly,
        state: hasAny ? TemporalRecallState.READY : TemporalRecallState.EMPTY,
        generatedAt: timestampNow(),
      },
    });
  }
  return { calls: [['GET', '/profile/temporal-recall', 'user', get]] };
};
