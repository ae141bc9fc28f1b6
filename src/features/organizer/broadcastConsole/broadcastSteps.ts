import { watchSleep } from '#base/watchSleep.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { MicrophoneCaptureError } from '#features/broadcast/mediaErrors.ts';
import { closeMicrophoneAhead } from '#features/microphone/devices/openAhead.ts';
import { captureErrorMessage } from '#features/microphone/errorMessage.ts';
import { isGivenUp } from '#features/microphone/sources/failures.ts';
import { completeBroadcast } from '#features/recorderState/conference/broadcastCompletion.ts';
import { markBroadcastStopped } from '#features/recorderState/conference/broadcastMarkers.ts';
import { clearConferenceRecordingPointer } from '#features/recorderState/conference/recoveryPointer.ts';
import { isPaused, isRecording, isRecordingUnderWay } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { t } from '#i18n/texts.ts';
import type { ConferenceRecordingTarget } from '#models/conferences/target.ts';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import { isRefusal } from '#transport/failures/errors.ts';
import { finishLeftRecording } from '../finishLeftRecording.ts';
import { automaticStep } from './automaticStep.ts';
import { beginBroadcast, type StartConsole } from './beginBroadcast.ts';
import { BroadcastOutput } from './broadcastOutput.ts';
import { BroadcastVideo } from './broadcastVideo.ts';
import { type BroadcastState, ConsoleBroadcast } from './consoleBroadcast.ts';
import { isOpened, type OpenedBroadcast } from './openedBroadcast.ts';
import { isSentByThisDevice } from './otherSender.ts';

const recorder = () => useRecorderStore.getState();

function senderId(): number {
  const userId = useAuthStore.getState().user?.id;
  if (userId === undefined) throw new Error('Broadcast owner is unavailable');
  return userId;
}

function startFailure(failure: unknown): string | undefined {
  if (isGivenUp(failure)) return undefined;
  if (failure instanceof MicrophoneCaptureError) return t('conference.media.deviceFailed');
  // Another organizer may have started or ended a broadcast. The console shows the change a few seconds later.
  if (isRefusal(failure)) return t('conference.record.sessionChanged');
  return captureErrorMessage(failure);
}

interface ConsoleParts extends StartConsole {
  onEndFailed: (failure: unknown) => void;
  /**
   * Asks whether to end a broadcast that this page isn't sending. `isOurs` is true if this device has opened the
   * broadcast.
   */
  confirmEnd: (isOurs: boolean) => Promise<boolean>;
}

/**
 * Starts and ends the broadcasts of a session, one step at a time. Reacts to changes of the recorder and of the
 * broadcast.
 */
