/*
 * Passes a message of the service on to the code that applies its kind, and handles summary
 * updates and audio acknowledgements itself. The shared `channel` supplies the session, run and
 * counters by which late messages are recognised, and changes to the shown content go through
 * `changeContent`. The four recording cases need `channel.managed` and are dropped without it. An
 * event of a kind not listed in the switch has no effect.
 */
import { pcmBytesForSeconds } from '#features/continuity/pcm.ts';
import { useSpeakerCorrectionStore } from '#features/speakers/speakerCorrectionStore.ts';
import { withSummary } from '#models/live/liveContent.ts';
import {
  mergeLiveSummaryProgress,
  mergeNativeLiveSummaryProgress,
} from '#models/liveSummary/progress.ts';
import { parseSpeakerMap } from '#models/speakers/map/speakerMap.ts';
import type { RealtimeLiveSummaryUpdate } from '#schema/agent/summary/v1/live_summary_pb.ts';
import type { RunEvent } from '#schema/agent/summary/v1/run_events_pb.ts';
import type {
  RealtimeTranscribeServerMessage,
  TranscribeAudioProgress,
} from '#schema/vorlane/recording/v1/socket_pb.ts';
import { channel } from '../channel/channel.ts';
import { noteRealtimeProgress } from '../channel/progress.ts';
import { handleMomentCreated } from './momentCreated.ts';
import {
  handleCaptureGrant,
  handleRecordingConnection,
  handleRecordingSpeakerMap,
  handleRecordingState,
} from './recordingState.ts';
import { changeContent } from './runningContent.ts';
import { handleServerError } from './serverError.ts';
import { handleSummaryRun } from './summaryRun.ts';
import { handleTranscribeEvent } from './transcriptEvents.ts';

/**
 * Makes no check of its own. Callers first decide by session or by run whether the update belongs
 * here.
 */
const applySummary = (update: RealtimeLiveSummaryUpdate): void =>
  changeContent((live) => withSummary(live, update, channel.session.id));

/**
 * After a restart the channel has a new session id, so a late update for the old session is
 * dropped.
 */
function applyLiveSummary(update: RealtimeLiveSummaryUpdate): void {
  if (update.sessionId === channel.session.id) applySummary(update);
}

/** Applies an event of the summary, unless it belongs to the run of an earlier session. */
function applySummaryEvent({ runId, event }: RunEvent): void {
  const currentRunId = channel.session.runId;
  // Two known, different ids are needed to reject an event. If either is empty, the event goes on.
  if (runId && currentRunId && runId !== currentRunId) return;
  // An event without a run id counts for the current run when it brings a speaker map. Native
  // progress below needs the id in the event itself.
  const runKey = runId || currentRunId;
  if (event.case === 'liveSummary' && channel.managed) applySummary(event.value);
  if (event.case === 'nativeLiveSummaryProgress' && runId)
    changeContent((live) => ({
      ...live,
      summary: mergeNativeLiveSummaryProgress(live.summary, event.value, runId),
    }));
  if (event.case === 'speakerMapUpdated' && runKey)
    useSpeakerCorrectionStore.getState().receiveMap(runKey, parseSpeakerMap(event.value));
}

/** How much received audio stays in memory, because a new socket sends some of it again as an overlap. */
const keptSeconds = 2;

/** Deletes audio that the service has received. Returns whether the service has received more than before. */
function acceptAudioAcknowledgement({
  acknowledgedSequence,
  acceptedAudioMs,
}: TranscribeAudioProgress): boolean {
  const { counters, progress, recentAudio, sampleRate } = channel;
  const acceptedMs = Number(acceptedAudioMs);
  // The total may stay equal but not shrink. A number too large to be exact is refused as well.
  const isValid = Number.isSafeInteger(acceptedMs) && acceptedMs >= progress.acceptedAudioMs;
  // Checked before anything is written, so a refused message changes nothing. After sequence 40, a
  // repeated 40 returns false, while 41 with the same total of milliseconds is accepted.
  if (acknowledgedSequence <= counters.acknowledgedSequence || !isValid) return false;
  counters.acknowledgedSequence = acknowledgedSequence;
  progress.observe('audio', acceptedMs, Date.now());
  recentAudio.acknowledgeThrough(acknowledgedSequence, pcmBytesForSeconds(sampleRate, keptSeconds));
  return true;
}

/** Applies a message of the service to the running recording. */
export function handleRealtimeServerMessage({ event }: RealtimeTranscribeServerMessage): void {
  const { managed } = channel;
  switch (event.case) {
    case 'captureGrant':
      return managed && handleCaptureGrant(event.value, managed);
    case 'recordingSpeakerMap':
      return managed && handleRecordingSpeakerMap(event.value, managed);
    case 'recordingState':
      return managed && handleRecordingState(event.value, managed);
    case 'recordingConnection':
      return managed && handleRecordingConnection(event.value, managed);
    case 'liveSummaryProgress':
      return changeContent((live) => ({
        ...live,
        summary: mergeLiveSummaryProgress(live.summary, event.value),
      }));
    case 'liveSummary':
      return applyLiveSummary(event.value);
    case 'summaryEvent':
      return applySummaryEvent(event.value);
    case 'summaryRun':
      return handleSummaryRun(event.value);
    case 'momentCreated':
      return handleMomentCreated(event.value.momentId);
    case 'audioProgress':
      // A repeated or refused acknowledgement must not count as progress.
      if (acceptAudioAcknowledgement(event.value)) noteRealtimeProgress();
      return;
    case 'transcribe':
      return handleTranscribeEvent(event.value);
    case 'error':
      return handleServerError(event.value);
  }
}
