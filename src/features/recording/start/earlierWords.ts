/*
 * Puts the stored transcript of a continued recording in front of the lines that this page has
 * heard itself. It loads the snapshot of the current run, passes on its speaker map, turns the
 * segments into lines and publishes the joined transcript.
 */
import { channel } from '#features/realtime/channel/channel.ts';
import { publishLiveTranscript } from '#features/realtime/events/publishTranscript.ts';
import { withCurrentSpeaker } from '#features/realtime/events/speakers.ts';
import { finalLine } from '#features/realtime/events/transcriptLine.ts';
import { recordingGuard } from '#features/recorder/current.ts';
import { parseSpeakerMap } from '#records/speakers/map/speakerMap.ts';
import { useSpeakerCorrectionStore } from '#features/speakers/speakerCorrectionStore.ts';

/** Shows what earlier pages have heard of this recording before what is said now. */
export async function showEarlierWords(): Promise<void> {
  const isSameRecording = recordingGuard();
  const { id: sessionId, runId } = channel.session;
  if (!runId) return;
  const { loadRecordingSnapshot } = await import('#features/realtime/snapshots.ts');
  const { signal } = new AbortController();
  const { segments, speakerMap } = await loadRecordingSnapshot(sessionId, runId, signal);
  // The user may have ended this recording or begun another while the snapshot was loading. Its
  // words must not appear there.
  if (!isSameRecording() || channel.session.id !== sessionId) return;

  useSpeakerCorrectionStore.getState().receiveMap(runId, parseSpeakerMap(speakerMap));
  const { transcript } = channel;
  // Read after the loading, so lines that arrived meanwhile count too. With b and c shown and a
  // and b stored, only a is added, and the result is a, b, c.
  const shown = new Set(transcript.lines.map(({ id }) => id));
  const earlier = segments
    .map((segment) => finalLine(segment, '', { sessionId, runId, audioOffsetMs: 0 }))
    .filter((line) => line && !shown.has(line.id))
    .map((line) => withCurrentSpeaker(line!));
  transcript.lines = [...earlier, ...transcript.lines];
  publishLiveTranscript();
}
