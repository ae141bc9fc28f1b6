import type { NativeSystemAudioSession } from '#hosts/desktop/adapters.ts';
import { withTimeout } from '#hosts/withTimeout.ts';
import { t } from '#i18n/texts.ts';
import { reportClientErrorThrottled } from '#transport/telemetry/errorReports.ts';
import { visibilityDiagnostics } from '#transport/telemetry/visibilityDiagnostics.ts';
import { waitForAudioContextRunning } from '../audio/context.ts';
import { UserFacingError } from '../userFacingError.ts';
import { keepContextRunning } from './contextRunning.ts';
import { RecordingGateAbort } from './failures.ts';
import { PcmPlayer } from './pcmPlayer.ts';

export type NativeHost = 'android' | 'desktop';

const firstSoundPatienceMs = 5000;
/**
 * Limits for the sound that waits to be played, in seconds. A recording can't end before this sound has been played.
 */
const noticeableQueue = 5;
const longestQueue = 60;

function refusal(reason?: string): Error {
  if (reason === 'cancelled') return new RecordingGateAbort('dismissed');
  if (reason === 'unsupported') return new UserFacingError(t('errors.systemAudioUnavailable'));
  return new UserFacingError(t('errors.systemAudioDenied'));
}

/**
 * Logs the failure and throws an error with a message for the user instead. The original message may be in another
 * language.
 */
const logAndThrow =
  (message: string) =>
  (failure: unknown): never => {
    console.error('[system-audio] Native capture failed', failure);
    throw new Error(message);
  };

/** Plays the sound of one session of a native application, until the session ends or fails. */
export class SystemAudioPlayback {
  readonly #player: PcmPlayer;
  readonly #running = new AbortController();
  readonly #unlisten: (() => void)[];
  /** While `draining`, the session is already lost, but the sound that has arrived is still being played. */
  #status: 'starting' | 'playing' | 'draining' | 'ended' = 'starting';
  #isStallReported = false;
  #fail!: (failure: Error) => void;
  readonly #failure = new Promise<never>((_, reject) => (this.#fail = reject));
  #resolveFirstSound!: () => void;
  readonly #firstSound = new Promise<void>((resolve) => (this.#resolveFirstSound = resolve));

  constructor(
    private readonly session: NativeSystemAudioSession,
    private readonly host: NativeHost,
    private readonly output: AudioNode,
    /** Called once, with a message for the user, if a running capture is lost. */
    private readonly onLost: (message: string) => void,
  ) {
    this.#failure.catch(() => undefined);
    this.#player = new PcmPlayer(this.#context, output);
    this.#unlisten = [session.onData(this.#play), session.onError(this.#lose)];
  }

  get #context(): AudioContext {
    return this.output.context as AudioContext;
  }

  /** The delay between the delivery of the sound and its playback. On a busy device, this may be seconds. */
  get behindMs(): number {
    return Math.max(0, this.#player.queued * 1000);
  }

  /** Resolves when the first sound has arrived. */
  async start(): Promise<void> {
    const failed = t('errors.systemAudioFailed');
    const late = this.host === 'android' ? failed : t('errors.systemAudioTimeout');
    const { signal } = this.#running;
    keepContextRunning(this.#context, signal, () => {
      // Report a suspended context only during the start. Later, the context resumes when the user clicks.
      if (this.#status === 'starting') void this.#lose(failed);
    });
    try {
      const answer = this.session.start().catch(logAndThrow(failed));
      const { started, reason } = await Promise.race([answer, this.#failure]);
      if (!started) throw refusal(reason);
      const running = waitForAudioContextRunning(this.#context, signal).catch(logAndThrow(late));
      const sounding = Promise.all([this.#firstSound, running]);
      await withTimeout(Promise.race([sounding, this.#failure]), firstSoundPatienceMs, late);
      // Drop the sound that has waited for the audio context, because it would delay all later sound.
      this.#player.stop();
      if (!this.hasEnded) this.#status = 'playing';
    } catch (failure) {
      this.end();
      throw failure;
    }
  }

  get hasEnded(): boolean {
    return this.#status === 'ended';
  }

  /** Drops the sound that arrived during a pause and hasn't been played yet. */
  skipToNow = (): void => this.#player.stop();

  /** Ends the playback. If `start` is still waiting, it throws `reason`. */
  end(reason = new UserFacingError(t('errors.systemAudioFailed'))): void {
    if (this.hasEnded) return;
    const hasSession = this.#status !== 'draining';
    this.#status = 'ended';
    this.#fail(reason);
    this.#running.abort();
    if (hasSession) this.#leaveSession();
    this.#player.stop();
  }

  #leaveSession(): void {
    for (const unlisten of this.#unlisten) unlisten();
    this.session.stop().catch(() => undefined);
  }

  /** Handles a lost session. The sound that has already arrived is played to its end, so that it is recorded. */
  readonly #lose = async (message: string): Promise<void> => {
    if (this.#status === 'starting') return this.end(new Error(message));
    if (this.#status !== 'playing') return;
    this.#status = 'draining';
    this.#leaveSession();
    await this.#player.playedOut();
    if (this.hasEnded) return;
    this.end(new Error(message));
    this.onLost(message);
  };

  readonly #play = (pcm: Uint8Array<ArrayBuffer>): void => {
    this.#resolveFirstSound();
    this.#player.play(pcm);
    const { queued } = this.#player;
    if (queued > noticeableQueue && !this.#isStallReported) {
      this.#isStallReported = true;
      reportClientErrorThrottled('system-audio', 'playback_stalled', {
        audio_context_state: this.#context.state,
        queued_ms: Math.round(queued * 1000),
        ...visibilityDiagnostics(),
      });
    }
    if (queued > longestQueue) void this.#lose(t('errors.systemAudioInterrupted'));
  };
}
