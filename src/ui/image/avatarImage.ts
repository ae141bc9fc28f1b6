import { imageSize } from 'image-size';
import { nameWithoutExtension } from '#base/nameWithoutExtension.ts';
import { cropAreaToSource, type CropArea } from './cropAreaToSource.ts';
import { createCanvas, decodeImage, encodeCanvas, withObjectUrl } from './pictures.ts';

const mebibyte = 1024 * 1024;
const largestSource = 20 * mebibyte;
const largestAvatar = 2 * mebibyte;
const longestSourceSide = 32_768;
const mostSourcePixels = 64_000_000;
const longestSide = 2048;
const avatarSide = 512;

const extensions: Partial<Record<string, string>> = {
  'image/webp': 'webp',
  'image/jpeg': 'jpg',
  'image/png': 'png',
};

export class AvatarImageProcessingError extends Error {
  override name = 'AvatarImageProcessingError';

  constructor(
    message: string,
    readonly code: 'invalid_image' | 'too_many_pixels' = 'invalid_image',
  ) {
    super(message);
  }
}

/** Returns why a file can't be used as an avatar, judged only by its type and size. */
export function checkAvatarSource(file: File): 'unsupported' | 'too_large' | undefined {
  if (!file.type.startsWith('image/')) return 'unsupported';
  return file.size > largestSource ? 'too_large' : undefined;
}

/** Returns the file itself if the image is small enough to work with, or else a smaller copy. */
export const downscaleAvatarSource = (file: File): Promise<File> =>
  withPicture(file, async (image) =>
    Math.max(image.naturalWidth, image.naturalHeight) > longestSide ? redraw(file, image) : file,
  );

/** Returns a copy without metadata. Phones store in each picture where it was taken. */
export const redrawPicture = (file: File): Promise<File> =>
  withPicture(file, (image) => redraw(file, image));

async function withPicture(
  file: File,
  work: (image: HTMLImageElement) => Promise<File>,
): Promise<File> {
  const refusal = checkAvatarSource(file);
  if (refusal) throw new AvatarImageProcessingError(`Avatar source is ${refusal}`);
  // Check the size in the file's header first, so that the browser doesn't try to decode too many pixels.
  checkSize(await readSize(file));
  return withObjectUrl(file, async (url) => work(await decodeAvatar(url)));
}

async function redraw(file: File, image: HTMLImageElement): Promise<File> {
  const { naturalWidth: width, naturalHeight: height } = image;
  const scale = Math.min(1, longestSide / Math.max(width, height));
  const scaled = (side: number) => Math.max(1, Math.round(side * scale));
  const canvas = createCanvas(scaled(width), scaled(height));
  smoothContext(canvas).drawImage(image, 0, 0, canvas.width, canvas.height);
  const copy = await encode(canvas, 'image/webp', 0.9);
  return toFile(copy, file.name, file.lastModified);
}

/** Crops the image at a URL to an avatar. */
export async function cropAvatarImage(
  imageUrl: string,
  crop: CropArea,
  fileName: string,
): Promise<File> {
  const image = await decodeAvatar(imageUrl);
  const { x, y, width, height } = cropAreaToSource(crop, image.naturalWidth, image.naturalHeight);
  const canvas = createCanvas(avatarSide, avatarSide);
  const context = smoothContext(canvas);
  context.drawImage(image, x, y, width, height, 0, 0, avatarSide, avatarSide);

  let avatar = await encode(canvas, 'image/webp', 0.86);
  if (avatar.size > largestAvatar) {
    context.globalCompositeOperation = 'destination-over';
    context.fillStyle = 'white';
    context.fillRect(0, 0, avatarSide, avatarSide);
    avatar = await encode(canvas, 'image/jpeg', 0.82);
  }
  if (avatar.size > largestAvatar)
    throw new AvatarImageProcessingError('Processed avatar is too large');
  return toFile(avatar, fileName, Date.now());
}

/**
 * Returns the size of the largest image in the file. Some files contain several images, and the first may be a small
 * preview.
 */
async function readSize(file: File): Promise<{ width: number; height: number }> {
  try {
    const { images = [], ...first } = imageSize(new Uint8Array(await file.arrayBuffer()));
    return images.reduce(
      (largest, each) =>
        each.width * each.height > largest.width * largest.height ? each : largest,
      first,
    );
  } catch {
    throw new AvatarImageProcessingError('Unable to read the size of the avatar image');
  }
}

function checkSize({ width, height }: { width: number; height: number }): void {
  if (![width, height].every((side) => Number.isSafeInteger(side) && side >= 1)) {
    throw new AvatarImageProcessingError('Avatar image has no usable size');
  }
  if (Math.max(width, height) > longestSourceSide || width * height > mostSourcePixels) {
    throw new AvatarImageProcessingError('Avatar image has too many pixels', 'too_many_pixels');
  }
}

async function decodeAvatar(url: string): Promise<HTMLImageElement> {
  const image = await decodeImage(url).catch(() => {
    throw new AvatarImageProcessingError('Unable to decode avatar image');
  });
  checkSize({ width: image.naturalWidth, height: image.naturalHeight });
  return image;
}

function smoothContext(canvas: HTMLCanvasElement): CanvasRenderingContext2D {
  const context = canvas.getContext('2d');
  if (!context) throw new AvatarImageProcessingError('Canvas is unavailable');
  context.imageSmoothingQuality = 'high';
  return context;
}

/** Encodes the image in the given format. Browsers that don't support this format return a PNG. */
async function encode(canvas: HTMLCanvasElement, type: string, quality: number): Promise<Blob> {
  const picture = await encodeCanvas(canvas, type, quality);
  if (!picture) throw new AvatarImageProcessingError('Unable to encode avatar image');
  if (!extensions[picture.type]) {
    throw new AvatarImageProcessingError('Browser returned an unsupported avatar format');
  }
  return picture;
}

function toFile(picture: Blob, sourceName: string, lastModified: number): File {
  const name = nameWithoutExtension(sourceName).trim() || 'avatar';
  return new File([picture], `${name}.${extensions[picture.type]}`, {
    type: picture.type,
    lastModified,
  });
}
