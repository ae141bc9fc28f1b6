import { LiveSummaryBlockKind } from '#schema/agent/summary/v1/live_summary_pb.ts';
import type { RunEvent } from '#schema/agent/summary/v1/run_events_pb.ts';
import { harbour } from '../sample/conferences/harbour.ts';
import { segmentsOf, summaryAfter } from '../sample/conferences/talkTexts.ts';
import type { Store } from '../store.ts';

interface TimedEvent {
  /** In milliseconds after the beginning of the talk. */
  atMs: number;
  event: RunEvent['event'] | Parameters<Store['runEvents']['add']>[2];
}

/** Returns the beginning of a line, up to the given share of its words. */
function beginningOf(text: string, share: number): string {
  const words = text.split(' ');
  return words.slice(0, Math.ceil(words.length * share)).join(' ');
}

/**
 * Returns the events of the sample talk in their order. Each line grows in steps, is completed, and may extend the live
 * summary.
 */
export function sampleTalkEvents(runId: string): TimedEvent[] {
  const segments = segmentsOf(harbour, runId);
  const events = segments.flatMap((segment, index): TimedEvent[] => {
    const { startMs, durationMs = 0n, text, translations, ...about } = segment;
    const line = { ...about, $typeName: undefined, startMs, durationMs };
    const partial = (share: number): TimedEvent => ({
      atMs: Number(startMs) + Number(durationMs) * share,
      event: { case: 'asrPartial', value: { ...line, text: beginningOf(text, share) } },
    });
    const atMs = Number(startMs + durationMs);
    const final: TimedEvent = {
      atMs,
      event: { case: 'asrFinal', value: { ...line, text, translations } },
    };
    const lines = [partial(0.25), partial(0.5), partial(0.75), final];

    const summaryBefore = summaryAfter(
      harbour,
      segments.slice(0, index),
      LiveSummaryBlockKind.INFO,
    );
    const summary = summaryAfter(harbour, segments.slice(0, index + 1), LiveSummaryBlockKind.INFO);
    if (summary.upserts.length === summaryBefore.upserts.length) return lines;
    const change = { case: 'blocks' as const, value: summary };
    const value = { revision: BigInt(index + 1), change };
    return [...lines, { atMs, event: { case: 'liveSummary', value } }];
  });
  const endMs = events.at(-1)!.atMs + 2000;
  return [...events, { atMs: endMs, event: { case: 'sessionCompleted', value: {} } }];
}
