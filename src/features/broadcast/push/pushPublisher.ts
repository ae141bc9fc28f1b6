import type { ConferenceCdnLiveRecord } from '#models/conferences/mediaAccess.ts';
import { programSize } from '../compositor/picture.ts';
import type { ProgramPictures } from '../compositor/programCompositor.ts';
import { findPush } from './findPush.ts';
import { mixingLayout } from './mixingLayout.ts';
import {
  type CaptureId,
  fullVolume,
  observe,
  type PushClient,
  type PushLibrary,
} from './pushClient.ts';
import { type PushCandidate, tryPushCandidates } from './pushCandidates.ts';
import { MicrophoneCaptureError, recordingAudioUnavailable } from '../mediaErrors.ts';
import { watchPushStart } from './watchPushStart.ts';

/** Whether the audience sees the organizer's camera and screen. */
export interface ConferencePushSources {
  cameraEnabled: boolean;
  screenShareEnabled: boolean;
}

interface PushPublisherOptions {
  /** The id of the element in which the organizer sees the picture that is sent. */
  previewId: string;
  /** Called once if the push ends unexpectedly. */
  onFailure?: (failure: Error) => void;
  onSources?: (sources: ConferencePushSources) => void;
  /** The recorded sound, which the audience hears, too. Without this stream, the client opens the microphone itself. */
  recordingAudio?: MediaStream;
}

type VideoKind = 'camera' | 'screen';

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

/**
 * Pushes the organizer's picture and sound to the server from which the audience plays them. Can be used for only one
 * connection.
 */
export class ConferencePushPublisher {
  readonly #options: Required<Omit<PushPublisherOptions, 'recordingAudio'>>;
  readonly #recordingAudio?: MediaStream;
  #client?: PushClient;
  #videos: Partial<Record<VideoKind, CaptureId>> = {};
  #microphone?: CaptureId;
  /** A clone of the recorded track. The client may stop the clone without stopping the recording. */
  #microphoneClone?: MediaStreamTrack;
  #release = () => {};
  #isDestroyed = false;

