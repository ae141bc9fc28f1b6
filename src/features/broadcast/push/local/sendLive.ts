import {
  BufferTarget,
  CmafOutputFormat,
  HlsOutputFormat,
  MediaStreamAudioTrackSource,
  MediaStreamVideoTrackSource,
  Output,
  PathedTarget,
  Quality,
} from 'mediabunny';
import { createSerialQueue } from '#base/createSerialQueue.ts';
import { retry } from '#base/retry.ts';
import type { PushClientOptions } from '../pushClient.ts';

/** Number of pieces in the playlist. Twice as many files are kept. */
const listedPieces = 6;
const keptPieces = 2 * listedPieces;

interface LiveStream {
  picture: MediaStreamTrack;
  sound: MediaStreamTrack;
  frameRate: number;
}

interface SendingOptions extends Pick<PushClientOptions, 'retryCount' | 'retryDelay'> {
  /** Called when the service accepts files at this address, before the first piece is sent. */
  onStarted: () => void;
  onFailure: (failure: unknown) => void;
}

/**
 * Sends picture and sound to an address, in pieces of one second with a playlist. Returns a function that stops
 * sending.
 */
export async function sendLive(
  address: string,
  { picture, sound, frameRate }: LiveStream,
  { retryCount, retryDelay, onStarted, onFailure }: SendingOptions,
): Promise<() => Promise<void>> {
  const ended = new AbortController();
  const { signal } = ended;
  const { inTurn } = createSerialQueue();
  // Makes the file names unique, because a player may have cached files of an earlier push.
  const push = Date.now().toString(36);

  const fail = (failure: unknown) => {
    if (signal.aborted) return;
    ended.abort();
    onFailure(failure);
  };

  /** Uploads a file to the folder of the address. The query string of the address grants access to the whole folder. */
  async function put(name: string, body: ArrayBuffer, type: string): Promise<void> {
    const url = new URL(address);
    url.pathname = url.pathname.replace(/[^/]*$/, name);
    let isRefused = false;
    const send = async () => {
      const answer = await fetch(url, {
        method: 'PUT',
        headers: { 'Content-Type': type },
        body,
        signal,
      });
      // The service refuses files when the broadcast is over, so don't try again.
      isRefused = answer.status === 403;
      if (!answer.ok) throw new Error(`HTTP ${answer.status}`);
    };
    const delay = (_: unknown, attempt: number) =>
      attempt < retryCount && !isRefused ? retryDelay : undefined;
    await retry(send, delay, signal);
  }

  const rootName = new URL(address).pathname.split('/').at(-1)!;
  const beginning = `${push}.mp4`;
  const output = new Output({
    format: new HlsOutputFormat({
      segmentFormat: new CmafOutputFormat(),
      targetDuration: 1,
      live: true,
      maxLiveSegmentCount: listedPieces,
      getInitPath: () => beginning,
      getSegmentPath: ({ n }) => `${push}-${n % keptPieces}.m4s`,
    }),
    target: new PathedTarget(
      rootName,
      ({ path, mimeType }) =>
        new BufferTarget({
          // Upload in the background. If the encoder waited for the network, picture and sound would be lost.
          onFinalize(file) {
            if (signal.aborted) return;
            inTurn(() => put(path, file, mimeType)).catch(fail);
          },
        }),
    ),
  });
  const video = new MediaStreamVideoTrackSource(
    picture as MediaStreamVideoTrack,
    {
      codec: 'avc',
      quality: new Quality({ bitrate: 1_500_000 }),
      keyFrameInterval: 1,
      latencyMode: 'realtime',
    },
    { frameRate },
  );
  const audio = new MediaStreamAudioTrackSource(sound as MediaStreamAudioTrack, {
    codec: 'opus',
    quality: new Quality({ bitrate: 64_000 }),
  });
  output.addVideoTrack(video, { frameRate });
  output.addAudioTrack(audio);
  video.errorPromise.catch(fail);
  audio.errorPromise.catch(fail);
  await output.start();
  inTurn(() => put(beginning, new ArrayBuffer(), 'video/mp4')).then(onStarted, fail);
  return async () => {
    ended.abort();
    await output.cancel();
  };
}
