/*
 * Shows the image cropper in a small frame with a slider for its zoom. Position and zoom are state
 * of the demo, so the cropper and the slider both read and write the same zoom.
 */
import { useState } from 'react';
import { lazyPart } from '#ui/page/lazyPart.tsx';
import { Range } from '#ui/common/Range.tsx';

/**
 * The dynamic import keeps the cropper out of the initial bundle. The loader returns the named
 * export ImageCropper rather than the whole module.
 */
const ImageCropper = lazyPart(
  'image-cropper',
  async () => (await import('#ui/image/ImageCropper.tsx')).ImageCropper,
);

export function CropperDemo() {
  const [crop, setCrop] = useState({ x: 0, y: 0 });
  // Starts at 1, the minimum of the slider, which goes up to 3 in steps of 0.1.
  const [zoom, setZoom] = useState(1);
  return (
    <div className="grid w-72 max-w-full gap-3">
      <div className="relative h-56 overflow-hidden rounded-lg">
        <ImageCropper
          image="/favicon.svg"
          label="示例图片"
          aspect={1}
          shape="round"
          crop={crop}
          zoom={zoom}
          onCropChange={setCrop}
          onZoomChange={setZoom}
          onCropComplete={() => {}}
        />
      </div>
      <Range
        min={1}
        max={3}
        step={0.1}
        value={zoom}
        aria-label="缩放"
        onChange={(event) => setZoom(event.target.valueAsNumber)}
      />
    </div>
  );
}
