// Include the worker in the page's script. A separate file could be missing after an update of the client.
// oxlint-disable-next-line import/default -- the build gives the worker itself
import MixingWorker from './mixingWorker.ts?worker&inline';
import type { MixingMessage } from './mixingWorker.ts';
import type { MixingOptions, PictureMixer } from './pictureMixer.ts';

/**
 * Returns copies of a camera's frames, and closes the originals at once. With an open frame, some browsers deliver no
 * picture when the camera is turned on again.
 */
function copiedFrames(track: MediaStreamVideoTrack): ReadableStream<VideoFrame> {
  let pixels = new Uint8Array();
  let sent: VideoFrame | undefined;
  const copies = new TransformStream<VideoFrame, VideoFrame>({
    async transform(frame, output) {
      // Close the page's reference to the previous frame. The worker has its own reference.
      sent?.close();
      sent = frame;
      const { format, timestamp, colorSpace } = frame;
      // Frames without a format can't be copied.
      if (format) {
        const { width, height } = frame.visibleRect!;
        const bytes = frame.allocationSize();
        if (pixels.length !== bytes) pixels = new Uint8Array(bytes);
        const layout = await frame.copyTo(pixels).catch(() => undefined);
        frame.close();
        // If a frame can't be read, the previous frame stays visible.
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

/** Mixes pictures in a worker, which leaves the page free for other work. */
export function mixInWorker(options: MixingOptions): PictureMixer {
  const worker = new MixingWorker();
  const send = (message: MixingMessage, transfer: Transferable[] = []) =>
    worker.postMessage(message, transfer);
  const track = new MediaStreamTrackGenerator({ kind: 'video' });
  send({ step: 'begin', output: track.writable, ...options }, [track.writable]);
  const shown = new Map<string, MediaStream | undefined>();

  return {
    track,
    show(id, stream) {
      if (shown.get(id) === stream) return;
      shown.set(id, stream);
      const [picture] = stream?.getVideoTracks() ?? [];
      if (picture?.readyState !== 'live') return send({ step: 'show', id });
      const frames = copiedFrames(picture as MediaStreamVideoTrack);
      send({ step: 'show', id, frames }, [frames]);
    },
    arrange: (layouts) => send({ step: 'arrange', layouts }),
    stop() {
      shown.clear();
      track.stop();
      worker.terminate();
    },
  };
}
