import { clamp } from '#base/clamp.ts';

/** In pixels of an image. */
export interface CropArea {
  x: number;
  y: number;
  width: number;
  height: number;
}

/** The whole pixels of the image that a crop covers. */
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
