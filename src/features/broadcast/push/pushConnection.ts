import { isPaused } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { programSize } from '../compositor/picture.ts';
import type { ProgramPictures } from '../compositor/programCompositor.ts';
import { MicrophoneCaptureError, recordingAudioUnavailable } from '../mediaErrors.ts';
import { onPauseChange } from '../onPauseChange.ts';
import {
  type CaptureId,
  fullVolume,
  type MixedVideo,
  observe,
  type PushClient,
} from './pushClient.ts';
import { watchPushStart } from './watchPushStart.ts';

const { width, height } = programSize;
const whole = { x: width / 2, y: height / 2, width, height };
const corner = { x: 1096, y: 606, width: 320, height: 180 };

/** Returns the places of camera and screen. A shared screen fills the picture, with the camera in its corner. */
const mixingLayout = (camera?: CaptureId, screen?: CaptureId): MixedVideo[] => [
  ...(screen ? [{ id: screen, ...whole, zOrder: 0 }] : []),
  ...(camera ? [{ id: camera, ...(screen ? corner : whole), zOrder: 1 }] : []),
];

/** Whether the organizer's camera and screen are on. During a pause, the audience sees neither. */
export interface ConferencePushSources {
  cameraEnabled: boolean;
  screenShareEnabled: boolean;
}

export interface PushListener {
  /** Called once if the push ends unexpectedly. */
  onFailure: (failure: Error) => void;
  onSources: (sources: ConferencePushSources) => void;
}

export type VideoKind = 'camera' | 'screen';

const captures: Record<
  VideoKind,
  {
    start: (client: PushClient) => Promise<CaptureId | undefined>;
    stop: (client: PushClient, id: CaptureId) => Promise<void>;
  }
> = {
  camera: {
    start: (client) => client.startCamera(),
    stop: (client, id) => client.stopCamera(id),
  },
  screen: {
    start: (client) => client.startScreen(),
    stop: (client, id) => client.stopScreen(id),
  },
};

/** Runs a step that removes something, and ignores its errors. */
function attempt(step: () => void): void {
  try {
    step();
  } catch {
    // The client may have removed the source itself.
  }
}

/** A push by one transport, with all sources that it sends. */
export class PushConnection {
  #videos: Partial<Record<VideoKind, CaptureId>> = {};
  #microphone?: CaptureId;
  /** A clone of the recorded track. The client may stop the clone without stopping the recording. */
  #microphoneClone?: MediaStreamTrack;
  #isClosed = false;
  #stopWatching = () => {};
  readonly #stopListening: () => void;
  readonly #stopFollowingPause = onPauseChange((paused) => this.#followPause(paused));

