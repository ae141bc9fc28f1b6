import type { Size } from './picture.ts';

/**
 * The number of values for each pixel, by plane. The first plane of a frame holds the brightness. The others hold the
 * colours, with half the width and half the height. In NV12, one plane holds both colours of a pixel side by side.
 */
const valuesPerPixel: Partial<Record<VideoPixelFormat, readonly number[]>> = {
  I420: [1, 1, 1],
  NV12: [1, 2],
};

interface Plane extends PlaneLayout {
  pixelValues: number;
}

/**
 * Fills `shrunk` with the means of blocks of `factor` by `factor` pixels. `rowLength` is the number of values in a row of
 * `shrunk`. Calls no function for each pixel, because that takes more than twice as long.
 */
function shrinkPlane(
  pixels: Uint8Array,
  { offset, stride, pixelValues }: Plane,
  factor: number,
  shrunk: Uint8Array,
  rowLength: number,
): void {
  const blockArea = factor ** 2;
  const blockHeight = factor * stride;
  const blockWidth = factor * pixelValues;
  let written = 0;
  for (let row = offset; written < shrunk.length; row += blockHeight) {
    for (let column = 0; column < rowLength; column += 1) {
      // Which of the pixel's values is being shrunk.
      const value = column % pixelValues;
      const block = row + (column - value) * factor + value;
      let sum = 0;
      for (let line = block; line < block + blockHeight; line += stride)
        for (let pixel = line; pixel < line + blockWidth; pixel += pixelValues)
          sum += pixels[pixel]!;
      shrunk[written] = sum / blockArea;
      written += 1;
    }
  }
}

/** Returns `memory` if its length fits, so that it is reused for frames of the same size. */
const withLength = (bytes: number, memory: Uint8Array<ArrayBuffer>): Uint8Array<ArrayBuffer> =>
  memory.length === bytes ? memory : new Uint8Array(bytes);

/**
 * Returns a function that shrinks frames to about the size at which they are painted. Painting large frames is slow
 * without a graphics card.
 */
export function frameShrinker(): (frame: VideoFrame, target: Size) => Promise<VideoFrame> {
  let pixels = new Uint8Array();
  let shrunk = new Uint8Array();
  return async (frame, target) => {
    const { format, timestamp, colorSpace } = frame;
    const { width, height } = frame.visibleRect!;
    const planeValues = format && valuesPerPixel[format];
    const factor = Math.floor(Math.min(width / target.width, height / target.height));
    if (!planeValues || factor < 2) return frame;

    pixels = withLength(frame.allocationSize(), pixels);
    const layouts = await frame.copyTo(pixels);
    frame.close();
    const colorColumns = Math.floor(width / factor / 2);
    const colorRows = Math.floor(height / factor / 2);
    // Four pixels have four values for their brightness, and share two values for their colour.
    shrunk = withLength(6 * colorColumns * colorRows, shrunk);
    let written = 0;
    for (const [index, layout] of layouts.entries()) {
      const scale = index === 0 ? 2 : 1;
      const pixelValues = planeValues[index]!;
      const rowLength = scale * colorColumns * pixelValues;
      const end = written + rowLength * scale * colorRows;
      const plane = { ...layout, pixelValues };
      shrinkPlane(pixels, plane, factor, shrunk.subarray(written, end), rowLength);
      written = end;
    }
    const size = { codedWidth: 2 * colorColumns, codedHeight: 2 * colorRows };
    return new VideoFrame(shrunk, { format, ...size, timestamp, colorSpace });
  };
}
