/*
 * Routes a microphone through its own gain node into a mix, where the system audio joins it, and
 * on to one mono output stream. That stream stays the same while microphones are attached,
 * released and replaced, so a recorder can keep using it. Attaching first silences the mix and
 * opens it again only when the new microphone has proved to be live. One closing signal ends the
 * waits, the watchers and the context together.
 */
import { t } from '#i18n/texts.ts';
import { waitForAudioContextRunning } from '../audio/context.ts';
import type { RecordingCapture } from '../captureShapes.ts';
import {
  type MicrophoneDevice,
  microphoneSelectionCancelled,
  stopStreamTracks,
} from '../devices/devices.ts';
import { type OpenMicrophone, openSelectedMicrophone } from '../devices/openSelected.ts';
import { watchMicrophoneDevice } from '../devices/watchDevice.ts';
import { UserFacingError } from '../userFacingError.ts';
import { keepContextRunning, watchStandstill } from './contextRunning.ts';
import { createMonoOutput, requireMixAudioContext } from './mixContext.ts';
import type { CaptureOptions, SystemAudioCapture } from './systemAudioCapture.ts';

/**
 * Records a microphone, alone or together with the system audio. The microphone can be replaced during the recording.
 */
class MicrophoneCapture implements RecordingCapture {
  microphone?: MicrophoneDevice;
  readonly stream: MediaStream;
  readonly sampleRate: number;
  readonly #context = requireMixAudioContext();
  /**
   * Carries the microphone and the system audio. Its gain is 0 during a pause and 1 while
   * recording.
   */
  readonly #mix = this.#context.createGain();
  /**
   * Carries the microphone alone, so muting it leaves the system audio audible. A muted microphone
   * has 0 here and 1 in `#mix`, and since a pause changes only `#mix`, the mute outlasts pause and
   * resume.
   */
  readonly #voice = this.#context.createGain();
  readonly #closing = new AbortController();
  readonly #system?: SystemAudioCapture;
  readonly #options: CaptureOptions;
  /** Closes the attached microphone. Undefined while there is none, as in a pause. */
  #detachMicrophone?: () => void;

  constructor(system?: SystemAudioCapture, options: CaptureOptions = {}) {
    this.#system = system;
    this.#options = options;
    const { onStandstill } = options;
    const output = createMonoOutput(this.#context);
    this.stream = output.stream;
    this.sampleRate = this.#context.sampleRate;
    this.#mix.connect(output);
    this.#voice.connect(this.#mix);
    if (system) this.#context.createMediaStreamSource(system.stream).connect(this.#mix);
    keepContextRunning(this.#context, this.#closing.signal);
    // A lost microphone counts as a pause too, because `onLost` also clears `#detachMicrophone`.
    const isPaused = () => this.#detachMicrophone === undefined;
    if (onStandstill) watchStandstill(this.#context, this.#closing.signal, isPaused, onStandstill);
  }

  readonly releaseMicrophone = (): void => {
    this.#detachMicrophone?.();
    this.#detachMicrophone = undefined;
  };

  readonly muteMicrophone = (isMuted: boolean): void => {
    this.#voice.gain.value = isMuted ? 0 : 1;
  };

  /** Mute the system audio as well, because a pause must not be recorded. */
  readonly pauseMicrophone = (): void => {
    this.#mix.gain.value = 0;
    this.releaseMicrophone();
  };

  get mixingMs(): number {
    // `baseLatency` is in seconds, so 0.2 gives 200.
    return this.#context.baseLatency * 1000;
  }

  readonly behindMs = (): number => this.#system?.behindMs?.() ?? 0;

  readonly resumeMicrophone = async (): Promise<MicrophoneDevice> => {
    const { microphoneSound } = this.#options;
    const opened = await openSelectedMicrophone(this.#closing.signal, microphoneSound);
    await this.attach(opened);
    // Reached only after the microphone is attached. If attaching fails, the system audio is
    // neither moved forward nor reopened.
    this.#system?.skipToNow?.();
    // Not awaited, so the microphone records again without waiting for the system audio.
    void this.#reopenSystem();
    return opened.device;
  };

  /** Opens lost system audio again. If this fails, the recording continues with the microphone alone. */
  async #reopenSystem(): Promise<void> {
    const { reopen } = this.#system ?? {};
    const { onSystemInterrupted, onSystemRestored } = this.#options;
    // A failure is passed on together with `reopen`, so that the receiver can try once more. It
    // doesn't reject the resume.
    await reopen?.().then(onSystemRestored, ({ message }: Error) =>
      onSystemInterrupted?.(reopen, message),
    );
  }

  async attach({ stream, device }: OpenMicrophone): Promise<void> {
    // Releases the previous microphone and silences the mix, so nothing is recorded during the
    // change.
    this.pauseMicrophone();
    const { signal } = this.#closing;
    try {
      // Inside the `try`, so that a stream which arrives after the cleanup is still stopped in the
      // `catch`.
      signal.throwIfAborted();
      const source = this.#context.createMediaStreamSource(stream);
      source.connect(this.#voice);
      const unwatch = watchMicrophoneDevice(stream, device, {
        onLost: () => {
          this.releaseMicrophone();
          this.#options.onMicrophoneInterrupted?.();
        },
        onMuted: this.#options.onMicrophoneMuted,
      });
      const detach = () => {
        unwatch();
        source.disconnect();
        stopStreamTracks(stream);
      };
      // Set before the wait below, so that a loss, a pause or a cleanup in the meantime can
      // already release this microphone.
      this.#detachMicrophone = detach;
      await waitForAudioContextRunning(this.#context, signal);
      // While the context was starting, the microphone may have been lost or replaced.
      const isLive = stream.getAudioTracks().some(({ readyState }) => readyState === 'live');
      // A loss or a pause leaves `undefined` here, and a newer `attach` leaves a different
      // function. Either way this stream must not open the mix.
      if (this.#detachMicrophone !== detach || !isLive)
        throw new UserFacingError(t('microphone.unavailable'));
      this.microphone = device;
      this.#mix.gain.value = 1;
    } catch (failure) {
      this.pauseMicrophone();
      // `detach` may not exist yet if the failure came early, so stop the tracks directly as well.
      stopStreamTracks(stream);
      throw failure;
    }
  }

  readonly cleanup = (): void => {
    if (this.#closing.signal.aborted) return;
    // Abort before releasing anything, so that a pending `attach` or resume sees the cancellation
    // as its reason.
    this.#closing.abort(microphoneSelectionCancelled());
    this.pauseMicrophone();
    this.#system?.cleanup();
    stopStreamTracks(this.stream);
    void this.#context.close();
  };
}

/** Opens the user's microphone. If `system` is given, its sound is mixed in. */
export async function openMicrophoneCapture(
  system?: SystemAudioCapture,
  options: CaptureOptions = {},
): Promise<RecordingCapture> {
  const { signal, microphoneSound } = options;
  // Registered before the capture exists, so that the system audio is also closed if creating the
  // audio context throws.
  const opened = system ? [system.cleanup] : [];
  const closeAll = () => opened.forEach((close) => close());
  signal?.addEventListener('abort', closeAll);
  try {
    // Create the audio context first, so that its audio thread starts while the microphone opens.
    const capture = new MicrophoneCapture(system, options);
    opened.push(capture.cleanup);
    await capture.attach(await openSelectedMicrophone(signal, microphoneSound));
    return capture;
  } catch (failure) {
    closeAll();
    throw failure;
  } finally {
    // The signal governs only the opening. Afterwards the caller ends the capture through its
    // `cleanup`.
    signal?.removeEventListener('abort', closeAll);
  }
}
