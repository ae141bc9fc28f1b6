import { withInterruptedLine, withPartialLine } from '#models/live/liveContent.ts';
import type {
  TranscribeEvent,
  TranscribePartial,
} from '#schema/vorlane/recording/v1/transcribe_pb.ts';
import { teardownRealtimeAudioGraph } from '../audio/teardown.ts';
import { channel } from '../channel/channel.ts';
import { noteRealtimeProgress } from '../channel/progress.ts';
import { restartRealtimeSession, takeAutomaticRestart } from '../channel/restart.ts';
import { endRealtimeTranscription } from '../channel/transcriptionLoss.ts';
import { changeContent, dropPartial, runningContent } from './runningContent.ts';
import { type LineSource, partialLine, withTranscribed } from './transcriptLine.ts';

const lineSource = (): LineSource => ({
  sessionId: channel.session.id,
  audioOffsetMs: channel.counters.audioOffsetMs ?? 0,
  runId: channel.session.runId,
});

/** Whether the line belongs to audio that the recording has skipped. */
function isSkipped(audioSegmentId: string): boolean {
  const { managed } = channel;
  if (!managed?.liveOnly) return false;
  return managed.liveEdgeRequired || audioSegmentId !== managed.segment.segmentId;
}

/** Ends the unfinished line when the audio continues in another segment, because the service won't finish that line. */
function enterAudioSegment(audioSegmentId: string): void {
  const { counters } = channel;
  const last = counters.partialAudioSegmentId;
  if (!audioSegmentId || audioSegmentId === last) return;
  counters.partialAudioSegmentId = audioSegmentId;
  if (last) changeContent(withInterruptedLine);
}

function applyPartial(
  { audioSegmentId, sequence }: TranscribeEvent,
  partial: TranscribePartial,
): void {
  const { counters, progress, session } = channel;
  if (isSkipped(audioSegmentId)) return;
  enterAudioSegment(audioSegmentId);
  const endMs = Number(partial.endMs);
  if (endMs > 0) {
    if (endMs < Math.max(counters.partialEndMs, progress.transcriptEndMs)) return;
    counters.partialEndMs = endMs;
  }
  const id = `partial-${session.id}-${audioSegmentId || 'legacy'}-${sequence}`;
  const line = partialLine(partial, id, lineSource());
  if (line) noteRealtimeProgress();
  changeContent((live) => withPartialLine(live, line));
}

/** How much earlier a finished line may end than its unfinished version. */
const toleranceMs = 1000;

/** Whether a finished line contains the words of the unfinished one. */
const coversPartial = (finalEndMs: number): boolean => {
  const { partialEndMs } = channel.counters;
  return partialEndMs <= 0 || finalEndMs <= 0 || finalEndMs + toleranceMs >= partialEndMs;
};

function applyFinished(event: TranscribeEvent): void {
  const source = { ...lineSource(), isOfConference: channel.session.conference !== undefined };
  const before = runningContent();
  changeContent((live) => withTranscribed(live, event, source));
  if (runningContent().segments !== before.segments) noteRealtimeProgress();
  const { case: kind, value } = event.payload;
  if (kind === 'segment' && coversPartial(Number(value.endMs))) dropPartial();
}

/** Handles the end of the session. If the recording is still running, starts another session. */
function applyCompleted(): void {
  dropPartial();
  if (channel.capturePhase !== 'capturing') {
    channel.isTerminal = true;
    teardownRealtimeAudioGraph();
    return;
  }
  // The end of a managed recording is reported by its state, not by this event.
  if (channel.managed) return;
  channel.counters.resendMarker = channel.recentAudio.lastSequence;
  if (takeAutomaticRestart('premature_completed')) restartRealtimeSession();
}

export function handleTranscribeEvent(event: TranscribeEvent): void {
  const { sessionId, payload } = event;
  if (sessionId && sessionId !== channel.session.id) return;
  if (payload.case === 'partial' || payload.case === 'segment')
    channel.progress.observe('transcript', Number(payload.value.endMs), Date.now());
  switch (payload.case) {
    case 'partial':
      return applyPartial(event, payload.value);
    case 'segment':
    case 'revision':
      return applyFinished(event);
    case 'completed':
      return applyCompleted();
    case 'error':
      return endRealtimeTranscription(payload.value.message);
  }
}
