import { singleFlight } from '#base/singleFlight.ts';
import { fromBase64 } from '#hosts/base64.ts';
import type { NativeSystemAudioSession } from '#hosts/desktop/adapters.ts';
import { getSystemAudioAdapter } from '#hosts/desktop/systemAudio.ts';
import { createSystemAudioSession } from '#hosts/systemAudioSession.ts';
import { t } from '#i18n/texts.ts';
import { reportClientErrorThrottled } from '#transport/telemetry/errorReports.ts';
import { visibilityDiagnostics } from '#transport/telemetry/visibilityDiagnostics.ts';
import { createAudioContext } from '../audio/context.ts';
import { microphoneSelectionCancelled, stopStreamTracks } from '../devices/devices.ts';
import { UserFacingError } from '../userFacingError.ts';
import { getAndroidSystemAudioPlugin } from '../devices/recordingHost.ts';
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

const slowStartMs = 3000;

const report = (event: string, details: Record<string, unknown>): void =>
  reportClientErrorThrottled('system-audio', event, { ...details, ...visibilityDiagnostics() });

/** Creates a capture of the sound that the phone plays. Each capture can be started only once. */
function createAndroidSystemAudioCapture(): NativeSystemAudioSession | undefined {
  const plugin = getAndroidSystemAudioPlugin();
  if (!plugin) return undefined;
  const session = createSystemAudioSession(plugin);
  const { sessionId } = session;
  return {
    async start() {
      const answer: Awaited<ReturnType<typeof plugin.start>> = await session.start();
      const { started, reason, captureReadyMs = 0 } = answer;
      if (started && captureReadyMs >= slowStartMs)
        report('native_start_slow', { capture_ready_ms: captureReadyMs });
      if (!started && reason !== 'cancelled')
        report('native_start_failed', { reason: reason ?? 'failed' });
      return answer;
    },
    stop: session.stop,
    onData: (callback) =>
      session.listen('data', ({ pcm, sequence }) => {
        if (typeof pcm !== 'string' || !Number.isInteger(sequence)) return;
        callback(fromBase64(pcm));
        const frame = { sessionId, sequence: sequence as number };
        plugin.acknowledge(frame).catch(() => undefined);
      }),
    onError: (callback) =>
      session.listen('error', ({ reason = 'interrupted' }) => {
        report('native_interrupted', { reason });
        callback(t('errors.systemAudioInterrupted'));
      }),
  };
}

interface NativeSource {
  host: NativeHost;
  createSession(): NativeSystemAudioSession | undefined;
}

/** Converts a failure to an error for the user. On a desktop, this error also offers to open the system settings. */
const withUserError = <Result>(host: NativeHost, opening: Promise<Result>): Promise<Result> =>
  opening.catch((failure: Error) => {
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
    isClosed = true;
    playback?.end(microphoneSelectionCancelled());
    stopStreamTracks(output.stream);
    void context.close();
  };
  const onLost = (message: string) => onSystemInterrupted?.(reopen, message);
  const begin = singleFlight(async (): Promise<void> => {
    if (isClosed) throw microphoneSelectionCancelled();
    playback?.end();
    const session = createSession();
    if (!session) throw new UserFacingError(t('errors.systemAudioUnavailable'));
    playback = new SystemAudioPlayback(session, host, output, onLost);
    await playback.start();
  });
  const reopen = async () => {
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
