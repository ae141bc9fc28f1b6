import type { Size } from './picture.ts';

/** Number of values for each pixel, by plane. The first plane holds the brightness, the others hold the colours. */
const pixelValues: Partial<Record<VideoPixelFormat, readonly number[]>> = {
  I420: [1, 1, 1],
  NV12: [1, 2],
};

interface Plane extends PlaneLayout {
  /** Number of values for each pixel. */
  step: number;
}

/**
 * Fills `shrunk` with the means of `factor` by `factor` pixels of a plane. Calls no function for each pixel, because
 * that takes more than twice as long.
 */
function shrinkPlane(
  pixels: Uint8Array,
  { offset, stride, step }: Plane,
  factor: number,
  shrunk: Uint8Array,
  rowLength: number,
): void {
  const area = factor ** 2;
  let written = 0;
  for (let row = offset; written < shrunk.length; row += factor * stride) {
    for (let column = 0; column < rowLength; column += 1) {
      const value = column % step;
      const start = row + (column - value) * factor + value;
      let sum = 0;
      for (let line = start; line < start + factor * stride; line += stride)
        for (let pixel = line; pixel < line + factor * step; pixel += step) sum += pixels[pixel]!;
      shrunk[written] = sum / area;
      written += 1;
    }
  }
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
      const share = index === 0 ? 2 : 1;
      const step = values[index]!;
      const rowLength = columns * share * step;
      const end = written + rowLength * rows * share;
      const part = shrunk.subarray(written, end);
      shrinkPlane(pixels, { ...layout, step }, factor, part, rowLength);
      written = end;
    }
    const size = { codedWidth: 2 * columns, codedHeight: 2 * rows };
    return new VideoFrame(shrunk, { format, ...size, timestamp, colorSpace });
  };
}
