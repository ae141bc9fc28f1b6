import { isStillWanted } from '#base/isStillWanted.ts';
import { MicrophoneCaptureError, PushUnsupportedError } from '#features/broadcast/mediaErrors.ts';
import { programDelayMs } from '#features/broadcast/programDelay.ts';
import { keepSources } from '#features/broadcast/publisher/keptSources.ts';
import type { ConferencePublisherHandle } from '#features/broadcast/publisher/publisherHandle.ts';
import type { BroadcastIds } from '#features/recorderState/conference/broadcastMarkers.ts';
import type { RecorderState } from '#features/recorderState/state.ts';
import { currentTake } from '#features/recorderState/currentTake.ts';
import { isPaused, isRecording } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { RecordingPauseReason } from '#schema/vorlane/recording/v1/control_pb.ts';
import { t } from '#i18n/texts.ts';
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
    const unfollow = useRecorderStore.subscribe(({ phase }) => {
      if (phase === 'stopping') return;
      unfollow();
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

/** Sends a broadcast to its audience, and lets the recorder record the sound of the program stream. */
export class BroadcastOutput {
  /** Whether the organizer has left the console. */
  isLeft = false;
  /** Whether the publisher panel is running. */
  isSending = false;

  /** The panel that sends picture and sound to the audience. Null while the panel isn't on the page. */
  publisher: ConferencePublisherHandle | null = null;

  constructor(private readonly video: BroadcastVideo) {}

  enterConsole(): void {
    this.isLeft = false;
    void this.video.sendLeft();
  }

  /**
   * Throws if the organizer has left the console before the service answered. The broadcast must not start without
   * them.
   */
  expectPage = (): void => {
    if (this.isLeft) throw new DOMException('The console has been left', 'AbortError');
  };

  /** Starts the publisher and the recorder. The recorder records the program stream instead of the microphone. */
  async record({ broadcast_id }: BroadcastIds): Promise<void> {
    const { publisher } = this;
    if (!publisher) throw new Error(t('conference.media.connectionFailed'));
    this.isSending = true;
    let hasProgram = false;
    await recorder().startConferenceProgramTranscription(async (microphone) => {
      this.expectPage();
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

  /** Starts the video of a broadcast whose audience is connected. */
  async keepVideo(broadcast: BroadcastIds): Promise<void> {
    if (!this.video.start(broadcast, this.publisher?.recordingStream())) return;
    // The organizer may have left the console or ended the recording while the publisher was connecting.
    if (this.isLeft) this.leaveConsole();
    else if (!isRecording(recorder())) await this.stop();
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
    this.isSending = false;
    this.publisher?.stop();
  }

  /** Stops sending after this device has lost its audience. Returns whether there is still sound to record. */
  leaveAudience(): boolean {
    this.video.end();
    const { publisher } = this;
    const sound = broadcastSound();
    if (sound) publisher?.leaveAudience(sound.signal);
    else publisher?.stop();
    if (!publisher || recorder().isMicrophoneOff) return false;
    // The recording is private now, and continues after the organizer leaves the console.
    this.isSending = false;
    return true;
  }

  /** Stops sending after the device has slept, so that nobody sees or hears the organizer until they resume. */
  stopAfterSleep(): void {
    if (!this.isSending || !isRecording(recorder())) return;
    this.isSending = false;
    keepSources({ hasCamera: false }, recorder().conferenceTarget?.broadcast_id);
    this.video.end();
    broadcastSound()?.playMicrophoneLater();
    this.publisher?.stop();
  }

  /**
   * Whether the broadcast may resume by itself. After a pause by the user or a long absence, the user has to resume.
   */
  get mayComeBack(): boolean {
    const { phase, pauseReason } = recorder();
    if (phase !== 'paused') return phase === 'recording';
    const leftAt = broadcastSound()?.leftAt ?? 0;
    return pauseReason === RecordingPauseReason.UNSPECIFIED && isStillWanted('goOn', leftAt);
  }

  /**
   * Sends the broadcast again after the organizer has returned to the console, or the connection to the audience is
   * back.
   */
  async comeBack(broadcast: BroadcastIds): Promise<void> {
    this.isSending = true;
    const sound = broadcastSound();
    const publisher = this.publisher!;
    if (sound?.leftAt && !isStillWanted('goOn', sound.leftAt))
      keepSources({ hasCamera: false }, broadcast.broadcast_id);
    try {
      await publisher.start(broadcast.broadcast_id, sound?.microphone).catch(explainConnection);
      const program = publisher.recordingStream();
      // Until the program stream has sound, the recorder records the microphone.
      if (program && recorder().phase === 'recording') await sound?.untilHeard(program);
      if (program?.active && !this.isLeft) sound?.play(program);
    } finally {
      const { phase, resumeRecording } = recorder();
      if (phase === 'paused' && this.mayComeBack && !this.isLeft) await resumeRecording();
    }
    if (sound && !this.isLeft) sound.leftAt = undefined;
    await this.keepVideo(broadcast);
  }

  /** Pauses the recording when the organizer leaves the console, because the program stream ends, too. */
  leaveConsole(): void {
    this.isLeft = true;
    const { phase, interruptRecording } = recorder();
    if (phase === 'starting') currentTake()?.cancelStart();
    if (this.isSending && broadcastSound() && isRecording(recorder())) {
      interruptRecording();
      broadcastSound()?.playMicrophoneLater();
    }
    this.video.leave();
  }
}
