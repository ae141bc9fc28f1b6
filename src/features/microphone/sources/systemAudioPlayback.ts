import { UserFacingError } from '../userFacingError.ts';
import { t } from '#i18n/texts.ts';
import type { NativeSystemAudioSession } from '#hosts/desktop/adapters.ts';
import { withTimeout } from '#hosts/withTimeout.ts';
import { reportClientErrorThrottled } from '#transport/telemetry/errorReports.ts';
import { visibilityDiagnostics } from '#transport/telemetry/visibilityDiagnostics.ts';
import { waitForAudioContextRunning } from '../audio/context.ts';
import { keepContextRunning } from './contextRunning.ts';
import { RecordingGateAbort } from './failures.ts';
import { PcmPlayer } from './pcmPlayer.ts';

export type NativeHost = 'android' | 'desktop';

const firstSoundPatience = 5000;
/** In seconds. Playback that stood still goes on where it was. With a longer queue a stop would keep its user waiting. */
const noticeableQueue = 5;
const longestQueue = 60;

function refusal(reason?: string): Error {
  if (reason === 'cancelled') return new RecordingGateAbort('dismissed');
  if (reason === 'unsupported') return new UserFacingError(t('errors.systemAudioUnavailable'));
  return new UserFacingError(t('errors.systemAudioDenied'));
}

/** What the shell or the browser reports in its own words is logged, and told in ours. */
const inOurWords =
  (message: string) =>
  (failure: unknown): never => {
    console.error('[system-audio] Native capture failed', failure);
    throw new Error(message);
  };

/** Plays what one session of a native shell delivers, until that ends or fails. */
export class SystemAudioPlayback {
  readonly #player: PcmPlayer;
  readonly #running = new AbortController();
  readonly #unlisten: (() => void)[];
  #isStarted = false;
  #hasLeftShell = false;
  #isStallReported = false;
  #fail!: (failure: Error) => void;
  readonly #failure = new Promise<never>((_, reject) => (this.#fail = reject));
  #hear!: () => void;
  readonly #firstSound = new Promise<void>((resolve) => (this.#hear = resolve));

  constructor(
    private readonly session: NativeSystemAudioSession,
    private readonly host: NativeHost,
    private readonly output: AudioNode,
    /** Called once, with a sentence for the user, when a capture that had started is lost. */
    private readonly onLost: (message: string) => void,
  ) {
    this.#failure.catch(() => undefined);
    this.#player = new PcmPlayer(this.#context, output);
    this.#unlisten = [session.onData(this.#play), session.onError(this.#lose)];
  }

  get #context(): AudioContext {
    return this.output.context as AudioContext;
  }

  /** What the shell has delivered plays a little later, on a busy device by seconds. */
  get behindMs(): number {
    return Math.max(0, this.#player.queued * 1000);
  }

  /** Resolves once there is sound. */
  async start(): Promise<void> {
    const failed = t('errors.systemAudioFailed');
    const late = this.host === 'android' ? failed : t('errors.systemAudioTimeout');
    const { signal } = this.#running;
    keepContextRunning(this.#context, signal, () => {
      // Later the user's next touch lets it go on, and nothing is lost meanwhile.
      if (!this.#isStarted) void this.#lose(failed);
    });
    try {
      const answer = this.session.start().catch(inOurWords(failed));
      const { started, reason } = await Promise.race([answer, this.#failure]);
      if (!started) throw refusal(reason);
      const running = waitForAudioContextRunning(this.#context, signal).catch(inOurWords(late));
      const sounding = Promise.all([this.#firstSound, running]);
      await withTimeout(Promise.race([sounding, this.#failure]), firstSoundPatience, late);
      // What has waited for the context would delay all that follows, and a stop would cut off its end.
      this.#player.stop();
      this.#isStarted = true;
    } catch (failure) {
      this.end();
      throw failure;
    }
  }

  get hasEnded(): boolean {
    return this.#running.signal.aborted;
  }

  /** Leaves out what was played while the recording was paused. */
  skipToNow = (): void => this.#player.stop();

  /** A start that still waits fails with the reason. */
  end(reason = new UserFacingError(t('errors.systemAudioFailed'))): void {
    if (this.#running.signal.aborted) return;
    this.#fail(reason);
    this.#running.abort();
    this.#leaveShell();
    this.#player.stop();
  }

  #leaveShell(): void {
    if (this.#hasLeftShell) return;
    this.#hasLeftShell = true;
    for (const unlisten of this.#unlisten) unlisten();
    this.session.stop().catch(() => undefined);
  }

  /** Nothing more comes, but what has arrived is recorded before anybody stops. */
  readonly #lose = async (message: string): Promise<void> => {
    if (this.#hasLeftShell) return;
    this.#leaveShell();
    if (this.#isStarted) await this.#player.playedOut();
    if (this.#running.signal.aborted) return;
    this.end(new Error(message));
    if (this.#isStarted) this.onLost(message);
  };

  readonly #play = (pcm: Uint8Array<ArrayBuffer>): void => {
    this.#hear();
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
