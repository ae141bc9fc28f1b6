import { clamp } from '#base/clamp.ts';

/** An area of an image, in pixels. */
export interface CropArea {
  x: number;
  y: number;
  width: number;
  height: number;
}

/** Rounds a crop to whole pixels inside the image. */
export function cropAreaToSource(
  crop: CropArea,
  imageWidth: number,
  imageHeight: number,
): CropArea {
  const x = clamp(Math.round(crop.x), 0, imageWidth - 1);
  const y = clamp(Math.round(crop.y), 0, imageHeight - 1);
  return {
    x,
    y,
    width: clamp(Math.round(crop.width), 1, imageWidth - x),
    height: clamp(Math.round(crop.height), 1, imageHeight - y),
  };
}
