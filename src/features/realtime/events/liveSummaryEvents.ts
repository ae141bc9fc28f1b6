import type { RealtimeLiveSummaryUpdate } from '#schema/agent/summary/v1/live_summary_pb.ts';
import type { RunEvent } from '#schema/agent/summary/v1/run_events_pb.ts';
import { parseLiveSummaryUpdate } from '#records/liveSummary/messages.ts';
import { mergeNativeLiveSummaryProgress } from '#records/liveSummary/progress.ts';
import { parseSpeakerMap } from '#records/speakers/map/speakerMap.ts';
import { useSpeakerCorrectionStore } from '#features/speakers/speakerCorrectionStore.ts';
import { channel } from '../channel/channel.ts';
import { applyLiveSummaryFrame } from './liveSummaryGuard.ts';
import { publishLiveSummary } from './publishSummary.ts';

function takeUpdate(update: RealtimeLiveSummaryUpdate): void {
  const { session, transcript } = channel;
  const { id, runId } = session;
  const frame = parseLiveSummaryUpdate(update, undefined, id, transcript.speakerMap, runId);
  if (frame) publishLiveSummary(applyLiveSummaryFrame(transcript.liveSummary, frame));
}

export function takeLiveSummary(update: RealtimeLiveSummaryUpdate): void {
  if (update.sessionId === channel.session.id) takeUpdate(update);
}

/** What the summary run tells; not of a run that an earlier session had. */
export function takeSummaryEvent({ runId, event }: RunEvent): void {
  const known = channel.session.runId;
  if (runId && known && runId !== known) return;
  const runKey = runId || known;
  if (event.case === 'liveSummary' && channel.continuity) takeUpdate(event.value);
  if (event.case === 'nativeLiveSummaryProgress' && runId)
    publishLiveSummary(
      mergeNativeLiveSummaryProgress(channel.transcript.liveSummary, event.value, runId),
    );
  if (event.case === 'speakerMapUpdated' && runKey)
    useSpeakerCorrectionStore.getState().receiveMap(runKey, parseSpeakerMap(event.value));
}
