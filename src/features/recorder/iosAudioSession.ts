import type { RecorderState } from '#features/recorder/state.ts';
import { addHostListener } from '#hosts/listeners.ts';
import { getMobilePlugin, type MobilePlugins } from '#hosts/mobile.ts';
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
}

const statusMs = 3000;
/** So long after a return to the page silence may mean that the microphone did not come back. */
const graceMs = 20_000;
const silenceMs = 4000;
/** Two silences this close mean that resuming does not help. */
const repeatedSilenceMs = 30_000;

class IosAudioSession {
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
    const look = () => (document.hidden ? this.pause() : this.#returned());
    document.addEventListener('visibilitychange', look, { signal });
    window.addEventListener('focus', () => this.#returned(), { signal });
    window.addEventListener('pageshow', () => this.#returned(), { signal });
    const plugin = getMobilePlugin('RecordingKeepAlive', ['addListener']);
    if (!plugin) return;
    const shell = addHostListener(plugin, 'recordingLifecycle', ({ phase }) => this.#hear(phase));
    signal.addEventListener('abort', shell.remove);
  }

  get #isDisposed(): boolean {
    return this.#listening.signal.aborted;
  }

  get #isInForeground(): boolean {
    return !document.hidden && !this.#isInBackground && !this.#isInterrupted;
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
    if (phase === 'background' || phase === 'interrupted') this.pause();
    else if (phase === 'manual') this.#pending = undefined;
    else this.#returned();
  }

  /** Pauses a recording whose microphone is being taken away. */
  pause(): void {
    if (this.#isDisposed || this.recorder.nativeCapture()) return;
    if (this.recorder.getState().phase !== 'recording') return;
    const pending = { identity: this.recorder.identity() };
    this.recorder.pauseSystem();
    if (this.#isPausedHere(pending)) this.#pending = pending;
  }

  #isPausedHere({ identity }: PendingResume): boolean {
    const { phase, pauseReason } = this.recorder.getState();
    const isByIos = pauseReason === RecordingPauseReason.SYSTEM_AUDIO_INTERRUPTION;
    return phase === 'paused' && isByIos && identity === this.recorder.identity();
  }

  #mayResume(pending: PendingResume): boolean {
    const isWanted = !this.#isDisposed && pending === this.#pending;
    return isWanted && !this.recorder.getState().resuming && this.#isPausedHere(pending);
  }

  #returned(): void {
    this.#graceEnd = Date.now() + graceMs;
    if (this.#isResuming) this.#isAskedAgain = true;
    else void this.#tryToResume();
  }

  async #tryToResume(): Promise<void> {
    const pending = this.#pending;
    if (!pending || !this.#isInForeground) return;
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
    if (!this.#mayResume(pending) || !this.#isInForeground) return;
    if (status.appActive === false || status.canResumeRecording === false) return;
    this.#pending = undefined;
    if (status.microphone === 'denied') this.recorder.permissionDenied();
    if (status.microphone !== 'granted') return;
    await this.recorder.resume();
    this.#graceEnd = Date.now() + graceMs;
  }

  /** Whether a frame ends a silence that only a lost microphone makes. Such a frame is not recorded. */
  hearFrame(frame: Uint8Array, time: number): boolean {
    if (this.#isDisposed || frame.some((byte) => byte !== 0)) {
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
    this.pause();
    if (isRepeated) {
      this.#pending = undefined;
      this.recorder.captureUnavailable();
    } else this.#returned();
    return true;
  }

  /** Whether the microphone ended because iOS took it, so that it comes back. */
  interruptInput(): boolean {
    if (this.#isDisposed || this.#isInForeground) return false;
    this.pause();
    return true;
  }
}

let current: IosAudioSession | undefined;

/** Pauses and resumes recordings as iOS takes the microphone away and gives it back. Nothing elsewhere. */
export function installIosAudioSessionObserver(
  recorder: ObservedRecorder,
): { background(): void; dispose(): void } | undefined {
  if (!isIosShell()) return undefined;
  const session = new IosAudioSession(recorder);
  current = session;
  return {
    background: () => session.pause(),
    dispose() {
      session.dispose();
      if (current === session) current = undefined;
    },
  };
}

/** Tells whether the frame is to be dropped: the microphone is lost, and the recording was paused. */
export const observeCaptureFrame = (frame: Uint8Array, time = Date.now()): boolean =>
  current?.hearFrame(frame, time) ?? false;

/** Tells whether iOS is behind an interruption of the microphone, which is then no failure. */
export const interruptCaptureInput = (): boolean => current?.interruptInput() ?? false;
