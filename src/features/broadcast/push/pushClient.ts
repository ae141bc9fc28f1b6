export type PushMode = 'webTransport' | 'rtm';

/** Names a source that a push client has opened. */
export type CaptureId = string;

/** Where a video stands in what the audience sees. */
export interface MixedVideo {
  id: CaptureId;
  /** The middle of its place. */
  x: number;
  y: number;
  width: number;
  height: number;
  /** What has a higher one covers what has a lower one. */
  zOrder: number;
}

/** What a push client tells. Whoever wants to know puts its own function in the place of an empty one. */
export interface PushObserver {
  onError(code: number, message: string): void;
  onPushStarted(): void;
  onPushStopped(): void;
  onCaptureStopped(id: CaptureId): void;
  onCaptureInterrupted(id: CaptureId): void;
}

/** In percent: everything is heard as loud as it is. */
export const fullVolume = 100;

export interface MixingSettings {
  width: number;
  height: number;
  frameRate: number;
}

/** Mixes what an organizer shows and says into one stream, and sends it where the audience's players find it. */
export interface PushClient {
  readonly observer: PushObserver;

  /** Of the names that the streaming service gives to its qualities. */
  setVideoQuality(preset: string): void;
  setAudioQuality(preset: string): void;
  setMixing(settings: MixingSettings): void;
  enableMixing(isOn: boolean): void;
  setPreview(element: HTMLElement): void;
  startPreview(): void;

  startCamera(): Promise<CaptureId | undefined>;
  stopCamera(id: CaptureId): Promise<void>;
  startMicrophone(): Promise<CaptureId | undefined>;
  stopMicrophone(id: CaptureId): Promise<void>;
  /** Sends the sound of a track that the caller has opened, and closes. */
  startCustomAudio(track: MediaStreamTrack): Promise<CaptureId | undefined>;
  stopCustomAudio(id: CaptureId): Promise<void>;
  /** With its sound, where the browser gives it. */
  startScreen(): Promise<CaptureId | undefined>;
  stopScreen(id: CaptureId): Promise<void>;

  addVideo(video: MixedVideo): void;
  /** Places all videos anew. */
  updateVideos(videos: readonly MixedVideo[]): void;
  removeVideo(id: CaptureId): void;
  addAudio(id: CaptureId, volume: typeof fullVolume): void;
  removeAudio(id: CaptureId): void;
  streamOf(id: CaptureId): MediaStream | undefined;

  startPush(url: string): Promise<void>;
  destroy(): void;
}

export interface PushClientOptions {
  mode: PushMode;
  /** How often a broken connection is tried again, and how many milliseconds later. */
  retryCount: number;
  retryDelay: number;
}

export interface PushLibrary {
  isSupported(mode: PushMode): boolean | Promise<boolean>;
  create(options: PushClientOptions): PushClient;
}

const ignore = () => {};

export const deafObserver = (): PushObserver => ({
  onError: ignore,
  onPushStarted: ignore,
  onPushStopped: ignore,
  onCaptureStopped: ignore,
  onCaptureInterrupted: ignore,
});

/** Puts functions in the place of those that are there. Gives the way to take them out, as far as they still are. */
export function observe(observer: PushObserver, own: Partial<PushObserver>): () => void {
  Object.assign(observer, own);
  return () => {
    for (const name of Object.keys(own) as (keyof PushObserver)[]) {
      if (observer[name] === own[name]) observer[name] = ignore;
    }
  };
}
