export type PushMode = 'webTransport' | 'rtm';

/** The id of a source that a push client has opened. */
export type CaptureId = string;

/** The place of a video in the picture that the audience sees. */
export interface MixedVideo {
  id: CaptureId;
  /** `x` and `y` are the centre of the video. */
  x: number;
  y: number;
  width: number;
  height: number;
  /** Videos with a higher number cover those with a lower number. */
  zOrder: number;
}

/** The events of a push client. To listen to an event, replace its empty function. */
export interface PushObserver {
  onError(code: number, message: string): void;
  onPushStarted(): void;
  onPushStopped(): void;
  onCaptureStopped(id: CaptureId): void;
  onCaptureInterrupted(id: CaptureId): void;
}

/** The original volume, in percent. */
export const fullVolume = 100;

export interface MixingSettings {
  width: number;
  height: number;
  frameRate: number;
}

/**
 * Mixes the organizer's sources into one stream, and sends that stream to the server from which the audience plays it.
 */
export interface PushClient {
  readonly observer: PushObserver;

  /** `preset` is the name of a quality, as defined by the streaming service. */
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
  /** Sends the sound of a track. The caller has to stop the track. */
  startCustomAudio(track: MediaStreamTrack): Promise<CaptureId | undefined>;
  stopCustomAudio(id: CaptureId): Promise<void>;
  /** Shares a screen, with its sound if the browser supports that. */
  startScreen(): Promise<CaptureId | undefined>;
  stopScreen(id: CaptureId): Promise<void>;

  addVideo(video: MixedVideo): void;
  /** Updates the places of all videos. */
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
  /** Number of retries after a broken connection. `retryDelay` is the time before each retry in milliseconds. */
  retryCount: number;
  retryDelay: number;
}

export interface PushLibrary {
  isSupported(mode: PushMode): boolean | Promise<boolean>;
  create(options: PushClientOptions): PushClient;
}

const ignore = () => {};

export const emptyObserver = (): PushObserver => ({
  onError: ignore,
  onPushStarted: ignore,
  onPushStopped: ignore,
  onCaptureStopped: ignore,
  onCaptureInterrupted: ignore,
});

/** Listens to events of a push client. Returns a function that stops listening. */
export function observe(observer: PushObserver, own: Partial<PushObserver>): () => void {
  Object.assign(observer, own);
  return () => {
    for (const name of Object.keys(own) as (keyof PushObserver)[]) {
      if (observer[name] === own[name]) observer[name] = ignore;
    }
  };
}
