/*
 * Implements the push client in the browser itself: sources are opened or taken over, mixed into
 * one picture and one sound, and both tracks go to `sendLive`. Each source gets a random id, and
 * the mixing methods look up its stream by that id. Call `setMixing` before `enableMixing`, which
 * reads the frame rate, and `enableMixing` before `addVideo`, `startPreview` and `startPush`,
 * which use the picture mixer. `destroy` also covers a source or push that is still opening: it is
 * stopped once it is ready.
 */
import { canEncodeAudio, canEncodeVideo } from 'mediabunny';
import { randomUuid } from '#base/random.ts';
import { thrownMessage } from '#base/thrownMessage.ts';
import { openPictureMixer } from '../../compositor/openPictureMixer.ts';
import { programSize } from '../../compositor/picture.ts';
import type { PictureMixer } from '../../compositor/pictureMixer.ts';
import { SoundMixer } from '../../compositor/soundMixer.ts';
import { screenOptions } from '../../openScreen.ts';
import {
  type CaptureId,
  emptyObserver,
  type MixedVideo,
  type MixingSettings,
  type PushClient,
  type PushClientOptions,
  type PushLibrary,
} from '../pushClient.ts';
import { sendLive } from './sendLive.ts';

const connectionLost = 2001;

const stopTracks = (stream: MediaStream) => {
  for (const track of stream.getTracks()) track.stop();
};

/**
 * Pushes to a service on this machine, which stores the stream in files. Players read these files during the broadcast.
 */
class LocalPushClient implements PushClient {
  readonly observer = emptyObserver();
  readonly #captures = new Map<CaptureId, MediaStream>();
  /**
   * Ids whose sound belongs in the mix. An id can stay here after its capture is gone, and
   * `#mixSound` then skips it.
   */
  readonly #mixedAudio = new Set<CaptureId>();
  /** Players accept no other sample rate. */
  readonly #sound = new SoundMixer(48_000);
  #mixing: MixingSettings = { ...programSize, frameRate: 15 };
  #picture?: PictureMixer;
  #videos: readonly MixedVideo[] = [];
  #preview?: HTMLElement;
  #stopSending?: () => Promise<void>;
  #isDestroyed = false;

  constructor(private readonly options: PushClientOptions) {}

  // This client has only one quality.
  setVideoQuality(): void {}
  setAudioQuality(): void {}

  setMixing(mixing: MixingSettings): void {
    this.#mixing = mixing;
  }

  /**
   * The mixer gets its frame rate here, so a later `setMixing` doesn't reach it until mixing is
   * enabled again.
   */
  enableMixing(isOn: boolean): void {
    this.#picture?.stop();
    const { frameRate } = this.#mixing;
    this.#picture = isOn ? openPictureMixer({ frameRate, background: 'black' }) : undefined;
  }

  setPreview(element: HTMLElement): void {
    this.#preview = element;
  }

