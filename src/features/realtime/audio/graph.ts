import { pcmBytesForSeconds } from '#features/continuity/pcm.ts';
import {
  createAudioContext,
  waitForAudioContextRunning,
} from '#features/microphone/audio/context.ts';
import { createStreamSource } from '#features/microphone/audio/createStreamSource.ts';
import { audioLevelFromSamples } from '#features/microphone/audio/levels.ts';
import { floatToPcm16 } from '#features/microphone/audio/pcm16.ts';
import type { NativeRecorderCapture } from '#features/microphone/native/nativeRecorderCapture.ts';
import { currentTake, recordingGuard } from '#features/recorderState/currentTake.ts';
import { isPaused } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { t } from '#i18n/texts.ts';
import { type CaptureContext, channel } from '../channel/channel.ts';
import { admitFrame } from './admitFrame.ts';
import type { CapturePath, OnFrame } from './capturePath.ts';
import { createNativeAudioClock } from './nativeClock.ts';
import { reportRealtimeAudio } from './report.ts';
import { teardownRealtimeAudioGraph } from './teardown.ts';
import { openWorkletPath } from './workletPath.ts';

const backlogLimitMs = 2000;

/** Receives the sound of the phone's own recorder, which already delivers it in frames. */
function openNativePath(recorder: NativeRecorderCapture, onFrame: OnFrame): CapturePath {
  let isDetached = false;
  recorder.onFrame = ({ pcm, level, startMs, durationMs }) => {
    const startedAt = currentTake()?.clock.startedAt;
    const recordedMs = startedAt === undefined ? 0 : performance.now() - startedAt;
    const backlogMs = Math.round(recordedMs - startMs - durationMs);
    if (backlogMs > backlogLimitMs)
      reportRealtimeAudio('native_backlog_delivered', { native_backlog_ms: backlogMs });
    if (isDetached) return undefined;
    return onFrame({ audio: pcm, level, lagMs: 0, startMs: Math.round(startMs) });
  };
  return {
    reset: () => {},
    flush() {
      const isPausing =
        isPaused(useRecorderStore.getState()) || channel.capturePhase !== 'capturing';
      return isPausing ? recorder.pause() : recorder.drain();
    },
    // Leave the listener on the recorder, because the level meter may have wrapped this listener in its own.
    detach: () => void (isDetached = true),
  };
}

/** Captures sound in browsers without audio worklets. Sound that is still in the buffer at the end is lost. */
function openScriptPath(context: AudioContext, onFrame: OnFrame): CapturePath {
  const node = context.createScriptProcessor(4096, 1, 1);
  let resetAt = context.currentTime;
  node.onaudioprocess = ({ playbackTime, inputBuffer }) => {
    if (playbackTime < resetAt) return;
    const samples = inputBuffer.getChannelData(0);
    onFrame({
      audio: floatToPcm16(samples),
      level: audioLevelFromSamples(samples),
      lagMs: Math.max(0, (context.currentTime - playbackTime) * 1000),
    });
  };
  return {
    node,
    reset: () => void (resetAt = context.currentTime),
    flush: async () => false,
    detach: () => void (node.onaudioprocess = null),
  };
}

/**
 * Creates the audio context of live transcription. A lower latency than the length of a frame would wake up the device
 * more often without delivering frames earlier. Without an output device, no loudspeaker is kept awake.
 */
const createTranscriptionContext = () =>
  createAudioContext({ sampleRate: 16_000, latencyHint: 0.2, sinkId: { type: 'none' } });

/** Connects a captured stream with the queue of frames. Sound flows only after `startRealtimeCapture`. */
export async function createRealtimeAudioGraph(
  stream: MediaStream,
  onStage?: (stage: string) => void,
): Promise<CaptureContext> {
  const isRecording = recordingGuard();
  onStage?.('realtime_graph_module');
  teardownRealtimeAudioGraph();
  const { audio } = channel;
  const isCurrent = () => isRecording() && channel.audio === audio;
  const onFrame: OnFrame = (frame) => (isCurrent() ? admitFrame(frame) : undefined);
  const take = currentTake();
  const { phone, inputs } = take?.sound ?? {};

  if (phone) {
    const clock = createNativeAudioClock(phone.sampleRate);
    setClock(clock);
    audio.path = openNativePath(phone, onFrame);
    onStage?.('realtime_context');
    return clock;
  }

  const listening = inputs?.isPlain
    ? undefined
    : createStreamSource(stream, createTranscriptionContext);
  if (!listening) throw new Error(t('errors.browserNoRealtime'));
  const { context, source } = listening;
  setClock(context);
  audio.source = source;
  try {
    audio.path = await openBrowserPath(context, onFrame, isCurrent);
    connectSilently(context, audio.path.node!);
    onStage?.('realtime_context');
    await waitForAudioContextRunning(context, take?.signal);
    if (!isCurrent()) throw new Error('Realtime audio setup superseded');
    return context;
  } catch (failure) {
    if (!isCurrent()) context.close().catch(() => {});
    throw failure;
  }
}

function setClock(context: CaptureContext): void {
  channel.audio.context = context;
  channel.sampleRate = context.sampleRate;
  channel.recentAudio.setMaximumBytes(pcmBytesForSeconds(context.sampleRate));
}

async function openBrowserPath(
  context: AudioContext,
  onFrame: OnFrame,
  isCurrent: () => boolean,
): Promise<CapturePath> {
  try {
    return await openWorkletPath(context, onFrame);
  } catch (failure) {
    if (!isCurrent()) throw failure;
    console.warn('[realtime-audio]', { reason: 'audio_worklet_fallback', failure });
    return openScriptPath(context, onFrame);
  }
}

/** Connects the node to the output, but silently. Browsers process only nodes that lead to the output. */
function connectSilently(context: AudioContext, node: AudioNode): void {
  const silence = context.createGain();
  silence.gain.value = 0;
  node.connect(silence).connect(context.destination);
}
