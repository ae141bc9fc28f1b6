import { isStillWanted } from '#base/isStillWanted.ts';
import type { RecorderState } from '#features/recorderState/state.ts';
import { addHostListener } from '#hosts/listeners.ts';
import { getMobilePlatform, getMobilePlugin, type MobilePlugins } from '#hosts/mobile.ts';
import { withTimeout } from '#hosts/withTimeout.ts';
import { RecordingPauseReason } from '#schema/vorlane/recording/v1/control_pb.ts';
import { isIosShell } from '#hosts/iosShell.ts';

type KeepAlive = MobilePlugins['RecordingKeepAlive'];

/** What the observer sees and moves of the recorder. */
export interface ObservedRecorder {
  getState(): Pick<RecorderState, 'phase' | 'pauseReason' | 'resuming'>;
  /** Names the running recording: another name is another recording. */
  identity(): string;
  /** Pauses with the reason SYSTEM_AUDIO_INTERRUPTION. */
  pauseSystem(): void;
  resume(): unknown;
  permissionDenied(): void;
  captureUnavailable(): void;
  /** The shell's own recorder goes on in the background. */
  nativeCapture(): boolean;
}

interface PendingResume {
  identity: string;
  pausedAt: number;
}

const statusMs = 3000;
/** So long after a return to the page silence may mean that the microphone did not come back. */
const graceMs = 20_000;
const silenceMs = 4000;
/** Two silences this close mean that resuming does not help. */
const repeatedSilenceMs = 30_000;

class PhoneAudioSession {
  readonly #listening = new AbortController();
  #isInBackground = false;
  #isInterrupted = false;
  /** The recording that was paused here, and goes on when the shell allows it. */
  #pending?: PendingResume;
  #isResuming = false;
  #isAskedAgain = false;
  #silentSince?: number;
  #graceEnd = 0;
  #lastSilence = -Infinity;

  constructor(private readonly recorder: ObservedRecorder) {
    const { signal } = this.#listening;
    const look = () => (document.hidden ? this.hide() : this.#returned());
    document.addEventListener('visibilitychange', look, { signal });
    window.addEventListener('focus', () => this.#returned(), { signal });
    window.addEventListener('pageshow', () => this.#returned(), { signal });
    // Android tells of no call, nor of its end: there the recording goes on when the page is seen again.
    const plugin = isIosShell() && getMobilePlugin('RecordingKeepAlive', ['addListener']);
    if (!plugin) return;
    const shell = addHostListener(plugin, 'recordingLifecycle', ({ phase }) => this.#hear(phase));
    signal.addEventListener('abort', shell.remove);
  }

  get #isDisposed(): boolean {
    return this.#listening.signal.aborted;
  }

  /** iOS takes the microphone from a page that nobody sees, but not from the phone's own recorder. */
  get #mustBeSeen(): boolean {
    return isIosShell() && !this.recorder.nativeCapture();
  }

  get #mayHear(): boolean {
    const isHidden = document.hidden || this.#isInBackground;
    return !this.#isInterrupted && !(isHidden && this.#mustBeSeen);
  }

  dispose(): void {
    this.#listening.abort();
    this.#pending = undefined;
  }

  #hear(phase: 'background' | 'interrupted' | 'foreground' | 'resumable' | 'manual'): void {
    if (phase === 'background') this.#isInBackground = true;
    if (phase === 'interrupted') this.#isInterrupted = true;
    if (phase === 'foreground') this.#isInBackground = false;
    if (phase === 'resumable' || phase === 'manual') this.#isInterrupted = false;
    if (phase === 'background') this.hide();
    else if (phase === 'interrupted') this.#pause();
    else if (phase === 'manual') this.#pending = undefined;
    else this.#returned();
  }

  /** Nobody sees the page any more. */
  hide(): void {
    if (this.#mustBeSeen) this.#pause();
  }

  /** Pauses a recording whose microphone is being taken away. */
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
    const isWanted = isPending && isStillWanted('goOn', pending.pausedAt);
    return isWanted && !this.recorder.getState().resuming && this.#isPausedHere(pending);
  }

  #returned(): void {
    this.#graceEnd = Date.now() + graceMs;
    if (this.#isResuming) this.#isAskedAgain = true;
    else void this.#tryToResume();
  }

  async #tryToResume(): Promise<void> {
    const pending = this.#pending;
    if (!pending || !this.#mayHear) return;
    const plugin = getMobilePlugin('RecordingKeepAlive', ['getStatus']);
    if (!plugin || !this.#mayResume(pending)) {
      this.#pending = undefined;
      return;
    }
    this.#isResuming = true;
    try {
      await this.#resume(pending, plugin);
    } catch {
      if (pending === this.#pending) this.#pending = undefined;
    } finally {
      this.#isResuming = false;
    }
    if (!this.#isAskedAgain) return;
    this.#isAskedAgain = false;
    await this.#tryToResume();
  }

  async #resume(pending: PendingResume, plugin: KeepAlive): Promise<void> {
    const status = await withTimeout(plugin.getStatus(), statusMs, 'Recording status unavailable');
    if (!this.#mayResume(pending) || !this.#mayHear) return;
    const isAsleep = status.appActive === false && this.#mustBeSeen;
    if (isAsleep || status.canResumeRecording === false) return;
    if (status.microphone === 'denied') this.recorder.permissionDenied();
    if (status.microphone !== 'granted') return;
    await this.recorder.resume();
    this.#graceEnd = Date.now() + graceMs;
    // What could not go on waits for the next time.
    if (this.#isPausedHere(pending)) return;
    this.#pending = undefined;
    // The phone may have rung again meanwhile.
    if (!this.#mayHear) this.#pause();
  }

  /** Whether a frame ends a silence that only a lost microphone makes. Such a frame is not recorded. */
  hearFrame(frame: Uint8Array, time: number): boolean {
    if (this.#isDisposed || !this.#mustBeSeen || frame.some((byte) => byte !== 0)) {
      this.#silentSince = undefined;
      return false;
    }
    if (this.#silentSince === undefined && time > this.#graceEnd) return false;
    this.#silentSince ??= time;
    if (time - this.#silentSince < silenceMs) return false;
    this.#silentSince = undefined;
    return this.#endSilence(time);
  }

  #endSilence(time: number): boolean {
    const { phase, resuming } = this.recorder.getState();
    if (phase !== 'recording' || resuming) return false;
    const isRepeated = time - this.#lastSilence < repeatedSilenceMs;
    this.#lastSilence = time;
    this.#pause();
    if (isRepeated) {
      this.#pending = undefined;
      this.recorder.captureUnavailable();
    } else this.#returned();
    return true;
  }

  /** Whether the microphone ended because the phone took it, so that it comes back. */
  interruptInput(): boolean {
    if (this.#isDisposed || (this.#mayHear && !this.recorder.nativeCapture())) return false;
    this.#pause();
    return true;
  }
}

let current: PhoneAudioSession | undefined;

/** Pauses and resumes recordings as a phone takes the microphone away and gives it back. Nothing elsewhere. */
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

/** Tells whether the frame is to be dropped: the microphone is lost, and the recording was paused. */
export const observeCaptureFrame = (frame: Uint8Array, time = Date.now()): boolean =>
  current?.hearFrame(frame, time) ?? false;

/** Tells whether the phone is behind an interruption of the microphone, which is then no failure. */
export const interruptCaptureInput = (): boolean => current?.interruptInput() ?? false;
