// Not in a file of its own, which an update of the client may take away: the picture would stay black.
// oxlint-disable-next-line import/default -- the build gives the worker itself
import MixingWorker from './mixingWorker.ts?worker&inline';
import type { PictureLayout } from './picture.ts';
import type { MixingOptions, PictureMixer } from './pictureMixer.ts';

/** What the worker is told. */
export type MixingMessage =
  | ({ step: 'begin'; output: WritableStream<VideoFrame> } & MixingOptions)
  /** The newest frame of a picture; without one it has ended. */
  | { step: 'show'; id: string; frame?: VideoFrame }
  | { step: 'arrange'; layouts: readonly PictureLayout[] };

/** Mixes pictures beside the page, which stays free for everything else. */
export function mixInWorker(options: MixingOptions): PictureMixer {
  const worker = new MixingWorker();
  const tell = (message: MixingMessage, transfer: Transferable[] = []) =>
    worker.postMessage(message, transfer);
  const track = new MediaStreamTrackGenerator({ kind: 'video' });
  tell({ step: 'begin', output: track.writable, ...options }, [track.writable]);
  const shown = new Map<string, MediaStream | undefined>();

  async function follow(id: string, stream: MediaStream, picture: MediaStreamVideoTrack) {
    const frames = new MediaStreamTrackProcessor({ track: picture }).readable.getReader();
    for (
      let { value: frame } = await frames.read();
      frame;
      { value: frame } = await frames.read()
    ) {
      if (shown.get(id) !== stream) {
        frame.close();
        return frames.cancel();
      }
      tell({ step: 'show', id, frame }, [frame]);
    }
  }

  return {
    track,
    show(id, stream) {
      if (shown.get(id) === stream) return;
      shown.set(id, stream);
      tell({ step: 'show', id });
      const [picture] = stream?.getVideoTracks() ?? [];
      if (picture?.readyState === 'live') follow(id, stream!, picture).catch(() => {});
    },
    arrange: (layouts) => tell({ step: 'arrange', layouts }),
    stop() {
      shown.clear();
      track.stop();
      worker.terminate();
    },
  };
}
