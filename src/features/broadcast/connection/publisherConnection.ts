import { abortableDelay } from '#base/abortable.ts';
import { isStillWanted } from '#base/isStillWanted.ts';
import { untilOnline } from '#base/untilSeen.ts';
import { isPaused } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import type {
  ConferenceCdnLiveRecord,
  ConferenceMediaAccessRecord,
} from '#models/conferences/mediaAccess.ts';
import { ConferenceProgram } from '../compositor/program.ts';
import type { ProgramPictures } from '../compositor/programCompositor.ts';
import {
  MicrophoneCaptureError,
  PushUnsupportedError,
  recordingAudioUnavailable,
} from '../mediaErrors.ts';
import { onPauseChange } from '../onPauseChange.ts';
import { programDelayMs } from '../programDelay.ts';
import { ConferencePushPublisher } from '../push/pushPublisher.ts';
import { liveRetryDelay } from '../viewer/liveSource.ts';
import { BroadcastSources } from './broadcastSources.ts';
import { joinRoom, leaveRoom } from './joinRoom.ts';
import {
  expectRole,
  failedMedia,
  type JoinMedia,
  type MediaAttempt,
  mediaAttempts,
} from './mediaAttempts.ts';
import type { ConferenceMediaState } from './mediaState.ts';
import { roomPictures } from './roomMedia.ts';
import { hideVideos, sendInRoom } from './sendInRoom.ts';

interface Broadcast {
  join: JoinMedia;
  /** The id of the element in which the organizer sees the picture that is pushed to the streaming service. */
  previewId: string;
  /** The recorded sound. */
  microphone: MediaStream;
}

/** Whether it is useless to connect again. */
const isFinal = (failure: unknown): boolean =>
  failure instanceof PushUnsupportedError || failure instanceof MicrophoneCaptureError;

