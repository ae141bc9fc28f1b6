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

/** The last sound of a recording still comes out of the programme. */
const untilStopped = (): Promise<void> =>
  new Promise((resolve) => {
    if (recorder().phase !== 'stopping') return resolve();
    const unfollow = useRecorderStore.subscribe(({ phase }) => {
      if (phase === 'stopping') return;
      unfollow();
      resolve();
    });
  });

/** Says in the user's words what the way to the audience says in those of its makers. */
export function explainConnection(failure: unknown): never {
  if (failure instanceof MicrophoneCaptureError || isHttpError(failure)) throw failure;
  const isUnsupported = failure instanceof PushUnsupportedError;
  const key = `conference.media.${isUnsupported ? 'unsupported' : 'connectionFailed'}` as const;
  throw new Error(t(key), { cause: failure });
}

/** What a console sends to the audience: the recorder hears it, and it is kept as a video. */
export class BroadcastOutput {
  #archive?: ConferenceReplayArchive;
  #pausing?: ReturnType<typeof setTimeout>;
  #unfollowLeft = () => {};
  /** The page has gone. */
  isLeft = false;
  /** The panel was asked to send, and not to end that. */
  isSending = false;

  /** The panel on the page, as long as it is there. */
  publisher: ConferencePublisherHandle | null = null;

  constructor(
    /** Tells what is wrong with the video, or that nothing is any more. The broadcast goes on without it. */
    private readonly onVideo: (problem?: TextKey) => void,
  ) {}

  #tellVideo(problem?: TextKey): void {
    this.#unfollowLeft();
    this.onVideo(problem);
  }

  /** The application goes on sending what is left, and this is true until it has. */
  #tellPending = (): void => {
    this.#tellVideo('conference.media.videoArchivePending');
    this.#unfollowLeft = useLeftReplays.subscribe(({ replays }) => {
      if (replays.every(({ isRefused }) => isRefused)) this.#tellVideo();
    });
  };

  enter(): void {
    this.isLeft = false;
    void this.sendLeftVideos();
  }

  /** Who leaves the console before a start has been answered has not started. */
  expectPage = (): void => {
    if (this.isLeft) throw new DOMException('The console has been left', 'AbortError');
  };

  /** Starts the recorder, with the programme in the place of the microphone. */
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

  /** Records the picture, too, as far as there is one. */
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
    const tellFailure = () => this.#tellVideo('conference.media.videoArchiveUnavailable');
    try {
      const archive = ConferenceReplayArchive.start(owner, program, tellFailure);
      this.#archive = archive;
      if (recorder().phase === 'paused') archive.pause();
      // What was filmed before its page was lost has waited for this.
      archive.opened.then(this.sendLeftVideos, () => {
        if (this.#archive === archive) this.#archive = undefined;
        tellFailure();
      });
      if (this.isLeft) this.leave();
      else if (!isRecording(recorder())) await this.stop();
    } catch {
      tellFailure();
    }
  }

  /** Sends what earlier broadcasts have left on this device. */
  sendLeftVideos = async (): Promise<void> => {
    const userId = useAuthStore.getState().user?.id;
    try {
      if (userId !== undefined && (await hasReplays()))
        await recoverConferenceReplayUploads(userId);
    } catch {
      this.#tellPending();
    }
  };

  /** The video has the same pauses as the recording. What was said before one still comes out of the programme. */
  followPause({ phase, pauseReason }: Pick<RecorderState, 'phase' | 'pauseReason'>): void {
    clearTimeout(this.#pausing);
    if (phase === 'paused' && pauseReason === 'sleep') this.rest();
    else if (phase === 'paused')
      this.#pausing = setTimeout(() => this.#archive?.pause(), programDelayMs);
    else if (phase === 'recording') this.#archive?.resume();
  }

  /** Ends it for the audience, once all that was said is recorded. The video is sent in the background. */
  async stop(): Promise<void> {
    if (this.#archive) await abortableDelay(programDelayMs);
    const archive = this.#archive;
    this.#archive = undefined;
    archive?.stop().catch(this.#tellPending);
    await Promise.all([untilStopped(), archive?.stopCapture()]);
    this.isSending = false;
    this.publisher?.stop();
  }

  /** Another device is seen in place of this one. Tells whether there is still something to record. */
  leaveAudience(): boolean {
    this.#endVideo();
    const { publisher } = this;
    const sound = broadcastSound();
    if (sound) publisher?.leaveAudience(sound.signal);
    else publisher?.stop();
    if (!publisher || recorder().isMicrophoneOff) return false;
    // An ordinary recording from now on, which outlasts the page.
    this.isSending = false;
    return true;
  }

  /** The device has slept, and may be anywhere by now: nobody is seen or heard until somebody goes on. */
  rest(): void {
    if (!this.isSending || !isRecording(recorder())) return;
    this.isSending = false;
    keepSources({ hasCamera: false }, recorder().conferenceTarget?.broadcast_id);
    this.#endProgram();
    this.publisher?.stop();
  }

  /** Whoever has paused, or was away for long, goes on themselves. */
  get mayComeBack(): boolean {
    const { phase, pauseReason } = recorder();
    if (phase !== 'paused') return phase === 'recording';
    const leftAt = broadcastSound()?.leftAt ?? 0;
    return pauseReason === RecordingPauseReason.UNSPECIFIED && isStillWanted('goOn', leftAt);
  }

  /** The organizer is back, or the way to the audience, and the broadcast goes on. */
  async comeBack(broadcast: BroadcastIds): Promise<void> {
    this.isSending = true;
    const sound = broadcastSound();
    const publisher = this.publisher!;
    if (sound?.leftAt && !isStillWanted('goOn', sound.leftAt))
      keepSources({ hasCamera: false }, broadcast.broadcast_id);
    try {
      await publisher.start(broadcast.broadcast_id, sound?.microphone).catch(explainConnection);
      const program = publisher.recordingStream();
      // Until then the recorder hears the microphone.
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

  /** After the pause its recording hears the microphone. */
  #endProgram(): void {
    this.#endVideo();
    broadcastSound()?.playMicrophoneLater();
  }

  /** The programme ends with its page. The recording pauses until somebody goes on with it, here or elsewhere. */
  leave(): void {
    this.isLeft = true;
    this.#unfollowLeft();
    const { phase, interruptRecording } = recorder();
    if (phase === 'starting') currentTake()?.leaveStart();
    const isHeard = this.isSending && broadcastSound() && isRecording(recorder());
    if (!isHeard) return this.#endVideo();
    interruptRecording();
    this.#endProgram();
  }
}
