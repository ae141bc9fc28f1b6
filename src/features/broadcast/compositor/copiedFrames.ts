/**
 * What a track shows, as copies. Each frame of a camera goes back at once: where one is still on its way while the camera
 * is turned off, browsers may give none the next time.
 */
export function copiedFrames(track: MediaStreamVideoTrack): ReadableStream<VideoFrame> {
  let pixels = new Uint8Array();
  const copies = new TransformStream<VideoFrame, VideoFrame>({
    async transform(frame, output) {
      const { format, timestamp, colorSpace } = frame;
      // Only a graphics card can read it.
      if (!format) return output.enqueue(frame);
      const { width, height } = frame.visibleRect!;
      const bytes = frame.allocationSize();
      if (pixels.length !== bytes) pixels = new Uint8Array(bytes);
      const layout = await frame.copyTo(pixels);
      frame.close();
      const size = { codedWidth: width, codedHeight: height };
      output.enqueue(new VideoFrame(pixels, { format, ...size, layout, timestamp, colorSpace }));
    },
  });
  const { readable } = new MediaStreamTrackProcessor({ track });
  readable.pipeTo(copies.writable).catch(() => {});
  return copies.readable;
}
