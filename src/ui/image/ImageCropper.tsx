import Cropper from 'react-easy-crop';
import type { CropArea } from './cropAreaToSource.ts';

interface Point {
  x: number;
  y: number;
}

interface ImageCropperProps {
  /** The URL of the image. */
  image: string;
  /** The accessible name of the image. */
  label: string;
  /** The width of the cropped area, divided by its height. */
  aspect: number;
  shape: 'rect' | 'round';
  crop: Point;
  zoom: number;
  maxZoom?: number;
  /** How fast the mouse wheel zooms. */
  zoomSpeed?: number;
  onCropChange: (crop: Point) => void;
  onZoomChange: (zoom: number) => void;
  onCropComplete: (areaInPixels: CropArea) => void;
  /** Called if the browser can't show the image. */
  onImageError?: () => void;
}

/** Shows an image that the user moves and zooms behind a frame to crop it. Fills the parent element. */
export const ImageCropper = ({
  label,
  shape,
  onCropComplete,
  onImageError,
  ...attributes
}: ImageCropperProps) => (
  <Cropper
    {...attributes}
    objectFit="cover"
    mediaProps={{ alt: label, onError: onImageError }}
    cropperProps={{ role: 'group', 'aria-label': label }}
    cropShape={shape}
    roundCropAreaPixels
    showGrid={shape === 'rect'}
    onCropComplete={(_, areaInPixels) => onCropComplete(areaInPixels)}
  />
);
