/*
 * Brings live summary updates and speaker maps from the service into the running content and the
 * speaker correction store. Updates sent directly must name the current session, while those
 * inside a run event are checked against the current run.
 */
import type { RealtimeLiveSummaryUpdate } from '#schema/agent/summary/v1/live_summary_pb.ts';
import type { RunEvent } from '#schema/agent/summary/v1/run_events_pb.ts';
import { withSummary } from '#records/live/liveContent.ts';
import { mergeNativeLiveSummaryProgress } from '#records/liveSummary/progress.ts';
import { parseSpeakerMap } from '#records/speakers/map/speakerMap.ts';
import { useSpeakerCorrectionStore } from '#features/speakers/speakerCorrectionStore.ts';
import { channel } from '../channel/channel.ts';
import { changeContent } from './runningContent.ts';

const takeUpdate = (update: RealtimeLiveSummaryUpdate): void =>
  changeContent((live) => withSummary(live, update, channel.session.id));

export function takeLiveSummary(update: RealtimeLiveSummaryUpdate): void {
  if (update.sessionId === channel.session.id) takeUpdate(update);
}

/** What the summary run tells; not of a run that an earlier session had. */
export function takeSummaryEvent({ runId, event }: RunEvent): void {
  const known = channel.session.runId;
  // If either id is empty, nothing proves that the event is from another run, so it goes on.
  if (runId && known && runId !== known) return;
  const runKey = runId || known;
  if (event.case === 'liveSummary' && channel.continuity) takeUpdate(event.value);
  // Uses the id from the event, without falling back to the current run as the speaker map does.
  if (event.case === 'nativeLiveSummaryProgress' && runId)
    changeContent((live) => ({
      ...live,
      summary: mergeNativeLiveSummaryProgress(live.summary, event.value, runId),
    }));
  if (event.case === 'speakerMapUpdated' && runKey)
    useSpeakerCorrectionStore.getState().receiveMap(runKey, parseSpeakerMap(event.value));
}
