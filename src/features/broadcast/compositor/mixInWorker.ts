// Not in a file of its own, which an update of the client may take away: the picture would stay black.
// oxlint-disable-next-line import/default -- the build gives the worker itself
import MixingWorker from './mixingWorker.ts?worker&inline';
import type { MixingMessage } from './mixingWorker.ts';
import type { MixingOptions, PictureMixer } from './pictureMixer.ts';

/**
 * What a track shows, as copies. Each frame of a camera goes back at once: where one is still on its way while the camera
 * is turned off, browsers may give none the next time.
 */
function copiedFrames(track: MediaStreamVideoTrack): ReadableStream<VideoFrame> {
  let pixels = new Uint8Array();
  let sent: VideoFrame | undefined;
  const copies = new TransformStream<VideoFrame, VideoFrame>({
    async transform(frame, output) {
      // Whoever reads it has a reference of their own by now.
      sent?.close();
      sent = frame;
      const { format, timestamp, colorSpace } = frame;
      // Without a format, only a graphics card can read it.
      if (format) {
        const { width, height } = frame.visibleRect!;
        const bytes = frame.allocationSize();
        if (pixels.length !== bytes) pixels = new Uint8Array(bytes);
        const layout = await frame.copyTo(pixels).catch(() => undefined);
        frame.close();
        // Instead of a frame that cannot be read, the one before stays.
        if (!layout) return;
        const size = { codedWidth: width, codedHeight: height };
        sent = new VideoFrame(pixels, { format, ...size, layout, timestamp, colorSpace });
      }
      output.enqueue(sent);
    },
    flush: () => sent?.close(),
  });
  const { readable } = new MediaStreamTrackProcessor({ track });
  readable.pipeTo(copies.writable).catch(() => {});
  return copies.readable;
}

/** Mixes pictures beside the page, which stays free for everything else. */
export function mixInWorker(options: MixingOptions): PictureMixer {
  const worker = new MixingWorker();
  const tell = (message: MixingMessage, transfer: Transferable[] = []) =>
    worker.postMessage(message, transfer);
  const track = new MediaStreamTrackGenerator({ kind: 'video' });
  tell({ step: 'begin', output: track.writable, ...options }, [track.writable]);
  const shown = new Map<string, MediaStream | undefined>();

  return {
    track,
    show(id, stream) {
      if (shown.get(id) === stream) return;
      shown.set(id, stream);
      const [picture] = stream?.getVideoTracks() ?? [];
      if (picture?.readyState !== 'live') return tell({ step: 'show', id });
      const frames = copiedFrames(picture as MediaStreamVideoTrack);
      tell({ step: 'show', id, frames }, [frames]);
    },
    arrange: (layouts) => tell({ step: 'arrange', layouts }),
    stop() {
      shown.clear();
      track.stop();
      worker.terminate();
    },
  };
}
