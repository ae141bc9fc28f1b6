/**
 * Returns copies of a camera's frames, and closes the originals at once. With an open frame, some browsers deliver no
 * picture when the camera is turned on again.
 */
export function copiedFrames(track: MediaStreamVideoTrack): ReadableStream<VideoFrame> {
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
