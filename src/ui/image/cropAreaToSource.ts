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
  const clamp = (value: number, low: number, high: number) =>
    Math.min(Math.max(Math.round(value), low), high);
  const x = clamp(crop.x, 0, imageWidth - 1);
  const y = clamp(crop.y, 0, imageHeight - 1);
  return {
    x,
    y,
    width: clamp(crop.width, 1, imageWidth - x),
    height: clamp(crop.height, 1, imageHeight - y),
  };
}
