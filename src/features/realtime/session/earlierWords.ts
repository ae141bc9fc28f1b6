/*
 * Fetches the stored segments and speaker map of the current run and merges them into the running
 * content. Loading takes time, so the recording is checked again before anything is changed.
 */
import { recordingGuard } from '#features/recorderState/currentTake.ts';
import { useSpeakerCorrectionStore } from '#features/speakers/speakerCorrectionStore.ts';
import { withEarlier } from '#models/live/liveContent.ts';
import { parseSpeakerMap } from '#models/speakers/map/speakerMap.ts';
import { channel } from '../channel/channel.ts';
import { changeContent } from '../events/runningContent.ts';
import { finalLine } from '../events/transcriptLine.ts';

/** Loads and shows the part of the transcript from before this page continued the recording. */
export async function showEarlierWords(): Promise<void> {
  // The guard is taken before the first await, so that it stands for the recording that asked.
  const isSameRecording = recordingGuard();
  const { id: sessionId, runId } = channel.session;
  if (!runId) return;
  const { loadRecordingSnapshot } = await import('#models/live/runSnapshots.ts');
  const { signal } = new AbortController();
  const { segments, speakerMap } = await loadRecordingSnapshot(sessionId, runId, signal);
  // Another recording may have begun during the load, and its transcript must not receive these
  // words.
  if (!isSameRecording() || channel.session.id !== sessionId) return;

  useSpeakerCorrectionStore.getState().receiveMap(runId, parseSpeakerMap(speakerMap));
  const earlier = segments
    .map((segment) => finalLine(segment, '', { sessionId, runId, audioOffsetMs: 0 }))
    .filter((line) => line !== undefined);
  // The update works on the content as it is now, so words that arrived during the load are kept.
  changeContent((live) => withEarlier(live, earlier));
}
