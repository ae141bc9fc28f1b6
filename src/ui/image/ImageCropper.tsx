import Cropper from 'react-easy-crop';
import type { CropArea } from './cropAreaToSource.ts';

interface Point {
  x: number;
  y: number;
}

interface ImageCropperProps {
  /** The address of the picture. */
  image: string;
  /** Width to height of what is cut out. */
  aspect: number;
  shape: 'rect' | 'round';
  crop: Point;
  zoom: number;
  onCropChange: (crop: Point) => void;
  onZoomChange: (zoom: number) => void;
  onCropComplete: (areaInPixels: CropArea) => void;
}

/** Fills the element around it with a picture that the user moves and zooms under a frame. */
export const ImageCropper = ({ shape, onCropComplete, ...attributes }: ImageCropperProps) => (
  <Cropper
    {...attributes}
    cropShape={shape}
    showGrid={shape === 'rect'}
    onCropComplete={(_, areaInPixels) => onCropComplete(areaInPixels)}
  />
);
