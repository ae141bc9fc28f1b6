import { isStillWanted } from '#base/isStillWanted.ts';
import { MicrophoneCaptureError, PushUnsupportedError } from '#features/broadcast/mediaErrors.ts';
import { programDelayMs } from '#features/broadcast/programDelay.ts';
import type { ConferencePublisherHandle } from '#features/broadcast/publisher/publisherHandle.ts';
import type { BroadcastIds } from '#features/recorderState/conference/broadcastMarkers.ts';
import { currentTake } from '#features/recorderState/currentTake.ts';
import { isPaused, isRecording } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import type { RecorderState } from '#features/recorderState/state.ts';
import { t } from '#i18n/texts.ts';
import { RecordingPauseReason } from '#schema/vorlane/recording/v1/control_pb.ts';
import { isHttpError } from '#transport/failures/errors.ts';
import { broadcastSound, openBroadcastSound } from './broadcastSound.ts';
import type { BroadcastVideo } from './broadcastVideo.ts';

const recorder = () => useRecorderStore.getState();

/**
 * Resolves once the recorder has stopped. While the recorder is stopping, it still records the last sound of the
 * program stream.
 */
const untilStopped = (): Promise<void> =>
  new Promise((resolve) => {
    if (recorder().phase !== 'stopping') return resolve();
    const unsubscribe = useRecorderStore.subscribe(({ phase }) => {
      if (phase === 'stopping') return;
      unsubscribe();
      resolve();
    });
  });

/**
 * Throws an error with a message for the user in place of a technical connection error. Microphone and HTTP errors
 * already have such a message.
 */
export function explainConnection(failure: unknown): never {
  if (failure instanceof MicrophoneCaptureError || isHttpError(failure)) throw failure;
  const isUnsupported = failure instanceof PushUnsupportedError;
  const key = `conference.media.${isUnsupported ? 'unsupported' : 'connectionFailed'}` as const;
  throw new Error(t(key), { cause: failure });
}

/**
 * Sends a broadcast to its audience, and lets the recorder record the sound of the program stream.
 *
 * | event            | publisher panel            | video                       | recorder records                     |
 * | ---------------- | -------------------------- | --------------------------- | ------------------------------------ |
 * | `record`         | sends the microphone       | starts with `startVideo`    | the program stream                   |
 * | `stop`           | stops after the last sound | ends after the last picture | the program stream until its end     |
 * | `stopAfterSleep` | stops                      | ends at once                | the microphone after the pause       |
 * | `leave`          | is removed from the page   | ends at once                | the microphone after a pause         |
 * | `sendAgain`      | sends                      | starts                      | the program stream once it has sound |
 */
export class BroadcastOutput {
  /** "left": the organizer has left the console. Only `enter` ends this state. */
  state: 'idle' | 'sending' | 'left' = 'idle';

  /** The panel that sends picture and sound to the audience. Null while the panel isn't on the page. */
  publisher: ConferencePublisherHandle | null = null;

  constructor(private readonly video: BroadcastVideo) {}

  /** A start may still be running after the organizer has left the console, and must not change the state then. */
  #change(state: 'idle' | 'sending'): void {
    if (this.state !== 'left') this.state = state;
  }

  enter(): void {
    this.state = 'idle';
    void this.video.uploadEarlier();
  }

  /**
   * Throws if the organizer has left the console before the service answered. The broadcast must not start without
   * them.
   */
  expectOpenConsole = (): void => {
    if (this.state === 'left') throw new DOMException('The console has been left', 'AbortError');
  };

  /** Starts the publisher and the recorder. The recorder records the program stream instead of the microphone. */
  async record({ broadcast_id }: BroadcastIds): Promise<void> {
    const { publisher } = this;
    if (!publisher) throw new Error(t('conference.media.connectionFailed'));
    this.#change('sending');
    let hasProgram = false;
    await recorder().startConferenceProgramTranscription(async (microphone) => {
      this.expectOpenConsole();
      await publisher.start(broadcast_id, microphone).catch(explainConnection);
      const program = publisher.recordingStream();
      if (!program) throw new Error(t('conference.media.connectionFailed'));
      hasProgram = true;
      const sound = openBroadcastSound(microphone);
      sound.play(program);
      return sound.stream;
    }, programDelayMs);
    if (!hasProgram) throw new Error(t('conference.media.connectionFailed'));
    if (!isRecording(recorder()))
      throw new Error(recorder().error || t('conference.media.deviceFailed'));
  }

  /** Starts the video of a broadcast whose audience is connected, if there is a picture. */
  async startVideo(broadcast: BroadcastIds): Promise<void> {
    if (this.state === 'left') return;
    const hasStarted = this.video.start(broadcast, this.publisher?.recordingStream());
    // The recording may have ended while the publisher was connecting.
    if (hasStarted && !isRecording(recorder())) await this.stop();
  }

  /** Pauses and resumes the video together with the recording. After a sleep, also stops sending. */
  followPause(recorder: Pick<RecorderState, 'phase' | 'pauseReason'>): void {
    if (isPaused(recorder) && recorder.pauseReason === 'sleep') this.stopAfterSleep();
    else this.video.followPause(recorder);
  }

  /** Ends the broadcast for its audience after the last sound and picture have been recorded. */
  async stop(): Promise<void> {
    await this.video.finish();
    await untilStopped();
    this.#change('idle');
    this.publisher?.stop();
  }

  /** Stops sending after the device has slept, so that nobody sees or hears the organizer until they resume. */
  stopAfterSleep(): void {
    if (this.state !== 'sending' || !isRecording(recorder())) return;
    this.#change('idle');
    this.video.end();
    broadcastSound()?.playMicrophoneAfterPause();
    this.publisher?.stop();
  }

  /**
   * Whether the broadcast may resume by itself. After a pause by the user or a long absence, the user has to resume.
   */
  get maySendAgain(): boolean {
    const { phase, pauseReason } = recorder();
    if (phase !== 'paused') return phase === 'recording';
    const interruptedAt = broadcastSound()?.programEndedAt ?? 0;
    return (
      pauseReason === RecordingPauseReason.UNSPECIFIED && isStillWanted('continue', interruptedAt)
    );
  }

  /**
   * Sends the broadcast again after the organizer has returned to the console, or the connection to the audience is
   * back. If this fails, the state stays "sending". Otherwise, the console would try again at each change of the
   * recorder.
   */
  async sendAgain(broadcast: BroadcastIds): Promise<void> {
    this.#change('sending');
    const sound = broadcastSound();
    const publisher = this.publisher!;
    try {
      await publisher.start(broadcast.broadcast_id, sound?.microphone).catch(explainConnection);
      const program = publisher.recordingStream();
      // Until the program stream has sound, the recorder records the microphone.
      if (program && recorder().phase === 'recording') await sound?.untilHeard(program);
      if (program?.active && this.state !== 'left') sound?.play(program);
    } finally {
      const { phase, resumeRecording } = recorder();
      if (phase === 'paused' && this.maySendAgain && this.state !== 'left') await resumeRecording();
    }
    if (sound && this.state !== 'left') sound.programEndedAt = undefined;
    await this.startVideo(broadcast);
  }

  /** Pauses the recording when the organizer leaves the console, because the program stream ends, too. */
  leave(): void {
    const wasSending = this.state === 'sending';
    this.state = 'left';
    const { phase, interruptRecording } = recorder();
    if (phase === 'starting') currentTake()?.cancelStart();
    if (wasSending && broadcastSound() && isRecording(recorder())) {
      interruptRecording();
      broadcastSound()?.playMicrophoneAfterPause();
    }
    this.video.end();
  }
}