/** Connects an organizer to the audience of a session, by a push to a streaming service or through a media room. */
export function publisherConnection(report: (state: ConferenceMediaState) => void) {
  const attempts = mediaAttempts((state) => report(sources.withRestored(state)));
  const program = new ConferenceProgram();
  const sources = new BroadcastSources({
    onChange: (change = {}) => attempts.change(change),
    onKeptScreen: (screen) => updateProgram({ screen }),
  });
  /** The microphone of the last broadcast. Undefined after `disconnect`. */
  let lastMicrophone: MediaStream | undefined;
  let endTimer: ReturnType<typeof setTimeout> | undefined;

  /**
   * Updates the program stream. Its sound comes directly from the microphone, so a lost connection leaves no gap in the
   * recording.
   */
  function updateProgram({ camera, screen }: ProgramPictures = {}): void {
    if (!lastMicrophone) return;
    program.show({ camera, screen, audio: [lastMicrophone, ...(screen ? [screen] : [])] });
  }

  /** Pushes the sources to a streaming service. If this connection is lost later, connects again. */
  async function connectByPush(
    live: ConferenceCdnLiveRecord,
    broadcast: Broadcast,
    attempt: MediaAttempt,
  ): Promise<void> {
    const { signal, change } = attempt;
    const ended = new AbortController();
    const publisher = new ConferencePushPublisher({
      previewId: broadcast.previewId,
      recordingAudio: broadcast.microphone,
      onSources(shown) {
        if (sources.controls !== publisher) return;
        change(shown);
        updateProgram(publisher.pictures());
      },
      onFailure() {
        if (sources.controls !== publisher) return;
        sources.keepLost(publisher);
        ended.abort();
        publisher.destroy();
        // Rejects only if the attempt has been ended.
        reconnect(broadcast, attempt).catch(() => {});
      },
    });
    sources.controls = publisher;
    signal.addEventListener('abort', () => publisher.destroy(), { signal: ended.signal });
    change({ transport: 'volcengine' });
    await publisher.connect(live);
    change({ status: 'connected', error: undefined, errorKind: undefined });
  }

  /** Connects until that works or a failure is final. A speaker may not notice that the audience sees no picture. */
  async function retryUntilConnected(broadcast: Broadcast, attempt: MediaAttempt): Promise<void> {
    const { signal, change } = attempt;
    for (let failures = 1; ; failures += 1) {
      change({ status: 'reconnecting', cameraEnabled: false, screenShareEnabled: false });
      await abortableDelay(liveRetryDelay(failures), signal);
      await untilOnline(signal);
      try {
        return await connectOnce(broadcast, attempt);
      } catch (failure) {
        signal.throwIfAborted();
        if (isFinal(failure)) throw failure;
      }
    }
  }

  /** Restores a lost connection with its sources. */
  async function reconnect(broadcast: Broadcast, attempt: MediaAttempt): Promise<void> {
    const lostAt = Date.now();
    try {
      await retryUntilConnected(broadcast, attempt);
    } catch (failure) {
      attempt.signal.throwIfAborted();
      sources.close();
      updateProgram();
      return attempt.end(failedMedia(failure));
    }
    // After a long pause, the sources stay off, because the organizer may be in another place.
    if (isPaused(useRecorderStore.getState()) && !isStillWanted('continue', lostAt))
      sources.leaveAllOff();
    await sources.restore();
  }

  /** Joins a media room, and sends the sources there. */
  async function connectByRoom(
    access: NonNullable<ConferenceMediaAccessRecord['livekit']>,
    { microphone }: Broadcast,
    attempt: MediaAttempt,
  ): Promise<void> {
    const room = await joinRoom(access, {
      ...attempt,
      isPublisher: true,
      onMedia({ localParticipant }) {
        updateProgram(roomPictures(localParticipant));
        // The organizer may turn on the camera during a pause.
        if (isPaused(useRecorderStore.getState())) hideVideos(localParticipant, true);
      },
      end(last) {
        sources.close();
        updateProgram();
        attempt.end(last);
      },
    });
    try {
      const controls = await sendInRoom(room.localParticipant, microphone);
      attempt.signal.throwIfAborted();
      sources.controls = controls;
      const stopFollowing = onPauseChange((paused) => hideVideos(room.localParticipant, paused));
      attempt.signal.addEventListener('abort', stopFollowing, { once: true });
    } catch (failure) {
      // Leave this room, because the next attempt joins a new one.
      await leaveRoom(room);
      throw failure;
    }
  }

  /** Connects to the audience by a push if possible, and otherwise through a media room. */
  async function connectOnce(broadcast: Broadcast, attempt: MediaAttempt): Promise<void> {
    const { join, microphone, previewId } = broadcast;
    const { signal, change } = attempt;
    const access = await join();
    signal.throwIfAborted();
    expectRole(access, true);
    if (microphone.getAudioTracks()[0]?.readyState !== 'live')
      throw new MicrophoneCaptureError(recordingAudioUnavailable);

    // The organizer sees a pushed picture only in this element. Without the element, use a media room.
    if (access.cdn_live && document.getElementById(previewId)) {
      try {
        return await connectByPush(access.cdn_live, broadcast, attempt);
      } catch (failure) {
        // The organizer may have ended this attempt and started another.
        signal.throwIfAborted();
        sources.controls = undefined;
        if (!(failure instanceof PushUnsupportedError && access.livekit)) throw failure;
        change({ transport: undefined });
      }
    }
    if (!access.livekit) throw new PushUnsupportedError();
    await connectByRoom(access.livekit, broadcast, attempt);
  }

  /** Stops sending to the audience. The program stream continues for the recording. */
  function stopSending(): void {
    sources.close();
    attempts.end();
    updateProgram();
  }

  return {
    /**
     * Connects to the audience. If there is already a connection or an attempt, returns the promise of that attempt.
     */
    connect(broadcast: Broadcast): Promise<void> {
      clearTimeout(endTimer);
      lastMicrophone = broadcast.microphone;
      return attempts.begin((attempt) => {
        sources.reset();
        return connectOnce(broadcast, attempt);
      });
    },

    disconnect(): void {
      stopSending();
      lastMicrophone = undefined;
      program.stop();
    },

    /** Stops sending because the page was left. The program stream ends after its last sound was recorded. */
    leave(): void {
      stopSending();
      clearTimeout(endTimer);
      endTimer = setTimeout(() => program.stop(), programDelayMs);
    },

    setCameraEnabled: (isOn: boolean) => sources.turn('camera', isOn),
    setScreenShareEnabled: (isOn: boolean) => sources.turn('screen', isOn),

    /** Returns the program stream for the recorder, or undefined before the first connection. */
    recordingStream: (): MediaStream | undefined =>
      sources.controls || program.isRunning ? program.recordingStream() : undefined,
  };
}
