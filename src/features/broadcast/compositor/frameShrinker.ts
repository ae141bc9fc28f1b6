import type { Size } from './picture.ts';

/** Number of values for each pixel, by plane. The first plane holds the brightness, the others hold the colours. */
const pixelValues: Partial<Record<VideoPixelFormat, readonly number[]>> = {
  I420: [1, 1, 1],
  NV12: [1, 2],
};

interface Plane extends PlaneLayout {
  pixels: Uint8Array;
  /** Number of values for each pixel. */
  step: number;
}

/** Returns the mean of `factor` by `factor` pixels, beginning at an index of the plane. */
function meanOf({ pixels, stride, step }: Plane, start: number, factor: number): number {
  let sum = 0;
  for (let y = 0; y < factor; y += 1)
    for (let x = 0; x < factor; x += 1) sum += pixels[start + y * stride + x * step]!;
  return sum / factor ** 2;
}

/** Returns `known` if its length fits, so that memory is reused for frames of the same size. */
const memoryOf = (bytes: number, known: Uint8Array<ArrayBuffer>): Uint8Array<ArrayBuffer> =>
  known.length === bytes ? known : new Uint8Array(bytes);

/**
 * Returns a function that shrinks frames to about the size at which they are painted. Painting large frames is slow
 * without a graphics card.
 */
export function frameShrinker(): (frame: VideoFrame, place: Size) => Promise<VideoFrame> {
  let pixels = new Uint8Array();
  let shrunk = new Uint8Array();
  return async (frame, place) => {
    const { format, timestamp, colorSpace } = frame;
    const { width, height } = frame.visibleRect!;
    const values = format && pixelValues[format];
    const factor = Math.floor(Math.min(width / place.width, height / place.height));
    if (!values || factor < 2) return frame;

    pixels = memoryOf(frame.allocationSize(), pixels);
    const layouts = await frame.copyTo(pixels);
    frame.close();
    const columns = Math.floor(width / factor / 2);
    const rows = Math.floor(height / factor / 2);
    shrunk = memoryOf(6 * columns * rows, shrunk);
    let written = 0;
    for (const [index, layout] of layouts.entries()) {
      const plane = { ...layout, pixels, step: values[index]! };
      const share = index === 0 ? 2 : 1;
      for (let row = 0; row < rows * share; row += 1) {
        for (let column = 0; column < columns * share * plane.step; column += 1) {
          const value = column % plane.step;
          const start = plane.offset + row * factor * plane.stride + (column - value) * factor;
          shrunk[written] = meanOf(plane, start + value, factor);
          written += 1;
        }
      }
    }
    const size = { codedWidth: 2 * columns, codedHeight: 2 * rows };
    return new VideoFrame(shrunk, { format, ...size, timestamp, colorSpace });
  };
}