export class BroadcastSteps {
  readonly broadcast = new ConsoleBroadcast();
  readonly #output = new BroadcastOutput(
    new BroadcastVideo((problem) => this.broadcast.change({ videoArchiveError: t(problem) })),
  );

  constructor(private readonly console: ConsoleParts) {}

  /**
   * Shows a broadcast, unless the organizer has left the console. The next recording is then private, and must not
   * belong to a broadcast.
   */
  #show = (shown: Partial<BroadcastState> & { target: ConferenceRecordingTarget }): void => {
    if (this.#output.state !== 'left') this.broadcast.show(shown.target, shown);
  };

  /** Runs a step. Buttons are disabled and no other step begins until it has ended. */
  async #whileBusy(busy: BroadcastState['busy'], work: () => Promise<void>): Promise<void> {
    this.broadcast.change({ busy });
    try {
      await work();
    } finally {
      this.broadcast.change({ busy: undefined });
      // While a step is running, no automatic step begins, so look for missed changes now.
      this.runAutomaticStep();
    }
  }

  /** Starts or resumes the broadcast, with the camera off, so that nobody is filmed by surprise. */
  begin = async (): Promise<void> => {
    const { target, stopped, stoppedAtMs, busy } = this.broadcast.state;
    if (!target || busy || isRecordingUnderWay(recorder())) return;
    this.broadcast.change({
      lifecycleError: undefined,
      videoArchiveError: undefined,
      interruptedId: undefined,
    });
    await this.#whileBusy('preparing', async () => {
      try {
        await beginBroadcast(
          { target, stopped, stoppedAtMs },
          {
            userId: senderId(),
            console: this.console,
            output: this.#output,
            show: this.#show,
            askedAt: Date.now(),
          },
        );
      } catch (failure) {
        this.broadcast.change({ lifecycleError: startFailure(failure) });
      } finally {
        closeMicrophoneAhead();
      }
    });
  };

  /** Ends the broadcast for everybody. If the broadcast is already over, ends only this device's recording. */
  end = async (): Promise<void> => {
    const { target, stopped, busy } = this.broadcast.state;
    const { phase, stopRecording } = recorder();
    if (busy || phase === 'starting' || phase === 'stopping') return;
    if (isOpened(target) && !stopped)
      return this.#whileBusy('completing', () => this.#endForEverybody(target));
    // This recording was started on the record page and has no broadcast to end.
    if (isRecording({ phase })) stopRecording();
  };

  async #endForEverybody(target: OpenedBroadcast): Promise<void> {
    const isRecordedHere = isRecording(recorder());
    this.console.leaveTranscript();
    this.broadcast.change({ lifecycleError: undefined });
    let isRetriedLater = false;
    try {
      const userId = senderId();
      // If the request to end the broadcast fails, the marker makes this device repeat the request.
      isRetriedLater = isRecordedHere || isSentByThisDevice(userId, target);
      if (isRetriedLater) markBroadcastStopped(userId, target);
      if (isRecordedHere) recorder().stopRecording('console');
      const outcomes = await Promise.allSettled([
        this.#output.stop(),
        completeBroadcast(userId, target),
      ]);
      const failed = outcomes.find((outcome) => outcome.status === 'rejected');
      if (failed) throw failed.reason;
      if (!isRecordedHere) await finishLeftRecording(userId, target);
      clearConferenceRecordingPointer(userId, target);
    } catch (failure) {
      if (isRetriedLater) this.broadcast.change({ stopped: true });
      else this.console.onEndFailed(failure);
    }
  }

  /** Ends the broadcast. If this page isn't sending, asks first, because the broadcast may be a colleague's. */
  endWhenSure = async (): Promise<void> => {
    const { target, stopped, busy } = this.broadcast.state;
    const isSentHere = isRecordingUnderWay(recorder());
    if (isSentHere || !isOpened(target) || stopped || busy) return this.end();
    // Keep `busy` set while the dialog is open. Otherwise, an interrupted broadcast could reconnect.
    await this.#whileBusy('completing', async () => {
      const isSure = await this.console.confirmEnd(isSentByThisDevice(senderId(), target));
      if (isSure) await this.#endForEverybody(target);
    });
  };

  /** Stops sending after the recording was ended outside the console. */
  #stopSending = () =>
    this.#whileBusy('completing', async () => {
      try {
        await this.#output.stop();
      } catch (failure) {
        this.broadcast.change({ lifecycleError: errorMessage(failure) });
      }
    });

  #sendAgainTo = (broadcast: OpenedBroadcast) =>
    this.#whileBusy('preparing', async () => {
      this.broadcast.change({ lifecycleError: undefined });
      try {
        await this.#output.sendAgain(broadcast);
      } catch (failure) {
        this.broadcast.change({ lifecycleError: startFailure(failure) });
      }
    });

  /** Ends or resumes the broadcast if a change of the recorder or of the broadcast requires it. */
  runAutomaticStep = (): void => {
    const { target } = this.broadcast.state;
    switch (automaticStep(recorder(), this.broadcast.state, this.#output)) {
      case 'end':
        // Remember the service's request to stop, so that it doesn't end the next broadcast, too.
        this.broadcast.change({ answeredStopId: recorder().authoritativeStopRequestId });
        return void this.end();
      case 'stopSending':
        return void this.#stopSending();
      case 'sendAgain':
        return void (isOpened(target) && this.#sendAgainTo(target));
      case 'resume':
        return void this.begin();
    }
  };

  /** Whether the audience would lose the broadcast if this page closed. */
  isSending = (): boolean =>
    this.#output.state === 'sending' && this.broadcast.state.busy !== 'completing';

  /** Reconnects to the audience after the connection was lost. */
  sendAgain = async (): Promise<void> => {
    const { target, busy } = this.broadcast.state;
    if (isOpened(target) && this.#output.state === 'sending' && !busy)
      await this.#sendAgainTo(target);
  };

  /** Sets the publisher panel, which sends the picture, when it appears on the page. */
  connectPublisher = (publisher: BroadcastOutput['publisher']): void => {
    this.#output.publisher = publisher;
  };

  /** Follows the recorder while the console is open. Returns a function that ends this when the organizer leaves. */
  open(): () => void {
    this.#output.enter();
    // The recorder doesn't detect that the device sleeps during a pause, so the console watches for sleep, too.
    const stopWatching = watchSleep(() => {
      if (isPaused(recorder())) this.#output.stopAfterSleep();
    });
    const unsubscribe = useRecorderStore.subscribe((now, before) => {
      if (isPaused(now) !== isPaused(before)) this.#output.followPause(now);
      this.runAutomaticStep();
    });
    return () => {
      stopWatching();
      unsubscribe();
      this.broadcast.leave();
      this.#output.leave();
    };
  }
}
