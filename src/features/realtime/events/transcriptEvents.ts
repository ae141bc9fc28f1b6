import type {
  TranscribeEvent,
  TranscribePartial,
  TranscribeRevision,
  TranscribeSegment,
} from '#schema/vorlane/recording/v1/transcribe_pb.ts';
import { dropLiveSummarySegments } from '#records/liveSummary/segments.ts';
import { channel } from '../channel/channel.ts';
import type { ChannelControls } from './channelControls.ts';
import { publishLiveSummary } from './publishSummary.ts';
import { publishLiveTranscript } from './publishTranscript.ts';
import { withCurrentSpeaker } from './speakers.ts';
import {
  finalLine,
  isDisplayOnly,
  type LineSource,
  partialLine,
  readRevision,
} from './transcriptLine.ts';
import {
  appendFinalTranscriptSegment,
  applyTranscriptRevision,
  realtimeFinalCoversPartial,
} from './transcriptLines.ts';

const lineSource = (): LineSource => ({
  sessionId: channel.session.id,
  audioOffsetMs: channel.counters.audioOffsetMs ?? 0,
  runId: channel.session.runId,
});

/** Whether the line belongs to audio that the recording has skipped. */
function isLeftBehind(audioSegmentId: string): boolean {
  const { continuity } = channel;
  if (!continuity?.liveOnly) return false;
  return continuity.liveEdgeRequired || audioSegmentId !== continuity.segment.segmentId;
}

/** Nobody will finish the line in progress once the audio goes on in another segment, so it stays as it is. */
function enterAudioSegment(audioSegmentId: string): void {
  const { transcript } = channel;
  const last = transcript.partialAudioSegmentId;
  if (!audioSegmentId || audioSegmentId === last) return;
  transcript.partialAudioSegmentId = audioSegmentId;
  if (!transcript.partial || !last) return;
  transcript.lines = [...transcript.lines, transcript.partial];
  transcript.partial = undefined;
  publishLiveTranscript();
}

function takePartial(
  { audioSegmentId, sequence }: TranscribeEvent,
  partial: TranscribePartial,
  controls: ChannelControls,
): void {
  const { transcript, counters, progress, session } = channel;
  if (isLeftBehind(audioSegmentId)) return;
  enterAudioSegment(audioSegmentId);
  const endMs = Number(partial.endMs);
  if (endMs > 0) {
    if (endMs < Math.max(counters.partialEndMs, progress.transcriptEndMs)) return;
    counters.partialEndMs = endMs;
  }
  const id = `partial-${session.id}-${audioSegmentId || 'legacy'}-${sequence}`;
  transcript.partial = withCurrentSpeaker(partialLine(partial, id, lineSource()));
  if (transcript.partial) controls.noteRealtimeProgress();
  publishLiveTranscript();
}

function dropPartial(): void {
  channel.transcript.partial = undefined;
  channel.counters.partialEndMs = 0;
}

function takeSegment(
  { sequence }: TranscribeEvent,
  segment: TranscribeSegment,
  controls: ChannelControls,
): void {
  const { transcript, counters, session } = channel;
  const id = `final-${session.id}-${sequence}-${transcript.lines.length}`;
  const line = withCurrentSpeaker(finalLine(segment, id, lineSource()));
  if (line) {
    controls.noteRealtimeProgress();
    transcript.lines = appendFinalTranscriptSegment(transcript.lines, line);
  }
  if (realtimeFinalCoversPartial(counters.partialEndMs, Number(segment.endMs))) dropPartial();
  publishLiveTranscript();
}

function takeRevision(revision: TranscribeRevision, controls: ChannelControls): void {
  const { transcript, session } = channel;
  if (session.conference && isDisplayOnly(revision)) return;
  const { replacedIds, newLines } = readRevision(revision, lineSource());
  if (replacedIds.length > 0 || newLines.length > 0) controls.noteRealtimeProgress();
  const shown = newLines.map(withCurrentSpeaker);
  transcript.lines = applyTranscriptRevision(transcript.lines, replacedIds, shown);
  publishLiveTranscript();
  publishLiveSummary(
    dropLiveSummarySegments(transcript.liveSummary, replacedIds, transcript.lines),
  );
}

/** A session that ends while the recording goes on is followed by another one. */
function takeCompleted(controls: ChannelControls): void {
  dropPartial();
  publishLiveTranscript();
  if (channel.capturePhase !== 'capturing') {
    channel.isTerminal = true;
    controls.teardownRealtimeAudioGraph();
    return;
  }
  // Whether a managed recording has ended is told by its state.
  if (channel.continuity) return;
  channel.counters.resendMarker = channel.recentAudio.lastSequence;
  if (controls.takeAutomaticRestart('premature_completed')) controls.restartRealtimeSession();
}

export function takeTranscribeEvent(event: TranscribeEvent, controls: ChannelControls): void {
  const { sessionId, payload } = event;
  if (sessionId && sessionId !== channel.session.id) return;
  if (payload.case === 'partial' || payload.case === 'segment')
    channel.progress.observe('transcript', Number(payload.value.endMs), Date.now());
  switch (payload.case) {
    case 'partial':
      return takePartial(event, payload.value, controls);
    case 'segment':
      return takeSegment(event, payload.value, controls);
    case 'revision':
      return takeRevision(payload.value, controls);
    case 'completed':
      return takeCompleted(controls);
    case 'error':
      return controls.endRealtimeTranscription(payload.value.message);
  }
}
