import { isStillWanted } from '#base/isStillWanted.ts';
import { restartable } from '#base/restartable.ts';
import type { RecorderState } from '#features/recorderState/state.ts';
import { isIosShell } from '#hosts/iosShell.ts';
import { addHostListener } from '#hosts/listeners.ts';
import { getMobilePlatform, getMobilePlugin, type MobilePlugins } from '#hosts/mobile.ts';
import { withTimeout } from '#hosts/withTimeout.ts';
import { RecordingPauseReason } from '#schema/vorlane/recording/v1/control_pb.ts';
import { MicrophoneSilence } from './microphoneSilence.ts';

type KeepAlive = MobilePlugins['RecordingKeepAlive'];

/** The part of the recorder that is used to pause and resume a recording when the phone interrupts it. */
export interface ObservedRecorder {
  getState(): Pick<RecorderState, 'phase' | 'pauseReason' | 'resuming'>;
  /** Returns an id of the running recording. */
  identity(): string;
  /** Pauses with the reason `SYSTEM_AUDIO_INTERRUPTION`. */
  pauseSystem(): void;
  resume(): unknown;
  permissionDenied(): void;
  captureUnavailable(): void;
  /** Whether the phone's own recorder is used, which continues in the background. */
  nativeCapture(): boolean;
}

interface PendingResume {
  identity: string;
  pausedAt: number;
}

const statusMs = 3000;
/** If the microphone is lost twice within this time, resuming doesn't help. */
const repeatedSilenceMs = 30_000;

class PhoneAudioSession {
  readonly #listening = new AbortController();
  #isInBackground = false;
  #isInterrupted = false;
  /** The recording that was paused by this class, and resumes when the shell allows it. */
  #pending?: PendingResume;
  readonly #silence = new MicrophoneSilence();
  #lastSilence = -Infinity;

  constructor(private readonly recorder: ObservedRecorder) {
    const { signal } = this.#listening;
    const look = () => (document.hidden ? this.hide() : this.#onReturn());
    document.addEventListener('visibilitychange', look, { signal });
    window.addEventListener('focus', () => this.#onReturn(), { signal });
    window.addEventListener('pageshow', () => this.#onReturn(), { signal });
    // Android reports neither a phone call nor its end, so there the recording resumes when the page is visible again.
    const plugin = isIosShell() && getMobilePlugin('RecordingKeepAlive', ['addListener']);
    if (!plugin) return;
    const shell = addHostListener(plugin, 'recordingLifecycle', ({ phase }) =>
      this.#onLifecycle(phase),
    );
    signal.addEventListener('abort', shell.remove);
  }

  get #isDisposed(): boolean {
    return this.#listening.signal.aborted;
  }

  /**
   * Whether the recording needs a visible page. iOS takes the microphone from a hidden page, but not from the phone's
   * own recorder.
   */
  get #needsVisiblePage(): boolean {
    return isIosShell() && !this.recorder.nativeCapture();
  }

  get #mayCapture(): boolean {
    const isHidden = document.hidden || this.#isInBackground;
    return !this.#isInterrupted && !(isHidden && this.#needsVisiblePage);
  }

  dispose(): void {
    this.#listening.abort();
    this.#pending = undefined;
  }

