import { singleFlight } from '#base/singleFlight.ts';
import { t } from '#i18n/texts.ts';
import { waitForAudioContextRunning } from '../audio/context.ts';
import { microphoneSelectionCancelled, stopStreamTracks } from '../devices/devices.ts';
import { UserFacingError } from '../userFacingError.ts';
import { keepContextRunning, watchStandstill } from './contextRunning.ts';
import { RecordingGateAbort } from './failures.ts';
import { createMonoOutput, requireMixAudioContext } from './mixContext.ts';
import {
  type CaptureOptions,
  openOrCleanUp,
  type SystemAudioCapture,
} from './systemAudioCapture.ts';

/** Nobody can close the browser's dialog in less time, so an earlier refusal comes from the browser or the system. */
const fastestCancelMs = 500;

/**
 * Throws an error for a refused screen share. If the user has only closed the browser's dialog, the error has no
 * message for the user.
 */
function refuse(failure: DOMException, afterMs: number): never {
  if (failure.name !== 'NotAllowedError') throw failure;
  if (afterMs < fastestCancelMs || failure.message.includes('system'))
    throw new UserFacingError(t('errors.systemAudioDenied'));
  throw new RecordingGateAbort('dismissed');
}

/** Lets the user share a tab or a screen, and records its sound. */
export async function openDisplayAudio({
  signal,
  onSystemInterrupted,
  onStandstill,
}: CaptureOptions): Promise<SystemAudioCapture> {
  const context = requireMixAudioContext();
  const output = createMonoOutput(context);
  const closing = new AbortController();
  let release: (() => void) | undefined;

  const cleanup = () => {
    if (closing.signal.aborted) return;
    closing.abort(microphoneSelectionCancelled());
    release?.();
    stopStreamTracks(output.stream);
    void context.close();
  };

  /** Browsers share sound only together with a picture, so request both and then stop the picture. */
  async function shareScreen(): Promise<MediaStream> {
    const askedAt = performance.now();
    const display = await navigator.mediaDevices
      .getDisplayMedia({ audio: true, video: true })
      .catch((failure) => refuse(failure, performance.now() - askedAt));
    const isWanted = !closing.signal.aborted;
    if (isWanted && display.getAudioTracks().length > 0) return display;
    stopStreamTracks(display);
    throw isWanted
      ? new UserFacingError(t('errors.browserSystemAudioNoTrack'))
      : microphoneSelectionCancelled();
  }

  const acquire = singleFlight(async (): Promise<void> => {
    const display = await shareScreen();
    release?.();
    const source = context.createMediaStreamSource(display);
    source.connect(output);
    const sharing = new AbortController();
    release = () => {
      sharing.abort();
      source.disconnect();
      stopStreamTracks(display);
    };
    const onEnded = () => {
      sharing.abort();
      onSystemInterrupted?.(acquire, t('errors.screenShareInterrupted'));
    };
    const tracks = display.getAudioTracks();
    for (const track of tracks) track.addEventListener('ended', onEnded, sharing);
    display.getVideoTracks().forEach((track) => track.stop());
    await waitForAudioContextRunning(context, closing.signal);
    if (tracks.some(({ readyState }) => readyState === 'ended'))
      throw new UserFacingError(t('errors.systemAudioFailed'));
  });

  keepContextRunning(context, closing.signal);
  const isPaused = () => output.stream.getAudioTracks().every(({ enabled }) => !enabled);
  if (onStandstill) watchStandstill(context, closing.signal, isPaused, onStandstill);
  return openOrCleanUp({ stream: output.stream, cleanup }, acquire, signal);
}
