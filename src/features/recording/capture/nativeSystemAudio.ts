/*
 * Plays the PCM chunks of a native session into an audio context, whose output stream is handed to
 * the caller. The context, player and stream are made once, while each start or restart runs a new
 * session through them, so the caller's stream stays the same. A start succeeds only after sound
 * has arrived and the context runs. Later losses go to the caller's callbacks.
 */
import { t } from '#texts/texts.ts';
import { singleFlight } from '#base/singleFlight.ts';
import type { NativeSystemAudioSession } from '#hosts/desktop/adapters.ts';
import { withTimeout } from '#hosts/withTimeout.ts';
import { reportClientErrorThrottled } from '#transport/telemetry/errorReports.ts';
import { visibilityDiagnostics } from '#transport/telemetry/visibilityDiagnostics.ts';
import { createAudioContext, waitForAudioContextRunning } from '../audio/context.ts';
import { microphoneSelectionCancelled, stopStreamTracks } from '../microphone/devices.ts';
import { keepContextRunning } from './contextRunning.ts';
import { RecordingGateAbort } from './failures.ts';
import { createMonoOutput } from './mixContext.ts';
import { PcmPlayer, systemAudioRate } from './pcmPlayer.ts';
import type { CaptureOptions, SystemAudioCapture } from './systemAudioCapture.ts';

const firstSoundPatience = 5000;
/** In seconds. A phone whose playback stands still would fill its memory. */
const longestQueue = 5;

interface Source {
  kind: 'android' | 'desktop';
  createSession(): NativeSystemAudioSession | undefined;
  /** Where the capture cannot be restored, this ends it. */
  onFailure(message: string): void;
}

/**
 * Only "cancelled" becomes an abort. A missing or unfamiliar reason reads as a denial.
 */
const refusal = (reason?: string): Error => {
  if (reason === 'cancelled') return new RecordingGateAbort('dismissed');
  const isUnsupported = reason === 'unsupported';
  return new Error(t(isUnsupported ? 'errors.systemAudioUnavailable' : 'errors.systemAudioDenied'));
};

/** What the shell or the browser reports in its own words is logged, and told in ours. */
const inOurWords =
  (message: string) =>
  (failure: unknown): never => {
    console.error('[system-audio] Native capture failed', failure);
    throw new Error(message);
  };

/** Takes the system's sound from a native shell. Every failure has a message for the user. */
export async function openNativeSystemAudio(
  { kind, createSession, onFailure }: Source,
  { signal, onSystemInterrupted }: CaptureOptions,
): Promise<SystemAudioCapture> {
  const context = createAudioContext({ sampleRate: systemAudioRate });
  if (!context) throw new Error(t('errors.systemAudioUnavailable'));
  const output = createMonoOutput(context);
  const player = new PcmPlayer(context, output);
  const closing = new AbortController();
  const isAndroid = kind === 'android';
  // Each run replaces these two, so `cleanup` can be called before a session exists and later
  // reaches the latest one.
  let endSession = () => {};
  let fail = (_failure: Error) => {};

  // Aborting first makes a second call return at once and stops later restarts. `fail` then ends a
  // start that is still waiting.
  const cleanup = () => {
    if (closing.signal.aborted) return;
    closing.abort();
    fail(microphoneSelectionCancelled());
    endSession();
    stopStreamTracks(output.stream);
    void context.close();
  };

  async function run(session: NativeSystemAudioSession): Promise<void> {
    let isStarted = false;
    let onSound = () => {};
    const firstSound = new Promise<void>((resolve) => (onSound = resolve));
    const failure = new Promise<never>((_, reject) => (fail = reject));
    // Without this handler, a rejection that no race awaits would be reported as unhandled.
    failure.catch(() => {});

    const running = new AbortController();
    // Before the start is complete, a loss rejects the start. Afterwards it ends the session, and
    // the caller gets either `restart` or the message. Once the session has ended, further losses
    // are ignored.
    const lose = (message: string) => {
      if (running.signal.aborted) return;
      if (!isStarted) return fail(new Error(message));
      endSession();
      if (isAndroid && onSystemInterrupted) onSystemInterrupted(restart);
      else onFailure(message);
    };
    const take = (pcm: Uint8Array<ArrayBuffer>) => {
      onSound();
      player.play(pcm);
      // `queued` is in seconds: 5 is still accepted, while 5.2 is reported as 5200 ms and ends the
      // session.
      if (!isAndroid || player.queued <= longestQueue) return;
      reportClientErrorThrottled('system-audio', 'playback_stalled', {
        audio_context_state: context!.state,
        queued_ms: Math.round(player.queued * 1000),
        ...visibilityDiagnostics(),
      });
      lose(t('errors.systemAudioInterrupted'));
    };
    const listeners = [session.onData(take), session.onError(lose)];
    keepContextRunning(context!, running.signal, () => lose(t('errors.systemAudioFailed')));
    // Replaces itself first, so a session is stopped once. `running` is aborted before the session
    // stops, so that an error caused by stopping isn't taken for a loss.
    endSession = () => {
      endSession = () => {};
      running.abort();
      for (const unlisten of listeners) unlisten();
      player.stop();
      session.stop().catch(() => undefined);
    };

    try {
      const failed = t('errors.systemAudioFailed');
      const start = session.start().catch(inOurWords(failed));
      const { started, reason } = await Promise.race([start, failure]);
      if (!started) throw refusal(reason);
      const late = isAndroid ? failed : t('errors.systemAudioTimeout');
      // Sound can arrive while the context is still suspended, so both are awaited.
      const sounding = Promise.all([
        firstSound,
        waitForAudioContextRunning(context!, closing.signal).catch(inOurWords(late)),
      ]);
      // The race with `failure` lets a loss or a cleanup end the wait before the time is up.
      await withTimeout(Promise.race([sounding, failure]), firstSoundPatience, late);
      isStarted = true;
    } catch (problem) {
      endSession();
      throw problem;
    }
  }

  // Also serves restarts, which may come after `cleanup` and must then fail. If a restart fails,
  // the context stays open, so another one can be tried.
  async function begin(): Promise<void> {
    if (closing.signal.aborted) throw microphoneSelectionCancelled();
    endSession();
    const session = createSession();
    if (!session) throw new Error(t('errors.systemAudioUnavailable'));
    await run(session);
  }
  const restart = singleFlight(begin);

  signal?.addEventListener('abort', cleanup);
  try {
    // A signal that was aborted earlier no longer fires its event, so it is checked here.
    if (signal?.aborted) throw microphoneSelectionCancelled();
    await begin();
    return { stream: output.stream, cleanup };
  } catch (failure) {
    cleanup();
    throw failure;
  } finally {
    // The signal governs only the start. After that, the caller ends the capture with `cleanup`.
    signal?.removeEventListener('abort', cleanup);
  }
}