  #onLifecycle(phase: 'background' | 'interrupted' | 'foreground' | 'resumable' | 'manual'): void {
    switch (phase) {
      case 'background':
        this.#isInBackground = true;
        return this.hide();
      case 'interrupted':
        this.#isInterrupted = true;
        return this.#pause();
      case 'foreground':
        this.#isInBackground = false;
        return this.#onReturn();
      case 'resumable':
        this.#isInterrupted = false;
        return this.#onReturn();
      // The interruption is over, but only the user can resume the recording.
      case 'manual':
        this.#isInterrupted = false;
        this.#pending = undefined;
    }
  }

  /** Pauses a recording that needs a visible page. */
  hide(): void {
    if (this.#needsVisiblePage) this.#pause();
  }

  /** Pauses a recording whose microphone the phone takes away. */
  #pause(): void {
    const { phase, resuming } = this.recorder.getState();
    if (this.#isDisposed || (phase !== 'recording' && !resuming)) return;
    const pending = { identity: this.recorder.identity(), pausedAt: Date.now() };
    this.recorder.pauseSystem();
    if (this.#isPausedHere(pending)) this.#pending = pending;
  }

  #isPausedHere({ identity }: PendingResume): boolean {
    const { phase, pauseReason } = this.recorder.getState();
    const isBySystem = pauseReason === RecordingPauseReason.SYSTEM_AUDIO_INTERRUPTION;
    return phase === 'paused' && isBySystem && identity === this.recorder.identity();
  }

  #mayResume(pending: PendingResume): boolean {
    const isPending = !this.#isDisposed && pending === this.#pending;
    const isWanted = isPending && isStillWanted('continue', pending.pausedAt);
    return isWanted && !this.recorder.getState().resuming && this.#isPausedHere(pending);
  }

  #onReturn(): void {
    this.#silence.watch();
    this.#tryToResume();
  }

  /** Resumes the pending recording if the phone allows it. */
  readonly #tryToResume = restartable(async () => {
    const pending = this.#pending;
    if (!pending || !this.#mayCapture) return;
    const plugin = getMobilePlugin('RecordingKeepAlive', ['getStatus']);
    if (!plugin || !this.#mayResume(pending)) {
      this.#pending = undefined;
      return;
    }
    await this.#resume(pending, plugin).catch(() => {
      // After a failure, only the user can resume the recording.
      if (pending === this.#pending) this.#pending = undefined;
    });
  });

  async #resume(pending: PendingResume, plugin: KeepAlive): Promise<void> {
    const status = await withTimeout(plugin.getStatus(), statusMs, 'Recording status unavailable');
    if (!this.#mayResume(pending) || !this.#mayCapture) return;
    const isAsleep = status.appActive === false && this.#needsVisiblePage;
    if (isAsleep || status.canResumeRecording === false) return;
    if (status.microphone === 'denied') this.recorder.permissionDenied();
    if (status.microphone !== 'granted') return;
    await this.recorder.resume();
    this.#silence.watch();
    // If the recording could not resume, the next event starts another attempt.
    if (this.#isPausedHere(pending)) return;
    this.#pending = undefined;
    // Another phone call may have begun while the recording resumed.
    if (!this.#mayCapture) this.#pause();
  }

  /** Pauses the recording if the microphone has been silent for so long that it must be lost. Returns whether it has. */
  pauseIfSilent(frame: Uint8Array, time: number): boolean {
    const mayBeLost = !this.#isDisposed && this.#needsVisiblePage;
    const isSilent = mayBeLost && frame.every((byte) => byte === 0);
    if (!this.#silence.lastsTooLong(isSilent, time)) return false;
    const { phase, resuming } = this.recorder.getState();
    if (phase !== 'recording' || resuming) return false;
    const isRepeated = time - this.#lastSilence < repeatedSilenceMs;
    this.#lastSilence = time;
    this.#pause();
    if (isRepeated) {
      this.#pending = undefined;
      this.recorder.captureUnavailable();
    } else this.#onReturn();
    return true;
  }

  /**
   * Pauses the recording until the phone gives the microphone back, if the phone has taken it away. Returns whether it
   * has. If the phone's own recorder is interrupted, the phone has always taken the microphone.
   */
  pauseIfInterrupted(): boolean {
    if (this.#isDisposed || (this.#mayCapture && !this.recorder.nativeCapture())) return false;
    this.#pause();
    return true;
  }
}

let current: PhoneAudioSession | undefined;

/**
 * Pauses and resumes recordings when a phone takes the microphone away and gives it back. Returns undefined on other
 * devices.
 */
export function installPhoneAudioSession(
  recorder: ObservedRecorder,
): { hide(): void; dispose(): void } | undefined {
  if (!getMobilePlatform()) return undefined;
  const session = new PhoneAudioSession(recorder);
  current = session;
  return {
    hide: () => session.hide(),
    dispose() {
      session.dispose();
      if (current === session) current = undefined;
    },
  };
}

/** Whether the frame must be dropped, because the microphone is lost and the recording was paused. */
export const observeCaptureFrame = (frame: Uint8Array, time = Date.now()): boolean =>
  current?.pauseIfSilent(frame, time) ?? false;

/** Pauses the recording if the phone has interrupted the microphone. Returns whether it has. */
export const pauseIfPhoneTookMicrophone = (): boolean => current?.pauseIfInterrupted() ?? false;
