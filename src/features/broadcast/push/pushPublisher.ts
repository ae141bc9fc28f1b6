import type { ConferenceCdnLiveRecord } from '#models/conferences/mediaAccess.ts';
import { programSize } from '../compositor/picture.ts';
import type { ProgramPictures } from '../compositor/programCompositor.ts';
import { findPush } from './findPush.ts';
import { type PushCandidate, tryPushCandidates } from './pushCandidates.ts';
import type { PushLibrary } from './pushClient.ts';
import {
  type ConferencePushSources,
  PushConnection,
  type PushListener,
  type VideoKind,
} from './pushConnection.ts';

interface PushPublisherOptions extends PushListener {
  /** The id of the element in which the organizer sees the picture that is sent. */
  previewId: string;
  /** The recorded sound, which the audience hears, too. Without this stream, the client opens the microphone itself. */
  recordingAudio?: MediaStream;
}

/**
 * Pushes the organizer's picture and sound to the server from which the audience plays them. Can be used for only one
 * connection.
 */
export class ConferencePushPublisher {
  /** The connection by the transport that is tried or used. */
  #connection?: PushConnection;
  #isDestroyed = false;

  constructor(private readonly options: PushPublisherOptions) {}

  /** Resolves once the audience can play the stream. Throws if no transport works. */
  async connect({ push_endpoints }: ConferenceCdnLiveRecord): Promise<void> {
    try {
      const { library, candidates } = await findPush(push_endpoints);
      await tryPushCandidates(
        candidates,
        (candidate) => this.#push(library, candidate),
        () => this.#close(),
      );
    } catch (failure) {
      this.destroy();
      throw failure;
    }
  }

  async #push(library: PushLibrary, { mode, url }: PushCandidate): Promise<void> {
    if (this.#isDestroyed) throw new Error('Volcengine push was cancelled');
    const preview = this.#emptyPreview();
    const client = library.create({ mode, retryCount: 3, retryDelay: 1000 });
    this.#connection = new PushConnection(client, this.options, this.options.recordingAudio);
    client.setVideoQuality('720p-1');
    client.setAudioQuality('STANDARD');
    client.setMixing({ ...programSize, frameRate: 15 });
    client.enableMixing(true);
    if (preview) client.setPreview(preview);
    client.startPreview();
    await this.#connection.start(url);
  }

  snapshot = (): ConferencePushSources =>
    this.#connection?.snapshot() ?? { cameraEnabled: false, screenShareEnabled: false };

  /** Returns the organizer's pictures, for the program stream. */
  pictures = (): ProgramPictures => this.#connection?.pictures() ?? {};

  setCameraEnabled = (isOn: boolean): Promise<void> => this.#setVideo('camera', isOn);
  setScreenShareEnabled = (isOn: boolean): Promise<void> => this.#setVideo('screen', isOn);

  async #setVideo(kind: VideoKind, isOn: boolean): Promise<void> {
    if (!this.#connection) throw new Error('Volcengine publisher is not connected');
    await this.#connection.setVideo(kind, isOn);
  }

  destroy(): void {
    this.#isDestroyed = true;
    this.#close();
  }

  #close(): void {
    const connection = this.#connection;
    this.#connection = undefined;
    connection?.close();
    this.#emptyPreview();
  }

  #emptyPreview(): HTMLElement | null {
    const preview = document.getElementById(this.options.previewId);
    preview?.replaceChildren();
    return preview;
  }
}
