import {
  showFinishError,
  showLiveError,
  showTranscribeStatus,
} from '#features/recorderState/changes.ts';
import { attachConferenceMoment } from '#features/recorderState/conference/attachMoment.ts';
import type { ConferenceRecordingTarget } from '#models/conferences/target.ts';
import { resetAudioPacer } from '../audio/pacing.ts';
import { teardownRealtimeAudioGraph } from '../audio/teardown.ts';
import { channel, resetChannel, nextAudioSequence } from '../channel/channel.ts';
import { beginRealtimeDrain } from '../channel/reset.ts';
import { dropSocket } from '../channel/socket.ts';
import { runningContent } from '../events/runningContent.ts';
import type { FinishCallbacks, FinishOptions } from './finishedSession.ts';
import { createRealtimeFinishHandle, type RealtimeFinishHandle } from './finishHandle.ts';

interface RealtimeFinishPlan extends Pick<FinishCallbacks, 'onEnded'> {
  conferenceTarget?: ConferenceRecordingTarget;
}

function finishOptions(): FinishOptions {
  const { session, counters, managed, connection, queue } = channel;
  const lacksAudio = counters.isAudioIncomplete || counters.droppedFrames > 0 || queue.length > 0;
  return {
    ownerId: session.ownerId,
    isOfConference: session.conference !== undefined,
    sessionId: session.id,
    audioOffsetMs: counters.audioOffsetMs ?? 0,
    traceId: session.traceId,
    isStarted: connection.isStarted,
    stopSequence: nextAudioSequence(),
    afterSequence: session.serverSequence,
    isTerminal: channel.isTerminal,
    runId: session.runId,
    isAudioIncomplete: managed ? managed.kept.audioIncomplete : lacksAudio,
    managed,
    momentId: session.momentId,
    content: runningContent(),
  };
}

/**
 * Removes the stopped session from the channel, so that the next recording can begin. The returned handle follows the
 * session to its end.
 */
export function beginRealtimeFinish({
  conferenceTarget,
  onEnded,
}: RealtimeFinishPlan): RealtimeFinishHandle {
  teardownRealtimeAudioGraph();
  beginRealtimeDrain();
  const { connection, managed, session } = channel;
  const options = finishOptions();
  // Stored frames that haven't been sent need a new connection, which the handle opens after this socket is closed. A
  // live-only recording doesn't send them, because its upload replaces them.
  if (managed && managed.kept.transportSequence > connection.sentSequence) dropSocket();
  const handle = createRealtimeFinishHandle(connection.socket, options, {
    onMomentCreated: (momentId) => void attachConferenceMoment(momentId, conferenceTarget),
    onRunFailed: showFinishError,
    onEnded,
  });

  // Remove errors of live transcription, because the upload replaces the missing words.
  showLiveError();
  // Keep the id of the run, because open views still read it.
  Object.assign(session, { momentId: undefined, traceId: '' });
  resetChannel({ session });
  resetAudioPacer();
  showTranscribeStatus('idle');
  return handle;
}
