import { abortableDelay } from '#base/abortable.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { programDelayMs } from '#features/broadcast/programDelay.ts';
import type { BroadcastIds } from '#features/recorderState/conference/broadcastMarkers.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import type { RecorderState } from '#features/recorderState/state.ts';
import type { TextKey } from '#i18n/keys.ts';
import { recoverConferenceReplayUploads } from '../replayUpload/recoverReplays.ts';
import { ConferenceReplayArchive } from '../replayUpload/replayArchive.ts';
import { hasReplays } from '../replayUpload/replayDatabase.ts';

/** Records the program stream of a broadcast as a video for its replay, and uploads that video in the background. */
export class BroadcastVideo {
  #archive?: ConferenceReplayArchive;
  #pauseTimer?: ReturnType<typeof setTimeout>;

  constructor(
    /** Receives the message about a problem. */
    private readonly onProblem: (problem: TextKey) => void,
  ) {}

  /** Starts to record, if there is a picture and no video yet. Returns whether it has started. */
  start({ conference_id, session_id, broadcast_id }: BroadcastIds, program?: MediaStream): boolean {
    const ownerUserId = useAuthStore.getState().user?.id;
    const hasPicture = program?.getVideoTracks().some(({ readyState }) => readyState === 'live');
    if (this.#archive || !program || !hasPicture || ownerUserId === undefined) return false;
    const owner = {
      ownerUserId,
      conferenceId: conference_id,
      sessionId: session_id,
      broadcastId: broadcast_id,
    };
    const reportFailure = () => this.onProblem('conference.media.videoArchiveUnavailable');
    try {
      const archive = ConferenceReplayArchive.start(owner, program, reportFailure);
      this.#archive = archive;
      if (useRecorderStore.getState().phase === 'paused') archive.pause();
      // Upload earlier videos only after the new video has started. The length of the gap between the videos is known
      // only then.
      archive.opened.then(this.uploadEarlier, () => {
        if (this.#archive === archive) this.#archive = undefined;
        reportFailure();
      });
      return true;
    } catch {
      reportFailure();
      return false;
    }
  }

  /** Pauses and resumes together with the recording. The pause comes later, because the program stream has a delay. */
  followPause({ phase }: Pick<RecorderState, 'phase'>): void {
    clearTimeout(this.#pauseTimer);
    if (phase === 'paused')
      this.#pauseTimer = setTimeout(() => this.#archive?.pause(), programDelayMs);
    else if (phase === 'recording') this.#archive?.resume();
  }

  /** Resolves once the last picture of the program stream is recorded. */
  async finish(): Promise<void> {
    if (this.#archive) await abortableDelay(programDelayMs);
    const archive = this.#archive;
    this.#archive = undefined;
    archive?.stop().catch(this.#reportPending);
    await archive?.stopCapture();
  }

  /** Ends the video at once, because the program stream is about to end. */
  end(): void {
    this.#archive?.stop().catch(() => {});
    this.#archive = undefined;
  }

  /** Uploads the videos that earlier broadcasts have left on this device. */
  uploadEarlier = async (): Promise<void> => {
    const userId = useAuthStore.getState().user?.id;
    try {
      if (userId !== undefined && (await hasReplays()))
        await recoverConferenceReplayUploads(userId);
    } catch {
      this.#reportPending();
    }
  };

  #reportPending = (): void => this.onProblem('conference.media.videoArchivePending');
}
