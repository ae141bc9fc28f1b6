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
  /** The page element in which the organizer sees what a streaming service is sent. */
  previewId: string;
  /** What is recorded. */
  microphone: MediaStream;
  /** The organizer has shown it on an earlier page, and it is about to be turned on again. */
  hasCamera?: boolean;
  /** It is not to come back by itself, nor on the next page. */
  forgetCamera?: () => void;
}

type VideoSource = 'camera' | 'screen';

const flags = { camera: 'cameraEnabled', screen: 'screenShareEnabled' } as const;
const switches = { camera: 'setCameraEnabled', screen: 'setScreenShareEnabled' } as const;

/** Whoever is refused may have been shut out by mistake: the recording finds out whether its audience is gone. */
const isFinal = (failure: unknown): boolean =>
  failure instanceof PushUnsupportedError || failure instanceof MicrophoneCaptureError;

/** Connects an organizer to the audience of a session, by whichever way the service offers. */
export function publisherConnection(report: (state: ConferenceMediaState) => void) {
  const attempts = mediaAttempts(report);
  const program = new ConferenceProgram();
  let current: { attempt: MediaAttempt; controls: SourceControls } | undefined;
  let lastBroadcast: Broadcast | undefined;
  let lastSound: ReturnType<typeof setTimeout> | undefined;
  /** Shown until the way to the audience broke, or the page was lost: comes back, unless it is turned off meanwhile. */
  const returning = new Set<VideoSource>();
  /** Being turned on or off. */
  const waiting = new Set<VideoSource>();
  let showSources: MediaAttempt['change'] = () => {};
  /** Open still: nobody wants to choose it twice. */
  let lastScreen: MediaStream | undefined;

  /** The microphone is recorded as it is, so that nothing is lost where the way to the audience breaks. */
  const record = ({ microphone }: Broadcast, { camera, screen }: ProgramPictures = {}) =>
    program.show({ camera, screen, audio: [microphone, ...(screen ? [screen] : [])] });

  function closeLastScreen(): void {
    if (lastScreen) stopStreamTracks(lastScreen);
    lastScreen = undefined;
  }

  /** It can end while nobody sees it. */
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
        record(broadcast, publisher.pictures());
      },
      onFailure() {
        if (current?.controls !== publisher) return;
        if (publisher.snapshot().cameraEnabled) returning.add('camera');
        keepScreen(publisher.pictures().screen);
        current = undefined;
        waiting.clear();
        record(broadcast, { screen: lastScreen });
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

  /** A hall does not wait until somebody notices that the picture is gone. */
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
        record(broadcast);
        end(failedMedia(failure));
        throw failure;
      }
    }
    await showAgain(broadcast, lostAt);
  }

  /** Whoever has paused may be elsewhere by now, and says themselves what is to be seen. */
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
        // The organizer may have begun anew meanwhile.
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
      onMedia: ({ localParticipant }) => record(broadcast, roomPictures(localParticipant)),
      end(last) {
        current = undefined;
        record(broadcast);
        attempt.end(last);
        mediaLosses.tell();
      },
    });
    try {
      const controls = await sendInRoom(room.localParticipant, microphone);
      signal.throwIfAborted();
      current = { attempt, controls };
    } catch (failure) {
      // The next try joins a room of its own.
      await leaveRoom(room);
      throw failure;
    }
  }

  /** Turns a source on or off, and tells whether it is so by now. Off always works; on needs a way to the audience. */
  async function turn(source: VideoSource, isOn: boolean): Promise<boolean> {
    const isComingBack = returning.has(source);
    if (isComingBack && !isOn) {
      returning.delete(source);
      if (source === 'screen') closeLastScreen();
      if (!current && lastBroadcast) record(lastBroadcast, { screen: lastScreen });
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
    // The way may have broken meanwhile, and is made again.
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

  /** Sends nothing more, while the recording hears on. */
  function endSending(): void {
    current = undefined;
    attempts.end();
    if (lastBroadcast) record(lastBroadcast);
  }

  /** What was said until now is still on its way to the recorder. */
  function endProgram(): void {
    clearTimeout(lastSound);
    lastSound = setTimeout(() => program.stop(), programDelayMs);
  }

  return {
    /** Whoever asks while a connection is being made, or stands, shares it. */
    connect(broadcast: Broadcast): Promise<void> {
      clearTimeout(lastSound);
      lastBroadcast = broadcast;
      return attempts.begin((attempt) => {
        // What the last one has shown comes back only if it was kept.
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

    /** The recording hears the programme on, until its own end. */
    leaveAudience(recording: AbortSignal): void {
      endSending();
      lastBroadcast = undefined;
      program.leaveTo(recording);
    },

    disconnect(): void {
      endSending();
      lastBroadcast = undefined;
      program.stop();
    },

    /** The page is gone. */
    leave(): void {
      endSending();
      endProgram();
    },

    setCameraEnabled: (isOn: boolean) => turn('camera', isOn),
    setScreenShareEnabled: (isOn: boolean) => turn('screen', isOn),

    /** The programme as it is recorded: nothing before there is one. */
    recordingStream: (): MediaStream | undefined =>
      current || program.isRunning ? program.recordingStream() : undefined,
  };
}
