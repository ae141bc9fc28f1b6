import { abortableDelay } from '#base/abortable.ts';
import { isStillWanted } from '#base/isStillWanted.ts';
import { untilOnline } from '#base/untilSeen.ts';
import { stopStreamTracks } from '#features/microphone/devices/devices.ts';
import type { ConferenceCdnLiveRecord } from '#models/conferences/mediaAccess.ts';
import { mediaLosses } from '#features/recorderState/conference/mediaLosses.ts';
import { isPaused } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { ConferenceProgram } from '../compositor/program.ts';
import type { ProgramPictures } from '../compositor/programCompositor.ts';
import {
  MicrophoneCaptureError,
  PushUnsupportedError,
  recordingAudioUnavailable,
} from '../mediaErrors.ts';
import { shareAgain } from '../openScreen.ts';
import { programDelayMs } from '../programDelay.ts';
import { ConferencePushPublisher } from '../push/pushPublisher.ts';
import { liveRetryDelay } from '../viewer/liveSource.ts';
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
import { sendInRoom, type SourceControls } from './sendInRoom.ts';

interface Broadcast {
  join: JoinMedia;
  /** The id of the element in which the organizer sees the picture that is pushed to the streaming service. */
  previewId: string;
  /** The recorded sound. */
  microphone: MediaStream;
  /** Set if the camera was on before the page was reloaded, so that it is turned on again. */
  hasCamera?: boolean;
  /** Called when the camera must not be turned on again after a reload. */
  forgetCamera?: () => void;
}

type VideoSource = 'camera' | 'screen';

const flags = { camera: 'cameraEnabled', screen: 'screenShareEnabled' } as const;
const switches = { camera: 'setCameraEnabled', screen: 'setScreenShareEnabled' } as const;

/** Whether it is useless to connect again. */
const isFinal = (failure: unknown): boolean =>
  failure instanceof PushUnsupportedError || failure instanceof MicrophoneCaptureError;