  constructor({ recordingAudio, ...options }: PushPublisherOptions) {
    this.#recordingAudio = recordingAudio;
    this.#options = {
      onFailure: () => {},
      onSources: () => {},
      ...options,
    };
  }

  /** Resolves once the audience can play the stream. Throws if no transport works. */
  async connect({ push_endpoints }: ConferenceCdnLiveRecord): Promise<void> {
    try {
      const { library, candidates } = await findPush(push_endpoints);
      await tryPushCandidates(
        candidates,
        (candidate) => this.#push(library, candidate),
        () => this.#leave(),
      );
    } catch (failure) {
      this.destroy();
      throw failure;
    }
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
        return id === undefined ? undefined : this.#client?.streamOf(id);
      } catch {
        return undefined;
      }
    };
    return { camera: streamOf(this.#videos.camera), screen: streamOf(this.#videos.screen) };
  }

  setCameraEnabled = (isOn: boolean): Promise<void> => this.#setVideo('camera', isOn);
  setScreenShareEnabled = (isOn: boolean): Promise<void> => this.#setVideo('screen', isOn);

  destroy(): void {
    this.#isDestroyed = true;
    this.#leave();
  }

  /** Closes the client of a transport and all its sources. */
  #leave(): void {
    const client = this.#client;
    this.#client = undefined;
    this.#release();
    this.#release = () => {};
    this.#videos = {};
    this.#microphone = undefined;
    this.#microphoneClone?.stop();
    this.#microphoneClone = undefined;
    attempt(() => client?.destroy());
    this.#emptyPreview();
  }

  #emptyPreview(): HTMLElement | null {
    const preview = document.getElementById(this.#options.previewId);
    preview?.replaceChildren();
    return preview;
  }

  async #push(library: PushLibrary, { mode, url }: PushCandidate): Promise<void> {
    if (this.#isDestroyed) throw new Error('Volcengine push was cancelled');
    const preview = this.#emptyPreview();
    const client = library.create({ mode, retryCount: 3, retryDelay: 1000 });
    this.#client = client;
    client.setVideoQuality('720p-1');
    client.setAudioQuality('STANDARD');
    client.setMixing({ ...programSize, frameRate: 15 });
    client.enableMixing(true);
    if (preview) client.setPreview(preview);
    const forgetCapture = (id: CaptureId) => this.#forgetCapture(client, id);
    const releaseCaptures = observe(client.observer, {
      onCaptureStopped: forgetCapture,
      onCaptureInterrupted: forgetCapture,
    });
    this.#release = releaseCaptures;
    client.startPreview();
    try {
      await this.#startMicrophone(client);
    } catch (failure) {
      throw new MicrophoneCaptureError(failure);
    }
    const watch = watchPushStart(client.observer, this.#options.onFailure);
    this.#release = () => {
      watch.dispose();
      releaseCaptures();
    };
    await Promise.all([client.startPush(url), watch.ready]);
    this.#report();
  }

  #connected(): PushClient {
    if (!this.#client) throw new Error('Volcengine publisher is not connected');
    return this.#client;
  }

  async #setVideo(kind: VideoKind, isOn: boolean): Promise<void> {
    const client = this.#connected();
    const id = this.#videos[kind];
    if (isOn && !id) await this.#startVideo(client, kind);
    else if (!isOn && id) {
      this.#unmixVideo(client, id);
      this.#placeVideos(client);
      // Report the change at once, because stopping the source may fail.
      this.#report();
      await captures[kind].stop(client, id);
    }
    this.#report();
  }

  async #startVideo(client: PushClient, kind: VideoKind): Promise<void> {
    const id = await captures[kind].start(client);
    if (id === undefined) throw new Error('The source did not open');
    try {
      // The push may have ended while the source was opening.
      if (client !== this.#client) throw new Error('Volcengine push was cancelled');
      this.#videos[kind] = id;
      const place = this.#layout().find((video) => video.id === id);
      if (!place) throw new Error('Conference video source is missing from the mixing layout');
      client.addVideo(place);
      const sounds = client.streamOf(id)?.getAudioTracks() ?? [];
      if (sounds.some(({ readyState }) => readyState !== 'ended')) client.addAudio(id, fullVolume);
      this.#placeVideos(client);
    } catch (failure) {
      if (this.#videos[kind] === id) this.#unmixVideo(client, id);
      await captures[kind].stop(client, id);
      throw failure;
    }
  }

  /** Removes a source from the picture and the sound. The client may have removed it already. */
  #unmixVideo(client: PushClient, id: CaptureId): void {
    for (const kind of ['camera', 'screen'] as const)
      if (this.#videos[kind] === id) delete this.#videos[kind];
    attempt(() => client.removeVideo(id));
    attempt(() => client.removeAudio(id));
  }

  async #startMicrophone(client: PushClient): Promise<void> {
    const [recorded] = this.#recordingAudio?.getAudioTracks() ?? [];
    if (recorded?.readyState === 'ended') throw new Error(recordingAudioUnavailable);
    const clone = recorded?.clone();
    this.#microphoneClone = clone;
    let id: CaptureId | undefined;
    try {
      id = await (clone ? client.startCustomAudio(clone) : client.startMicrophone());
      if (id === undefined || client !== this.#client) throw new Error(recordingAudioUnavailable);
      this.#microphone = id;
      client.addAudio(id, fullVolume);
    } catch (failure) {
      if (client === this.#client) this.#microphone = undefined;
      clone?.stop();
      if (id !== undefined) await (clone ? client.stopCustomAudio(id) : client.stopMicrophone(id));
      throw failure;
    }
  }

  #layout = () => mixingLayout(this.#videos.camera, this.#videos.screen);

  #placeVideos(client: PushClient): void {
    const layout = this.#layout();
    if (layout.length > 0) client.updateVideos(layout);
  }

  /**
   * Handles a source that has ended by itself: the user has stopped sharing in the browser's own bar, or a device was
   * unplugged.
   */
  #forgetCapture(client: PushClient, id: CaptureId): void {
    if (client !== this.#client) return;
    if (id === this.#microphone) {
      attempt(() => client.removeAudio(id));
      this.#microphoneClone?.stop();
      // The recording continues with its microphone, so send its sound to the audience again.
      this.#startMicrophone(client).catch(() => {});
    } else if (Object.values(this.#videos).includes(id)) {
      this.#unmixVideo(client, id);
      this.#placeVideos(client);
    }
    this.#report();
  }

  #report(): void {
    this.#options.onSources(this.snapshot());
  }
}
