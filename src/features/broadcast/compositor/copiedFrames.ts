/**
 * What a track shows, as copies. Each frame of a camera goes back at once: where one is still on its way while the camera
 * is turned off, browsers may give none the next time.
 */
export function copiedFrames(track: MediaStreamVideoTrack): ReadableStream<VideoFrame> {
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