/** Connects an organizer to the audience of a session, by a push to a streaming service or through a media room. */
export function publisherConnection(report: (state: ConferenceMediaState) => void) {
  const attempts = mediaAttempts(report);
  const program = new ConferenceProgram();
  let current: { attempt: MediaAttempt; controls: SourceControls } | undefined;
  let lastBroadcast: Broadcast | undefined;
  let endTimer: ReturnType<typeof setTimeout> | undefined;
  /**
   * Sources that are turned on again after a lost connection or a reload, unless the organizer turns them off first.
   */
  const returning = new Set<VideoSource>();
  /** Sources that are being turned on or off. */
  const waiting = new Set<VideoSource>();
  let showSources: MediaAttempt['change'] = () => {};
  /**
   * The screen that was shared before the connection broke. It is kept, so that the organizer doesn't have to choose it
   * again.
   */
  let lastScreen: MediaStream | undefined;

  /**
   * Updates the program stream. Its sound comes directly from the microphone, so a lost connection leaves no gap in the
   * recording.
   */
  const updateProgram = ({ microphone }: Broadcast, { camera, screen }: ProgramPictures = {}) =>
    program.show({ camera, screen, audio: [microphone, ...(screen ? [screen] : [])] });

  function closeLastScreen(): void {
    if (lastScreen) stopStreamTracks(lastScreen);
    lastScreen = undefined;
  }

  /** Keeps a shared screen open until the connection is back. */
  function keepScreen(shown?: MediaStream): void {
    const screen = shown?.clone();
    lastScreen = screen;
    if (!screen) return;
    returning.add('screen');
    screen.getVideoTracks()[0]?.addEventListener('ended', () => {
      if (lastScreen === screen) void turn('screen', false);
    });
  }

  async function push(
    live: ConferenceCdnLiveRecord,
    broadcast: Broadcast,
    attempt: MediaAttempt,
  ): Promise<void> {
    const { microphone, previewId } = broadcast;
    const { signal, change } = attempt;
    const ended = new AbortController();
    const publisher = new ConferencePushPublisher({
      previewId,
      recordingAudio: microphone,
      onSources(sources) {
        if (current?.controls !== publisher) return;
        change(sources);
        updateProgram(broadcast, publisher.pictures());
      },
      onFailure() {
        if (current?.controls !== publisher) return;
        if (publisher.snapshot().cameraEnabled) returning.add('camera');
        keepScreen(publisher.pictures().screen);
        current = undefined;
        waiting.clear();
        updateProgram(broadcast, { screen: lastScreen });
        ended.abort();
        publisher.destroy();
        mediaLosses.tell();
        void pushAgain(broadcast, attempt).catch(closeLastScreen);
      },
    });
    current = { attempt, controls: publisher };
    signal.addEventListener('abort', () => publisher.destroy(), { signal: ended.signal });
    change({ transport: 'volcengine' });
    await publisher.connect(live);
    change({ status: 'connected', error: undefined, errorKind: undefined });
  }

  /**
   * Reconnects until the connection is back or a failure is final. A speaker may not notice that the audience has lost
   * the picture.
   */
  async function pushAgain(broadcast: Broadcast, attempt: MediaAttempt): Promise<void> {
    const { signal, change, end } = attempt;
    const lostAt = Date.now();
    for (let failures = 1; ; failures += 1) {
      change({
        status: 'reconnecting',
        waiting: [],
        cameraEnabled: false,
        screenShareEnabled: false,
      });
      await abortableDelay(liveRetryDelay(failures), signal);
      await untilOnline(signal);
      try {
        await enter(broadcast, attempt);
        break;
      } catch (failure) {
        signal.throwIfAborted();
        if (!isFinal(failure)) continue;
        updateProgram(broadcast);
        end(failedMedia(failure));
        throw failure;
      }
    }
    await showAgain(broadcast, lostAt);
  }

  /**
   * Turns on the sources that were visible before the connection broke. They stay off after a long pause, because the
   * organizer may be in another place.
   */
  async function showAgain({ forgetCamera }: Broadcast, lostAt: number): Promise<void> {
    if (isPaused(useRecorderStore.getState()) && !isStillWanted('goOn', lostAt)) {
      forgetCamera?.();
      for (const source of returning) await turn(source, false);
    }
    if (returning.has('camera')) await turn('camera', true);
    const screen = lastScreen;
    lastScreen = undefined;
    if (screen?.active) await shareAgain(screen, () => turn('screen', true));
    else if (returning.has('screen')) await turn('screen', false);
  }

  async function enter(broadcast: Broadcast, attempt: MediaAttempt): Promise<void> {
    const { join, microphone, previewId } = broadcast;
    const { signal, change } = attempt;
    const access = await join();
    signal.throwIfAborted();
    expectRole(access, true);
    if (microphone.getAudioTracks()[0]?.readyState !== 'live')
      throw new MicrophoneCaptureError(recordingAudioUnavailable);

    if (access.cdn_live && document.getElementById(previewId)) {
      try {
        return await push(access.cdn_live, broadcast, attempt);
      } catch (failure) {
        // The organizer may have ended this attempt and started another.
        signal.throwIfAborted();
        current = undefined;
        if (!(failure instanceof PushUnsupportedError && access.livekit)) throw failure;
        change({ transport: undefined });
      }
    }
    if (!access.livekit) throw new PushUnsupportedError();
    const room = await joinRoom(access.livekit, {
      ...attempt,
      isPublisher: true,
      onMedia: ({ localParticipant }) => updateProgram(broadcast, roomPictures(localParticipant)),
      end(last) {
        current = undefined;
        updateProgram(broadcast);
        attempt.end(last);
        mediaLosses.tell();
      },
    });
    try {
      const controls = await sendInRoom(room.localParticipant, microphone);
      signal.throwIfAborted();
      current = { attempt, controls };
    } catch (failure) {
      // Leave this room, because the next attempt joins a new one.
      await leaveRoom(room);
      throw failure;
    }
  }

  /**
   * Turns a source on or off, and returns whether that worked. A source can only be turned on while there is a
   * connection.
   */
  async function turn(source: VideoSource, isOn: boolean): Promise<boolean> {
    const isComingBack = returning.has(source);
    if (isComingBack && !isOn) {
      returning.delete(source);
      if (source === 'screen') closeLastScreen();
      if (!current && lastBroadcast) updateProgram(lastBroadcast, { screen: lastScreen });
      showSources({ [flags[source]]: false });
      return true;
    }
    const used = current;
    if (!used) return false;
    const { attempt, controls } = used;
    waiting.add(source);
    attempt.change({ waiting: [...waiting], error: undefined, errorKind: undefined });
    let failure: Partial<ConferenceMediaState> | undefined;
    try {
      await controls[switches[source]](isOn);
    } catch (error) {
      failure = { error, errorKind: 'device' };
    }
    // The connection was lost while the source was being turned on or off.
    if (current !== used) return false;
    const isGivenUp = isComingBack && !returning.delete(source);
    if (isGivenUp) await controls[switches[source]](false).catch(() => {});
    const isDone = !failure && !isGivenUp;
    waiting.delete(source);
    attempt.change({
      ...failure,
      ...(isComingBack && { [flags[source]]: isDone }),
      waiting: [...waiting],
    });
    return isDone;
  }

  /** Stops sending to the audience. The program stream continues for the recording. */
  function endSending(): void {
    current = undefined;
    attempts.end();
    if (lastBroadcast) updateProgram(lastBroadcast);
  }

  /** Ends the program stream after a delay, so that the recorder gets its last sound. */
  function endProgram(): void {
    clearTimeout(endTimer);
    endTimer = setTimeout(() => program.stop(), programDelayMs);
  }

  return {
    /**
     * Connects to the audience. If there is already a connection or an attempt, returns the promise of that attempt.
     */
    connect(broadcast: Broadcast): Promise<void> {
      clearTimeout(endTimer);
      lastBroadcast = broadcast;
      return attempts.begin((attempt) => {
        // Forget the sources of the last connection, except for the camera after a reload.
        returning.clear();
        waiting.clear();
        if (broadcast.hasCamera) returning.add('camera');
        showSources = (patch) => {
          const shown = [...returning].map((source) => [flags[source], true]);
          attempt.change({ ...patch, ...Object.fromEntries(shown) });
        };
        return enter(broadcast, { ...attempt, change: showSources });
      });
    },

    /** Stops sending to the audience, but keeps the sound of the program stream until the recording has ended. */
    leaveAudience(recording: AbortSignal): void {
      endSending();
      lastBroadcast = undefined;
      program.keepOnlySound(recording);
    },

    disconnect(): void {
      endSending();
      lastBroadcast = undefined;
      program.stop();
    },

    /** Stops sending because the page was left. The program stream ends after its last sound was recorded. */
    leave(): void {
      endSending();
      endProgram();
    },

    setCameraEnabled: (isOn: boolean) => turn('camera', isOn),
    setScreenShareEnabled: (isOn: boolean) => turn('screen', isOn),

    /** Returns the program stream for the recorder, or undefined before the first connection. */
    recordingStream: (): MediaStream | undefined =>
      current || program.isRunning ? program.recordingStream() : undefined,
  };
}
