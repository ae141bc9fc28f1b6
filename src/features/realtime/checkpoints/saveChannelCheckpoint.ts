import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { channel } from '../channel/channel.ts';
import { runningContent } from '../events/runningContent.ts';
import type { ConferenceRealtimeCheckpoint } from './conferenceCheckpoint.ts';
import { saveConferenceCheckpoint } from './keepCheckpoint.ts';

/** Returns undefined if the recording doesn't belong to a conference. */
function currentCheckpoint(): ConferenceRealtimeCheckpoint | undefined {
  const { session, managed } = channel;
  const { conference, identity, id, momentId, runId, traceId } = session;
  if (!conference || !identity || !id) return undefined;
  const { segments, partial: partialSegment, summary: liveSummary } = runningContent();
  return {
    ...conference,
    sessionId: id,
    ...(managed && { recordingProtocolVersion: 1, recordingId: managed.id }),
    responseSequence: String(session.serverSequence),
    audioSequence: String(session.audioSequence),
    traceId,
    momentId,
    runId,
    identity,
    isMicrophoneOff: useRecorderStore.getState().isMicrophoneOff,
    segments,
    partialSegment,
    liveSummary,
    updatedAt: Date.now(),
  };
}

/**
 * Saves the state of a running conference recording. With `immediate`, doesn't wait, because the page may be closed.
 */
export function saveChannelCheckpoint(immediate = false): void {
  const checkpoint = currentCheckpoint();
  if (checkpoint) saveConferenceCheckpoint(checkpoint, immediate);
}
