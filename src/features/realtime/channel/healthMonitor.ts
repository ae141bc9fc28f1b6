import { onFocusOrReconnect } from '#base/onFocusOrReconnect.ts';
import { isPaused } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { isIosShell } from '#hosts/iosShell.ts';
import { resetAudioHealthMarks } from '../audio/healthMarks.ts';
import { wakeAudioPacer } from '../audio/pacing.ts';
import { reportRealtimeAudio } from '../audio/report.ts';
import { type CaptureContext, channel, channelGuard, isTranscribing } from './channel.ts';
import { checkHealth, type HealthRemedies } from './healthChecks.ts';
import { forceRealtimeReconnect } from './reconnects.ts';
import { AudioContextStallRecovery } from './stallRecovery.ts';

const intervalMs = 1000;
/**
 * If more time than this has passed since the last check, the page itself was frozen. Missing sound is then no sign of
 * a failure.
 */
const standstillMs = 2 * intervalMs;
/** The iOS app needs some time to wake up. During this time, the page doesn't show a lost connection. */
const graceMs = 2000;

/** Checks every second whether sound comes in and is sent, and solves problems if possible. */
export function startRealtimeHealthMonitor(): void {
  const { audio } = channel;
  const { context } = audio;
  if (!context) return;
  audio.healthMonitor?.abort();
  const control = new AbortController();
  audio.healthMonitor = control;
  const isSameRecording = channelGuard();
  const isActive = () => !control.signal.aborted && isSameRecording() && isTranscribing();

  const stall = new AudioContextStallRecovery(
    context,
    () => isActive() && !isPaused(useRecorderStore.getState()),
  );
  const nudge = () => {
    if (isActive() && !stall.isRecovering) wakeAudio(context);
  };
  let graceEnd = 0;
  let isSilenceReported = false;

  const listening = { signal: control.signal };
  const listen = (target: EventTarget, event: string, react: () => void) =>
    target.addEventListener(event, () => isActive() && react(), listening);
  listen(context, 'statechange', () => {
    if (context.state === 'running') {
      audio.lastReport = '';
      wakeAudioPacer();
    } else if (!stall.isRecovering) {
      reportRealtimeAudio(`audio_context_${context.state}`);
      nudge();
    }
  });
  listen(document, 'visibilitychange', () => {
    if (!document.hidden && isIosShell()) graceEnd = Date.now() + graceMs;
  });
  onFocusOrReconnect(nudge, control.signal);
  listen(window, 'offline', () => {
    reportRealtimeAudio('network_offline');
    forceRealtimeReconnect();
  });

  resetAudioHealthMarks();
  const remedies: HealthRemedies = {
    stall,
    nudge,
    mayShowLoss: () =>
      !isIosShell() || (document.visibilityState === 'visible' && Date.now() >= graceEnd),
    reportSilence() {
      if (!isSilenceReported) reportRealtimeAudio('system_audio_transcript_pending');
      isSilenceReported = true;
    },
  };
  const timer = everySecond((wasFrozen) => {
    if (!isActive()) return;
    if (wasFrozen) resetAudioHealthMarks();
    else checkHealth(remedies);
  });
  control.signal.addEventListener('abort', () => clearInterval(timer));
}

/** Calls `tick` every second. `wasFrozen` is set if the page itself has stood still, so that calls are missing. */
function everySecond(tick: (wasFrozen: boolean) => void): ReturnType<typeof setInterval> {
  let calledAt = Date.now();
  return setInterval(() => {
    const elapsedMs = Date.now() - calledAt;
    calledAt += elapsedMs;
    tick(elapsedMs > standstillMs);
  }, intervalMs);
}

function wakeAudio(context: CaptureContext): void {
  if (context.state === 'closed') return;
  if (context.state !== 'running') context.resume().catch(() => {});
  wakeAudioPacer();
}
