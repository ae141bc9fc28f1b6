/*
 * Simulates a push library in memory, so that tests can run the code that drives a `PushClient`
 * and then inspect what it did. `create` adds one client per call to `clients`. The sources that
 * clients open go into one shared map of streams, under generated ids. The mixing methods take
 * such ids and keep `mixed` up to date, while `updateVideos` adds one entry per call to `layouts`.
 */
import {
  emptyObserver,
  type MixedVideo,
  type PushClient,
  type PushLibrary,
  type PushMode,
} from './pushClient.ts';

/** Creates a fake library of a streaming service. It sends nothing, but records its clients and their layouts. */
export function testPushLibrary(failing: Partial<Record<PushMode, string>> = {}) {
  const clients: (PushClient & { mode: PushMode; isDestroyed: boolean })[] = [];
  /** The sources that the audience sees or hears. */
  const mixed = new Set<string>();
  const layouts: string[][] = [];
  const streams = new Map<string, MediaStream>();
  let opened = 0;

  function open(kind: string, stream: MediaStream): Promise<string> {
    // The counter is shared by all clients and kinds, so ids don't repeat: a camera opened first
    // gets `camera-1`, and a microphone opened next gets `microphone-2`.
    opened += 1;
    const id = `${kind}-${opened}`;
    streams.set(id, stream);
    return Promise.resolve(id);
  }
  const close = async (id: string) => void streams.delete(id);
  const picture = () => document.createElement('canvas').captureStream();

  const library: PushLibrary = {
    isSupported: () => true,
    create({ mode }) {
      const client = {
        mode,
        isDestroyed: false,
        observer: emptyObserver(),
        setVideoQuality() {},
        setAudioQuality() {},
        setMixing() {},
        enableMixing() {},
        setPreview() {},
        startPreview() {},
        startCamera: () => open('camera', picture()),
        stopCamera: close,
        startMicrophone: () => open('microphone', new MediaStream()),
        stopMicrophone: close,
        startCustomAudio: (track: MediaStreamTrack) => open('sound', new MediaStream([track])),
        stopCustomAudio: close,
        startScreen: async () => open('screen', await navigator.mediaDevices.getDisplayMedia()),
        stopScreen: close,
        addVideo: ({ id }: MixedVideo) => void mixed.add(id),
        // The number is cut from the id, so that a recorded layout doesn't depend on how many
        // sources were opened before: `camera-3` with a width of 640 becomes `camera 640`.
        updateVideos: (videos: readonly MixedVideo[]) =>
          void layouts.push(videos.map(({ id, width }) => `${id.split('-')[0]} ${width}`)),
        removeVideo: (id: string) => void mixed.delete(id),
        addAudio: (id: string) => void mixed.add(id),
        removeAudio: (id: string) => void mixed.delete(id),
        streamOf: (id: string) => streams.get(id),
        async startPush() {
          // A mode with a text in `failing` rejects before the observer hears of a start.
          // Otherwise `onPushStarted` runs before the returned promise resolves.
          const failure = failing[mode];
          if (failure) throw new Error(failure);
          client.observer.onPushStarted();
        },
        destroy: () => void (client.isDestroyed = true),
      };
      clients.push(client);
      return client;
    },
  };
  return { library, clients, layouts, mixed };
}
