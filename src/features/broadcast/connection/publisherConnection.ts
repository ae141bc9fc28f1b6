import { abortableDelay } from '#base/abortable.ts';
import { untilOnline } from '#base/untilSeen.ts';
import { stopStreamTracks } from '#features/microphone/devices/devices.ts';
import type { ConferenceCdnLiveRecord } from '#models/conferences/mediaAccess.ts';
import { mediaLosses } from '#features/recorder/conference/mediaLosses.ts';
import { ConferenceProgram } from '../compositor/program.ts';
import type { ProgramPictures } from '../compositor/programCompositor.ts';
import {
  MicrophoneCaptureError,
  PushUnsupportedError,
  recordingAudioUnavailable,
} from '../mediaErrors.ts';
import { shareAgain } from '../openScreen.ts';
import { programDelayMs } from '../programBehind.ts';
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
  /** The organizer has turned it off on an earlier page. */
  isMuted?: boolean;
}

/** What an organizer showed when the way to the audience broke. */
interface ShownBefore {
  cameraEnabled: boolean;
  /** Open still: nobody wants to choose it twice. */
  screen?: MediaStream;
}

/** In milliseconds, how long a sound takes into the programme, as measured. */
const comingInMs = 200;

/** Whoever is refused may have been shut out by mistake: the recording finds out whether its audience is gone. */
const isFinal = (failure: unknown): boolean =>
  failure instanceof PushUnsupportedError || failure instanceof MicrophoneCaptureError;

/** Connects an organizer to the audience of a session, by whichever way the service offers. */
export function publisherConnection(report: (state: ConferenceMediaState) => void) {
  const attempts = mediaAttempts(report);
  const program = new ConferenceProgram();
  let current: { attempt: MediaAttempt; controls: SourceControls } | undefined;
  let isMuted = false;
  let lastBroadcast: Broadcast | undefined;
  let lastSound: ReturnType<typeof setTimeout> | undefined;

  /** The microphone is recorded as it is, so that nothing is lost where the way to the audience breaks. */
  const record = ({ microphone }: Broadcast, { camera, screen }: ProgramPictures = {}) =>
    program.show({
      camera,
      screen,
      audio: [...(isMuted ? [] : [microphone]), ...(screen ? [screen] : [])],
    });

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
      isMuted,
      onSources(sources) {
        if (current?.controls !== publisher) return;
        change(sources);
        record(broadcast, publisher.pictures());
      },
      onFailure() {
        if (current?.controls !== publisher) return;
        const { cameraEnabled } = publisher.snapshot();
        const screen = publisher.pictures().screen?.clone();
        current = undefined;
        record(broadcast, { screen });
        ended.abort();
        publisher.destroy();
        mediaLosses.tell();
        void pushAgain(broadcast, attempt, { cameraEnabled, screen }).catch(() => {
          if (screen) stopStreamTracks(screen);
        });
      },
    });
    current = { attempt, controls: publisher };
    signal.addEventListener('abort', () => publisher.destroy(), { signal: ended.signal });
    change({ transport: 'volcengine' });
    await publisher.connect(live);
    change({ status: 'connected', error: undefined, errorKind: undefined });
  }

  /** A hall does not wait until somebody notices that the picture is gone. */
  async function pushAgain(
    broadcast: Broadcast,
    attempt: MediaAttempt,
    { cameraEnabled, screen }: ShownBefore,
  ): Promise<void> {
    const { signal, change, end } = attempt;
    for (let failures = 1; ; failures += 1) {
      change({
        status: 'reconnecting',
        controlBusy: true,
        cameraEnabled,
        microphoneEnabled: !isMuted,
        screenShareEnabled: screen?.active ?? false,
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
    change({ controlBusy: false });
    if (cameraEnabled) await control((controls) => controls.setCameraEnabled(true));
    if (screen?.active)
      await shareAgain(screen, () => control((controls) => controls.setScreenShareEnabled(true)));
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
      const controls = await sendInRoom(room.localParticipant, microphone, isMuted);
      signal.throwIfAborted();
      current = { attempt, controls };
    } catch (failure) {
      // The next try joins a room of its own.
      await leaveRoom(room);
      throw failure;
    }
  }

  /** Turns a source on or off, and tells whether that worked. Nothing happens while there is no way to the audience. */
  async function control(turn: (controls: SourceControls) => Promise<void>): Promise<boolean> {
    const used = current;
    if (!used) return false;
    /** The way may break meanwhile, and is made again. */
    const change = (patch: Partial<ConferenceMediaState>) => {
      if (current === used) used.attempt.change(patch);
    };
    change({ controlBusy: true, error: undefined, errorKind: undefined });
    try {
      await turn(used.controls);
      return true;
    } catch (error) {
      change({ error, errorKind: 'device' });
      return false;
    } finally {
      change({ controlBusy: false });
    }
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
      isMuted ||= broadcast.isMuted ?? false;
      return attempts.begin((attempt) => enter(broadcast, attempt));
    },

    /** The recording goes on without the programme. Tells whether anybody is heard: the microphone may be turned off. */
    leaveAudience(): boolean {
      const isHeard = !isMuted;
      endSending();
      lastBroadcast = undefined;
      clearTimeout(lastSound);
      lastSound = setTimeout(() => {
        program.show({});
        endProgram();
      }, comingInMs);
      return isHeard;
    },

    disconnect(): void {
      endSending();
      isMuted = false;
      lastBroadcast = undefined;
      program.stop();
    },

    /** The page is gone. */
    leave(): void {
      endSending();
      endProgram();
    },

    setCameraEnabled: (isOn: boolean) => control((controls) => controls.setCameraEnabled(isOn)),
    setMicrophoneEnabled: (isOn: boolean) =>
      control(async (controls) => {
        isMuted = !isOn;
        try {
          await controls.setMicrophoneEnabled(isOn);
        } catch (failure) {
          // Nobody is recorded whose microphone is shown as off.
          isMuted = true;
          throw failure;
        }
      }),
    setScreenShareEnabled: (isOn: boolean) =>
      control((controls) => controls.setScreenShareEnabled(isOn)),

    /** The programme as it is recorded: nothing before there is one. */
    recordingStream: (): MediaStream | undefined =>
      current || program.isRunning ? program.recordingStream() : undefined,
  };
}