  constructor(
    private readonly client: PushClient,
    private readonly listener: PushListener,
    private readonly recordingAudio?: MediaStream,
  ) {
    const forgetCapture = (id: CaptureId) => this.#forgetCapture(id);
    this.#stopListening = observe(client.observer, {
      onCaptureStopped: forgetCapture,
      onCaptureInterrupted: forgetCapture,
    });
  }

  /** Resolves once the audience can play the stream. */
  async start(url: string): Promise<void> {
    try {
      await this.#startMicrophone();
    } catch (failure) {
      throw new MicrophoneCaptureError(failure);
    }
    const watch = watchPushStart(this.client.observer, this.listener.onFailure);
    this.#stopWatching = watch.dispose;
    await Promise.all([this.client.startPush(url), watch.ready]);
    this.#report();
  }

  /** Ends the push and closes all its sources. */
  close(): void {
    this.#isClosed = true;
    this.#stopWatching();
    this.#stopListening();
    this.#stopFollowingPause();
    this.#videos = {};
    this.#microphone = undefined;
    this.#microphoneClone?.stop();
    attempt(() => this.client.destroy());
  }

  snapshot(): ConferencePushSources {
    return {
      cameraEnabled: this.#videos.camera !== undefined,
      screenShareEnabled: this.#videos.screen !== undefined,
    };
  }

  /** Returns the organizer's pictures, for the program stream. */
  pictures(): ProgramPictures {
    const streamOf = (id?: CaptureId) => {
      try {
        return id === undefined ? undefined : this.client.streamOf(id);
      } catch {
        return undefined;
      }
    };
    return { camera: streamOf(this.#videos.camera), screen: streamOf(this.#videos.screen) };
  }

  async setVideo(kind: VideoKind, isOn: boolean): Promise<void> {
    const id = this.#videos[kind];
    if (isOn && !id) await this.#startVideo(kind);
    else if (!isOn && id) {
      this.#forgetVideo(id);
      this.#placeVideos();
      // Report the change at once, because stopping the source may fail.
      this.#report();
      await captures[kind].stop(this.client, id);
    }
    this.#report();
  }

  async #startVideo(kind: VideoKind): Promise<void> {
    const { client } = this;
    const id = await captures[kind].start(client);
    if (id === undefined) throw new Error('The source did not open');
    try {
      // The push may have ended while the source was opening.
      if (this.#isClosed) throw new Error('Volcengine push was cancelled');
      this.#videos[kind] = id;
      this.#mixVideo(id);
      this.#placeVideos();
    } catch (failure) {
      if (this.#videos[kind] === id) this.#forgetVideo(id);
      await captures[kind].stop(client, id);
      throw failure;
    }
  }

  #forgetVideo(id: CaptureId): void {
    for (const kind of ['camera', 'screen'] as const)
      if (this.#videos[kind] === id) delete this.#videos[kind];
    this.#unmixVideo(id);
  }

  /** Adds a source to the picture and the sound, unless the recording is paused. */
  #mixVideo(id: CaptureId): void {
    const { client } = this;
    const videoPlace = this.#layout().find((video) => video.id === id);
    if (!videoPlace) return;
    client.addVideo(videoPlace);
    const sounds = client.streamOf(id)?.getAudioTracks() ?? [];
    if (sounds.some(({ readyState }) => readyState !== 'ended')) client.addAudio(id, fullVolume);
  }

  /** Removes a source from the picture and the sound. The client may have removed it already. */
  #unmixVideo(id: CaptureId): void {
    attempt(() => this.client.removeVideo(id));
    attempt(() => this.client.removeAudio(id));
  }

  /** Hides the sources from the audience during a pause. They stay open, so that they are back at once. */
  #followPause(paused: boolean): void {
    for (const id of Object.values(this.#videos))
      if (paused) this.#unmixVideo(id);
      else this.#mixVideo(id);
    this.#placeVideos();
  }

  async #startMicrophone(): Promise<void> {
    const { client } = this;
    const [recorded] = this.recordingAudio?.getAudioTracks() ?? [];
    if (recorded?.readyState === 'ended') throw new Error(recordingAudioUnavailable);
    const clone = recorded?.clone();
    this.#microphoneClone = clone;
    let id: CaptureId | undefined;
    try {
      id = await (clone ? client.startCustomAudio(clone) : client.startMicrophone());
      if (id === undefined || this.#isClosed) throw new Error(recordingAudioUnavailable);
      this.#microphone = id;
      client.addAudio(id, fullVolume);
    } catch (failure) {
      this.#microphone = undefined;
      clone?.stop();
      if (id !== undefined) await (clone ? client.stopCustomAudio(id) : client.stopMicrophone(id));
      throw failure;
    }
  }

  /** Returns the places of the videos that the audience may see: during a pause, none. */
  #layout(): MixedVideo[] {
    if (isPaused(useRecorderStore.getState())) return [];
    return mixingLayout(this.#videos.camera, this.#videos.screen);
  }

  #placeVideos(): void {
    const layout = this.#layout();
    if (layout.length > 0) this.client.updateVideos(layout);
  }

  /**
   * Handles a source that has ended by itself: the user has stopped sharing in the browser's own bar, or a device was
   * unplugged.
   */
  #forgetCapture(id: CaptureId): void {
    if (id === this.#microphone) {
      attempt(() => this.client.removeAudio(id));
      this.#microphoneClone?.stop();
      // The recording continues with its microphone, so send its sound to the audience again.
      this.#startMicrophone().catch(() => {});
    } else if (Object.values(this.#videos).includes(id)) {
      this.#forgetVideo(id);
      this.#placeVideos();
    }
    this.#report();
  }

  #report(): void {
    if (!this.#isClosed) this.listener.onSources(this.snapshot());
  }
}
