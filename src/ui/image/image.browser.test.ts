/*
 * Exercises the avatar and PNG conversions with real decoding, canvases and encoding. `picture`
 * encodes a canvas where a test needs an image that decodes, while `pngHeader` and `avifHeader`
 * write only enough bytes to state a size. This lets the tests claim huge dimensions without
 * allocating the pixels.
 */
import { expect, test } from 'vitest';
import { checkAvatarSource, cropAvatarImage, downscaleAvatarSource } from './avatarImage.ts';
import { createCanvas, decodeImage, encodeCanvas, withObjectUrl } from './pictures.ts';
import { toPng } from './toPng.ts';

async function picture(
  width: number,
  height: number,
  type: string,
  draw: (context: CanvasRenderingContext2D) => void = () => {},
): Promise<Blob> {
  const canvas = createCanvas(width, height);
  draw(canvas.getContext('2d')!);
  return (await encodeCanvas(canvas, type))!;
}

const sizeOf = (file: Blob) =>
  withObjectUrl(file, async (url) => {
    const { naturalWidth, naturalHeight } = await decodeImage(url);
    return [naturalWidth, naturalHeight];
  });

// The limit itself is still accepted: exactly 20 MiB passes, and one more byte is refused.
test.each([
  ['text/plain', 10, 'unsupported'],
  ['image/png', 20 * 1024 * 1024 + 1, 'too_large'],
  ['image/png', 20 * 1024 * 1024, undefined],
])(
  'checks an avatar of type %s with %d bytes and returns the reason for a refusal: %s',
  (type, size, refusal) => {
    expect(checkAvatarSource(new File([new Uint8Array(size)], 'x', { type }))).toBe(refusal);
  },
);

test('scales a large image down, and returns a small image unchanged', async () => {
  const small = new File([await picture(1200, 800, 'image/jpeg')], 'me.jpg', {
    type: 'image/jpeg',
  });
  // `toBe` compares identity, so a copy with equal content would fail here.
  expect(await downscaleAvatarSource(small)).toBe(small);

  // The longer side of 4096 is halved to 2048, and the same scale turns 1024 into 512.
  const png = await picture(4096, 1024, 'image/png');
  const large = new File([png], 'me.photo.png', { type: 'image/png', lastModified: 5 });
  const copy = await downscaleAvatarSource(large);
  expect(copy).toMatchObject({ name: 'me.photo.webp', type: 'image/webp', lastModified: 5 });
  expect(await sizeOf(copy)).toEqual([2048, 512]);
});

/** Returns the header of a PNG file with this size, without any image data. */
function pngHeader(width: number, height: number): File {
  // The six words fill the first 24 bytes in big-endian order, with the width at byte 16 and the
  // height at byte 20. The other nine bytes stay zero.
  const bytes = new DataView(new ArrayBuffer(33));
  [0x89504e47, 0x0d0a1a0a, 13, 0x49484452, width, height].forEach((word, index) =>
    bytes.setUint32(index * 4, word),
  );
  return new File([bytes], 'x.png', { type: 'image/png' });
}

/** Returns a "box", the unit of which AVIF files consist. */
function box(type: string, ...content: number[][]): number[] {
  const inside = content.flat();
  // The size counts itself and the type, four bytes each. Only its lower two bytes are written, so
  // a box must stay below 65,536 bytes.
  const size = 8 + inside.length;
  return [0, 0, size >> 8, size & 255, ...new TextEncoder().encode(type), ...inside];
}
/**
 * A big-endian number of four bytes, for values up to 65,535: 40,000 becomes 0, 0, 156, 64.
 */
const int = (value: number) => [0, 0, value >> 8, value & 255];

/** Returns the header of an AVIF file with images of these sizes, without any image data. */
function avifHeader(...sizes: [width: number, height: number][]): File {
  const brand = [...new TextEncoder().encode('avif')];
  const properties = sizes.map(([width, height]) => box('ispe', int(0), int(width), int(height)));
  const meta = box('meta', int(0), box('iprp', box('ipco', ...properties)));
  const bytes = new Uint8Array([...box('ftyp', brand, int(0)), ...meta]);
  return new File([bytes], 'x.avif', { type: 'image/avif' });
}

// Each size breaks one limit at a time: 40,000 × 10 is few pixels but too long a side, while 8001
// × 8001 has permitted sides but 64,016,001 pixels. The header of 10 × 10 passes the size check
// and fails only when decoded.
test.each([
  ['too large behind a small one', avifHeader([512, 512], [40_000, 10]), 'too_many_pixels'],
  ['too long', pngHeader(40_000, 10), 'too_many_pixels'],
  ['too large', pngHeader(8001, 8001), 'too_many_pixels'],
  ['without a size', pngHeader(0, 10), 'invalid_image'],
  ['cut short', pngHeader(10, 10), 'invalid_image'],
  ['no picture', new File(['hello'], 'x.png', { type: 'image/png' }), 'invalid_image'],
])('rejects an image that is %s', async (_, file, code) => {
  await expect(downscaleAvatarSource(file)).rejects.toMatchObject({
    name: 'AvatarImageProcessingError',
    code,
  });
});

test('crops the avatar to the chosen area', async () => {
  const halves = await picture(300, 150, 'image/png', (context) => {
    context.fillStyle = 'rgb(255 0 0)';
    context.fillRect(0, 0, 150, 150);
    context.fillStyle = 'rgb(0 0 255)';
    context.fillRect(150, 0, 150, 150);
  });
  const rightHalf = { x: 150, y: 0, width: 150, height: 150 };
  // Nothing but a space is left of this name without its extension, so the fallback name is used.
  const avatar = await withObjectUrl(halves, (url) => cropAvatarImage(url, rightHalf, ' .png'));
  expect(avatar).toMatchObject({ name: 'avatar.webp', type: 'image/webp' });
  expect(await sizeOf(avatar)).toEqual([512, 512]);

  const context = createCanvas(512, 512).getContext('2d')!;
  context.drawImage(await createImageBitmap(avatar), 0, 0);
  // This pixel near the left edge is blue only if the crop began at the middle of the source. The
  // tolerances allow for lossy encoding.
  const [red, , blue] = context.getImageData(5, 256, 1, 1).data;
  expect(red).toBeLessThan(20);
  expect(blue).toBeGreaterThan(230);
});

test('converts an image to a PNG of the given size, and returns a PNG unchanged', async () => {
  // Only the width is given, so the height stays at 30 and the proportions change.
  const png = await toPng(await picture(40, 30, 'image/jpeg'), 80);
  expect(png.type).toBe('image/png');
  expect(await sizeOf(png)).toEqual([80, 30]);
  expect(await toPng(png, 10, 10)).toBe(png);
});