  startPreview(): void {
    if (!this.#picture) return;
    const video = document.createElement('video');
    Object.assign(video, { autoplay: true, muted: true, playsInline: true });
    video.srcObject = new MediaStream([this.#picture.track]);
    this.#preview?.append(video);
  }

  startCamera = () =>
    this.#open(navigator.mediaDevices.getUserMedia({ video: { ...programSize } }));
  startMicrophone = () => this.#open(navigator.mediaDevices.getUserMedia({ audio: true }));
  startScreen = () =>
    this.#open(navigator.mediaDevices.getDisplayMedia({ video: true, ...screenOptions }));
  startCustomAudio = async (track: MediaStreamTrack) => this.#take(new MediaStream([track]));

  stopCamera = async (id: CaptureId) => this.#close(id);
  stopMicrophone = this.stopCamera;
  stopScreen = this.stopCamera;
  /**
   * Only forgets the stream, because `#close` would also stop the track, which belongs to the
   * caller. `destroy` does stop it if it is still registered.
   */
  stopCustomAudio = async (id: CaptureId) => void this.#captures.delete(id);

  /**
   * An entry with the same id is replaced, so adding a source twice doesn't place it twice.
   */
  addVideo(video: MixedVideo): void {
    this.#picture?.show(video.id, this.#captures.get(video.id));
    this.updateVideos([...this.#videos.filter(({ id }) => id !== video.id), video]);
  }

  updateVideos(videos: readonly MixedVideo[]): void {
    this.#videos = videos;
    this.#arrange();
  }

  removeVideo(id: CaptureId): void {
    this.#picture?.show(id, undefined);
    this.updateVideos(this.#videos.filter((video) => video.id !== id));
  }

  addAudio(id: CaptureId): void {
    this.#mixedAudio.add(id);
    this.#mixSound();
  }

  removeAudio(id: CaptureId): void {
    this.#mixedAudio.delete(id);
    this.#mixSound();
  }

  streamOf = (id: CaptureId): MediaStream | undefined => this.#captures.get(id);

  async startPush(url: string): Promise<void> {
    const { retryCount, retryDelay } = this.options;
    const stream = {
      picture: this.#picture!.track,
      sound: this.#sound.track,
      frameRate: this.#mixing.frameRate,
    };
    const stop = await sendLive(url, stream, {
      retryCount,
      retryDelay,
      // The observer's function is looked up when the event occurs, so `observe` can still replace
      // it after the push has started.
      onStarted: () => this.observer.onPushStarted(),
      onFailure: (failure) => this.observer.onError(connectionLost, thrownMessage(failure)),
    });
    // `destroy` may have run while `sendLive` was starting, when there was no stop function to
    // call yet.
    if (this.#isDestroyed) await stop();
    else this.#stopSending = stop;
  }

  destroy(): void {
    this.#isDestroyed = true;
    this.#stopSending?.().catch(() => {});
    for (const id of this.#captures.keys()) this.#close(id);
    this.#picture?.stop();
    this.#sound.stop();
  }

  /**
   * `destroy` closes only registered captures. A source that opens later would keep its device on,
   * so its tracks are stopped here and the caller gets an error.
   */
  async #open(opening: Promise<MediaStream>): Promise<CaptureId> {
    const stream = await opening;
    if (!this.#isDestroyed) return this.#take(stream);
    stopTracks(stream);
    throw new Error('The push has ended');
  }

  #take(stream: MediaStream): CaptureId {
    const id = randomUuid();
    this.#captures.set(id, stream);
    // Close the source when its main track ends, for example because a camera was unplugged.
    const [main] = [...stream.getVideoTracks(), ...stream.getAudioTracks()];
    // Browsers don't fire `ended` when a script calls `stop()`, so the observer hears only of
    // sources that ended by themselves. `#close` also stops the remaining tracks, such as the
    // sound of a shared screen.
    main?.addEventListener('ended', () => {
      this.#close(id);
      this.observer.onCaptureStopped(id);
    });
    return id;
  }

  #close(id: CaptureId): void {
    const stream = this.#captures.get(id);
    this.#captures.delete(id);
    if (stream) stopTracks(stream);
  }

  /** Paints all videos. Until all of them have a picture, the first one with a picture is shown alone. */
  #arrange(): void {
    // Places are given by their centre, but the mixer takes the top left corner: a camera of 320 ×
    // 180 at (1096, 606) starts at (936, 516). Sorting by `zOrder` also decides which video is
    // tried alone first: the screen (0) before the camera (1).
    const layout = this.#videos
      .toSorted((one, other) => one.zOrder - other.zOrder)
      .map(({ id, x, y, width, height }) => ({
        id,
        place: { x: x - width / 2, y: y - height / 2, width, height },
      }));
    this.#picture?.arrange([layout, ...layout.map((place) => [place])]);
  }

  #mixSound(): void {
    const streams = [...this.#mixedAudio]
      .map(this.streamOf)
      .filter((stream) => stream !== undefined);
    this.#sound.mix(streams);
  }
}

export const localPushLibrary: PushLibrary = {
  // `sendLive` encodes to these two codecs, so both are needed. For `rtm`, the answer is false
  // without asking the encoders.
  isSupported: async (mode) =>
    mode === 'webTransport' &&
    (await canEncodeVideo('avc', programSize)) &&
    (await canEncodeAudio('opus')),
  create: (options) => new LocalPushClient(options),
};
