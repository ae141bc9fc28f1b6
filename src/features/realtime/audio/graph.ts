import { waitForAudioContextRunning } from '#features/microphone/audio/context.ts';
import { listenTo } from '#features/microphone/audio/listenTo.ts';
import { currentTake, recordingGuard } from '#features/recorder/currentTake.ts';
import { t } from '#texts/texts.ts';
import { type CaptureContext, channel } from '../channel/channel.ts';
import { admitFrame } from './admitFrame.ts';
import type { CapturePath, TakeFrame } from './capturePath.ts';
import { createNativeAudioClock } from './nativeClock.ts';
import { openNativePath } from './nativePath.ts';
import { pcmBytesForSeconds } from '#features/continuity/pcm.ts';
import { openScriptPath } from './scriptPath.ts';
import { takeTranscriptionContext } from './spareContext.ts';
import { teardownRealtimeAudioGraph } from './teardown.ts';
import { openWorkletPath } from './workletPath.ts';

/** Builds the way from a captured stream to the queue. `startRealtimeCapture` opens it. */
export async function createRealtimeAudioGraph(
  stream: MediaStream,
  onStage?: (stage: string) => void,
): Promise<CaptureContext> {
  const isRecording = recordingGuard();
  onStage?.('realtime_graph_module');
  teardownRealtimeAudioGraph();
  const { audio } = channel;
  const isCurrent = () => isRecording() && channel.audio === audio;
  const takeFrame: TakeFrame = (frame) => (isCurrent() ? admitFrame(frame) : undefined);
  const take = currentTake();
  const { phone, inputs } = take?.sound ?? {};

  if (phone) {
    const clock = createNativeAudioClock(phone.sampleRate);
    takeTimeFrom(clock);
    audio.path = openNativePath(phone, takeFrame);
    onStage?.('realtime_context');
    return clock;
  }

  const listening = inputs?.isPlain ? undefined : listenTo(stream, takeTranscriptionContext);
  if (!listening) throw new Error(t('errors.browserNoRealtime'));
  const { context, source } = listening;
  takeTimeFrom(context);
  audio.source = source;
  try {
    audio.path = await openBrowserPath(context, takeFrame, isCurrent);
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

function takeTimeFrom(context: CaptureContext): void {
  channel.audio.context = context;
  channel.sampleRate = context.sampleRate;
  channel.recentAudio.setMaximumBytes(pcmBytesForSeconds(context.sampleRate));
}

async function openBrowserPath(
  context: AudioContext,
  takeFrame: TakeFrame,
  isCurrent: () => boolean,
): Promise<CapturePath> {
  try {
    return await openWorkletPath(context, takeFrame);
  } catch (failure) {
    if (!isCurrent()) throw failure;
    console.warn('[realtime-audio]', { reason: 'audio_worklet_fallback', failure });
    return openScriptPath(context, takeFrame);
  }
}

/** Browsers run only what leads to the output. */
function connectSilently(context: AudioContext, node: AudioNode): void {
  const silence = context.createGain();
  silence.gain.value = 0;
  node.connect(silence).connect(context.destination);
}
