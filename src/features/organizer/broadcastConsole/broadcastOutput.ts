import { abortableDelay } from '#base/abortable.ts';
import { isStillWanted } from '#base/isStillWanted.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { MicrophoneCaptureError, PushUnsupportedError } from '#features/broadcast/mediaErrors.ts';
import { programDelayMs } from '#features/broadcast/programDelay.ts';
import { keepSources } from '#features/broadcast/publisher/keptSources.ts';
import type { ConferencePublisherHandle } from '#features/broadcast/publisher/publisherHandle.ts';
import type { BroadcastIds } from '#features/recorderState/conference/broadcastMarkers.ts';
import type { RecorderState } from '#features/recorderState/state.ts';
import { currentTake } from '#features/recorderState/currentTake.ts';
import { isRecording } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { RecordingPauseReason } from '#schema/vorlane/recording/v1/control_pb.ts';
import type { TextKey } from '#i18n/keys.ts';
import { t } from '#i18n/texts.ts';
import { isHttpError } from '#transport/failures/errors.ts';
import { recoverConferenceReplayUploads } from '../replayUpload/recoverReplays.ts';
import { useLeftReplays } from '../replayUpload/leftReplays.ts';
import { hasReplays } from '../replayUpload/replayDatabase.ts';
import { ConferenceReplayArchive } from '../replayUpload/replayArchive.ts';
import { broadcastSound, openBroadcastSound } from './broadcastSound.ts';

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

/**
 * Sends a broadcast to its audience. The recorder records the sound of the program stream, and the picture is stored as
 * a video.
 */
export class BroadcastOutput {
  #archive?: ConferenceReplayArchive;
  #pausing?: ReturnType<typeof setTimeout>;
  #unfollowLeft = () => {};
  /** Whether the organizer has left the console. */
  isLeft = false;
  /** Whether the publisher panel is running. */
  isSending = false;

  /** The panel that sends picture and sound to the audience. Null while the panel isn't on the page. */
  publisher: ConferencePublisherHandle | null = null;

  constructor(
    /** Reports a problem with the video, or undefined once the problem is solved. */
    private readonly onVideo: (problem?: TextKey) => void,
  ) {}

  #reportVideo(problem?: TextKey): void {
    this.#unfollowLeft();
    this.onVideo(problem);
  }

  /** Reports that the video isn't fully uploaded, until the application has uploaded the rest in the background. */
  #reportPending = (): void => {
    this.#reportVideo('conference.media.videoArchivePending');
    this.#unfollowLeft = useLeftReplays.subscribe(({ replays }) => {
      if (replays.every(({ isRefused }) => isRefused)) this.#reportVideo();
    });
  };

  enter(): void {
    this.isLeft = false;
    void this.sendLeftVideos();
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

  /** Starts to record the program stream as a video, if there is a picture. */
  async keepVideo({ conference_id, session_id, broadcast_id }: BroadcastIds): Promise<void> {
    const program = this.publisher?.recordingStream();
    const ownerUserId = useAuthStore.getState().user?.id;
    const hasPicture = program?.getVideoTracks().some(({ readyState }) => readyState === 'live');
    if (this.#archive || !program || !hasPicture || ownerUserId === undefined) return;
    const owner = {
      ownerUserId,
      conferenceId: conference_id,
      sessionId: session_id,
      broadcastId: broadcast_id,
    };
    const reportFailure = () => this.#reportVideo('conference.media.videoArchiveUnavailable');
    try {
      const archive = ConferenceReplayArchive.start(owner, program, reportFailure);
      this.#archive = archive;
      if (recorder().phase === 'paused') archive.pause();
      // Upload earlier videos only after the new video has started. The length of the gap between the videos is known
      // only then.
      archive.opened.then(this.sendLeftVideos, () => {
        if (this.#archive === archive) this.#archive = undefined;
        reportFailure();
      });
      if (this.isLeft) this.leave();
      else if (!isRecording(recorder())) await this.stop();
    } catch {
      reportFailure();
    }
  }

  /** Uploads the videos that earlier broadcasts have left on this device. */
  sendLeftVideos = async (): Promise<void> => {
    const userId = useAuthStore.getState().user?.id;
    try {
      if (userId !== undefined && (await hasReplays()))
        await recoverConferenceReplayUploads(userId);
    } catch {
      this.#reportPending();
    }
  };

  /**
   * Pauses and resumes the video together with the recording. The video pauses later, because the program stream has a
   * delay.
   */
  followPause({ phase, pauseReason }: Pick<RecorderState, 'phase' | 'pauseReason'>): void {
    clearTimeout(this.#pausing);
    if (phase === 'paused' && pauseReason === 'sleep') this.rest();
    else if (phase === 'paused')
      this.#pausing = setTimeout(() => this.#archive?.pause(), programDelayMs);
    else if (phase === 'recording') this.#archive?.resume();
  }

  /**
   * Ends the broadcast for its audience after the last sound has been recorded. The video is uploaded in the
   * background.
   */
  async stop(): Promise<void> {
    if (this.#archive) await abortableDelay(programDelayMs);
    const archive = this.#archive;
    this.#archive = undefined;
    archive?.stop().catch(this.#reportPending);
    await Promise.all([untilStopped(), archive?.stopCapture()]);
    this.isSending = false;
    this.publisher?.stop();
  }

  /** Stops sending after this device has lost its audience. Returns whether there is still sound to record. */
  leaveAudience(): boolean {
    this.#endVideo();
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
  rest(): void {
    if (!this.isSending || !isRecording(recorder())) return;
    this.isSending = false;
    keepSources({ hasCamera: false }, recorder().conferenceTarget?.broadcast_id);
    this.#endProgram();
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

  #endVideo(): void {
    this.#archive?.stop().catch(() => {});
    this.#archive = undefined;
  }

  /** Ends the video, and lets the recorder switch to the microphone after the next pause. */
  #endProgram(): void {
    this.#endVideo();
    broadcastSound()?.playMicrophoneLater();
  }

  /**
   * Ends the video and pauses the recording when the organizer leaves the console, because the program stream ends,
   * too.
   */
  leave(): void {
    this.isLeft = true;
    this.#unfollowLeft();
    const { phase, interruptRecording } = recorder();
    if (phase === 'starting') currentTake()?.cancelStart();
    const isHeard = this.isSending && broadcastSound() && isRecording(recorder());
    if (!isHeard) return this.#endVideo();
    interruptRecording();
    this.#endProgram();
  }
}
