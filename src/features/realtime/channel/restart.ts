import { randomUuid } from '#base/random.ts';
import type { RealtimeAudioFrame } from '#features/continuity/audioFrame.ts';
import {
  pcmFramesDurationMs,
  pcmTailFrames,
  realtimeFramesForNewSession,
} from '#features/continuity/pcm.ts';
import { showLiveError, showTranscribeStatus } from '#features/recorderState/changes.ts';
import { interruptLiveSummary } from '#models/liveSummary/transports.ts';
import { countDroppedFrames } from '../audio/droppedFrames.ts';
import { saveChannelCheckpoint } from '../checkpoints/saveChannelCheckpoint.ts';
import { changeContent } from '../events/runningContent.ts';
import { channel, nextAudioSequence } from './channel.ts';
import { reconnectHandlers } from './reconnectHandlers.ts';
import { reportRealtimeChannel } from './report.ts';
import { dropSocket } from './socket.ts';
import { failRealtimeTransport } from './transcriptionLoss.ts';

const maxAutomaticRestarts = 2;
export const REALTIME_LIVE_EDGE_RESTART_COOLDOWN_MS = 30_000;
/** How much earlier audio a new session gets, so that it doesn't begin in the middle of a sentence. */
const retainedMs = 2000;

/**
 * Whether a new session may replace this one. After too many replacements, gives up the connection and returns false.
 */
export function takeAutomaticRestart(reason: string): boolean {
  const { counters } = channel;
  if (counters.automaticRestarts >= maxAutomaticRestarts) {
    reportRealtimeChannel('automatic_restart_exhausted', { reason });
    failRealtimeTransport();
    return false;
  }
  counters.automaticRestarts += 1;
  const replacement_attempt = counters.automaticRestarts;
  reportRealtimeChannel('automatic_restart', { reason, replacement_attempt });
  return true;
}

function reportSuppressedRestart(reason: string, cooldownMs: number): void {
  const { counters } = channel;
  if (!counters.isRestartSuppressionReported)
    reportRealtimeChannel('live_edge_restart_suppressed', {
      reason,
      cooldown_remaining_ms: cooldownMs,
    });
  counters.isRestartSuppressionReported = true;
}

/**
 * Begins a new session with the current sound, and skips the backlog. After too many new sessions, gives up the
 * connection instead. Returns whether the current session has ended. It goes on if the last restart is too recent or
 * the recording is managed.
 */
export function restartAtLiveEdge(reason: string): boolean {
  const { counters, queue, recentAudio, sampleRate } = channel;
  if (channel.managed) return false;
  const restartableAt = counters.liveEdgeRestartAt + REALTIME_LIVE_EDGE_RESTART_COOLDOWN_MS;
  if (Date.now() < restartableAt) {
    reportSuppressedRestart(reason, restartableAt - Date.now());
    return false;
  }
  if (!takeAutomaticRestart(reason)) return true;
  counters.liveEdgeRestartAt = Date.now();
  counters.isRestartSuppressionReported = false;
  channel.audio.path?.reset();
  const frames = pcmTailFrames(recentAudio.snapshot(), sampleRate, retainedMs);
  reportRealtimeChannel('live_edge_restart', {
    reason,
    pending_audio_ms: Math.round(pcmFramesDurationMs(queue, sampleRate)),
    retained_audio_ms: Math.round(pcmFramesDurationMs(frames, sampleRate)),
  });
  countDroppedFrames(Math.max(1, queue.length - frames.length));
  restartRealtimeSession({ frames });
  return true;
}

export interface SessionRestart {
  expectedAudioSequence?: bigint;
  /**
   * The newest frames, with which the new session begins. Without them, it begins with all frames that the last session
   * hasn't delivered.
   */
  frames?: RealtimeAudioFrame[];
}

/** Continues the same recording in a new session. */
export function restartRealtimeSession({
  expectedAudioSequence,
  frames,
}: SessionRestart = {}): void {
  const { connection, counters, recentAudio, session } = channel;
  const carried =
    frames ??
    realtimeFramesForNewSession(
      recentAudio.snapshot(),
      counters.resendMarker,
      expectedAudioSequence,
    );
  // The new session has its own run, in which speakers and summary revisions begin again, so reset them here.
  changeContent((live) => ({
    ...live,
    summary: session.identity ? interruptLiveSummary(live.summary) : live.summary,
    speakerMap: undefined,
  }));
  Object.assign(session, { id: newSessionId(), runId: '', serverSequence: 0n });
  Object.assign(connection, { reconnectAttempts: 0, isAttemptInFlight: false });
  Object.assign(counters, {
    isAudioIncomplete: true,
    isEstablished: false,
    resendMarker: undefined,
  });
  channel.isTerminal = false;
  beginWithFrames(carried);

  showLiveError();
  showTranscribeStatus('connecting');
  saveChannelCheckpoint(true);
  if (frames) dropSocket(4001, 'live-edge-restart');
  else dropSocket();
  if (channel.audio.context && channel.capturePhase === 'capturing')
    void reconnectHandlers.openSocket();
}

export const newSessionId = (): string => `vorlane-web-${randomUuid()}`;

/** Keeps only the newest frames. Called when the first socket opens late. */
export function trimToFreshSession(): void {
  const { recentAudio, sampleRate } = channel;
  const frames = pcmTailFrames(recentAudio.snapshot(), sampleRate, retainedMs);
  countDroppedFrames(recentAudio.snapshot().length - frames.length);
  beginWithFrames(frames);
}

/** Numbers these frames from 1, and resets the counters of the session to them. */
function beginWithFrames(frames: readonly RealtimeAudioFrame[]): void {
  const { counters, recentAudio, sampleRate, session } = channel;
  session.audioSequence = 0n;
  const numbered = frames.map((frame) => ({ ...frame, sequence: nextAudioSequence() }));
  recentAudio.replace(numbered);
  channel.queue = numbered;
  channel.progress.reset(Date.now());
  Object.assign(counters, {
    audioOffsetMs: numbered[0]?.recordingStartMs,
    capturedAudioMs: pcmFramesDurationMs(numbered, sampleRate),
    acknowledgedSequence: 0n,
    partialEndMs: 0,
  });
}
