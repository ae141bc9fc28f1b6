import Cropper from 'react-easy-crop';
import type { CropArea } from './cropAreaToSource.ts';

interface Point {
  x: number;
  y: number;
}

interface ImageCropperProps {
  /** The address of the picture. */
  image: string;
  /** Says what the picture is for. */
  label: string;
  /** Width to height of what is cut out. */
  aspect: number;
  shape: 'rect' | 'round';
  crop: Point;
  zoom: number;
  maxZoom?: number;
  /** How fast a wheel zooms. */
  zoomSpeed?: number;
  onCropChange: (crop: Point) => void;
  onZoomChange: (zoom: number) => void;
  onCropComplete: (areaInPixels: CropArea) => void;
  /** The browser cannot show the picture. */
  onImageError?: () => void;
}

/** Fills the element around it with a picture that the user moves and zooms under a frame. */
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
