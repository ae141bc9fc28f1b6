/*
 * Opens the sound of the device as one mono capture, through a native session on Android or a
 * desktop and through the browser's display audio otherwise. A native capture keeps one audio
 * context and one output stream for its whole life. An opening creates a new session and a new
 * playback that feeds this same output, so a consumer can keep its track when the source is
 * reopened. The first opening runs inside `openOrCleanUp`, which releases the context and the
 * stream if it fails or is aborted.
 */
import { singleFlight } from '#base/singleFlight.ts';
import type { NativeSystemAudioSession } from '#hosts/desktop/adapters.ts';
import { getSystemAudioAdapter } from '#hosts/desktop/systemAudio.ts';
import { t } from '#i18n/texts.ts';
import { createAudioContext } from '../audio/context.ts';
import { microphoneSelectionCancelled, stopStreamTracks } from '../devices/devices.ts';
import { getAndroidSystemAudioPlugin } from '../devices/recordingHost.ts';
import { UserFacingError } from '../userFacingError.ts';
import { createAndroidSystemAudioCapture } from './androidSystemAudio.ts';
import { openDisplayAudio } from './displayAudio.ts';
import { isGivenUp, RecordingPermissionError } from './failures.ts';
import { createMonoOutput } from './mixContext.ts';
import { systemAudioRate } from './pcmPlayer.ts';
import {
  type CaptureOptions,
  openOrCleanUp,
  type SystemAudioCapture,
} from './systemAudioCapture.ts';
import { type NativeHost, SystemAudioPlayback } from './systemAudioPlayback.ts';

interface NativeSource {
  host: NativeHost;
  createSession(): NativeSystemAudioSession | undefined;
}

/** Converts a failure to an error for the user. On a desktop, this error also offers to open the system settings. */
const withUserError = <Result>(host: NativeHost, opening: Promise<Result>): Promise<Result> =>
  opening.catch((failure: Error) => {
    // Giving up passes unchanged, so that it isn't turned into an error that offers the system
    // settings.
    if (isGivenUp(failure)) throw failure;
    throw host === 'desktop'
      ? new RecordingPermissionError('system-audio', failure.message)
      : new UserFacingError(failure.message);
  });

/** Opens the system audio of a native application. Every error has a message for the user. */
async function openNativeSystemAudio(
  { host, createSession }: NativeSource,
  { signal, onSystemInterrupted }: CaptureOptions,
): Promise<SystemAudioCapture> {
  const context = createAudioContext({ sampleRate: systemAudioRate });
  if (!context) throw new UserFacingError(t('errors.systemAudioUnavailable'));
  const output = createMonoOutput(context);
  let playback: SystemAudioPlayback | undefined;
  let isClosed = false;

  const cleanup = () => {
    if (isClosed) return;
    // Besides making a second call harmless, this flag stops a later `begin` from starting a
    // session on the closed context.
    isClosed = true;
    playback?.end(microphoneSelectionCancelled());
    stopStreamTracks(output.stream);
    void context.close();
  };
  const onLost = (message: string) => onSystemInterrupted?.(reopen, message);
  const begin = singleFlight(async (): Promise<void> => {
    if (isClosed) throw microphoneSelectionCancelled();
    // Ending a playback twice does nothing, so the first opening and a reopening can take the same
    // path.
    playback?.end();
    const session = createSession();
    if (!session) throw new UserFacingError(t('errors.systemAudioUnavailable'));
    // Assigned before the start is awaited, so that `cleanup` can end a playback that is still
    // starting.
    playback = new SystemAudioPlayback(session, host, output, onLost);
    await playback.start();
  });
  const reopen = async () => {
    // A playback that still runs or drains is left alone. The error is converted here because the
    // conversion in `openFromHost` covers just the first opening.
    if (playback?.hasEnded) await withUserError(host, begin());
  };

  const capture = {
    stream: output.stream,
    behindMs: () => playback?.behindMs ?? 0,
    reopen: host === 'desktop' ? reopen : undefined,
    skipToNow: () => playback?.skipToNow(),
    cleanup,
  };
  return openOrCleanUp(capture, begin, signal);
}

const openFromHost = (source: NativeSource, options: CaptureOptions): Promise<SystemAudioCapture> =>
  withUserError(source.host, openNativeSystemAudio(source, options));

export function openSystemAudio(options: CaptureOptions = {}): Promise<SystemAudioCapture> {
  if (getAndroidSystemAudioPlugin()) {
    const createSession = createAndroidSystemAudioCapture;
    return openFromHost({ host: 'android', createSession }, options);
  }
  return getSystemAudioAdapter()
    ? openFromHost({ host: 'desktop', createSession: getSystemAudioAdapter }, options)
    : openDisplayAudio(options);
}
