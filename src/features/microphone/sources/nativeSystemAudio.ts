/*
 * Plays the sound of a native session into an audio context whose mono output becomes the recorded
 * stream. Each start ends the previous playback and takes a new session, while context and stream
 * stay the same, so users of the stream needn't reconnect. After the cleanup, no new session can
 * begin.
 */
import { SpokenError } from '../spokenError.ts';
import { t } from '#texts/texts.ts';
import { singleFlight } from '#base/singleFlight.ts';
import type { NativeSystemAudioSession } from '#hosts/desktop/adapters.ts';
import { createAudioContext } from '../audio/context.ts';
import { microphoneSelectionCancelled, stopStreamTracks } from '../devices/devices.ts';
import { createMonoOutput } from './mixContext.ts';
import { systemAudioRate } from './pcmPlayer.ts';
import {
  type CaptureOptions,
  openOrCleanUp,
  type SystemAudioCapture,
} from './systemAudioCapture.ts';
import { type NativeHost, SystemAudioPlayback } from './systemAudioPlayback.ts';

export interface NativeSource {
  host: NativeHost;
  /** A new one at each call. */
  createSession(): NativeSystemAudioSession | undefined;
  /** Told of a loss that cannot be made good. */
  onFailure(message: string): void;
}

/** Takes the system's sound from a native shell. Every failure has a message for the user. */
export async function openNativeSystemAudio(
  { host, createSession, onFailure }: NativeSource,
  { signal, onSystemInterrupted }: CaptureOptions,
): Promise<SystemAudioCapture> {
  // The context runs at the rate of the delivered samples, 16,000 per second, so the player's
  // buffers need no conversion.
  const context = createAudioContext({ sampleRate: systemAudioRate });
  if (!context) throw new SpokenError(t('errors.systemAudioUnavailable'));
  const output = createMonoOutput(context);
  let playback: SystemAudioPlayback | undefined;
  let isClosed = false;

  const cleanup = () => {
    if (isClosed) return;
    // Set first, so that a later `begin` is refused instead of playing into the closed context.
    isClosed = true;
    playback?.end(microphoneSelectionCancelled());
    stopStreamTracks(output.stream);
    void context.close();
  };
  const onLost = (message: string) => {
    // Handing over `begin` lets the receiver start a new session into the same output.
    if (host === 'android' && onSystemInterrupted) onSystemInterrupted(begin);
    else onFailure(message);
  };
  const begin = singleFlight(async (): Promise<void> => {
    if (isClosed) throw microphoneSelectionCancelled();
    // Both playbacks would otherwise sound in the same output.
    playback?.end();
    const session = createSession();
    if (!session) throw new SpokenError(t('errors.systemAudioUnavailable'));
    // Stored before the start is awaited, so that a cleanup during the start can end it.
    playback = new SystemAudioPlayback(session, host, output, onLost);
    await playback.start();
  });

  // Before the first session there is no playback, so the delay is 0.
  const behindMs = () => playback?.behindMs ?? 0;
  const skipToNow = () => playback?.skipToNow();
  const capture = { stream: output.stream, behindMs, skipToNow, cleanup };
  return openOrCleanUp(capture, begin, signal);
}
