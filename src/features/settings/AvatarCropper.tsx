/*
 * Lets the user move and zoom a picture behind a round frame, then passes the chosen part on as a
 * new file. The picture is first prepared as a URL for the cropper, which reports its position,
 * zoom and resulting area, and `save` needs both the URL and the area. If the picture can't be
 * prepared or shown, the error is reported and the dialog cancelled. If only the cropping fails,
 * the dialog stays open for another attempt.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { clamp } from '#base/clamp.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { Spinner } from '#ui/base/Spinner.tsx';
import { Range } from '#ui/common/Range.tsx';
import { ZoomInIcon, ZoomOutIcon } from '#ui/icons/icons.ts';
import { AvatarImageProcessingError, cropAvatarImage } from '#ui/image/avatarImage.ts';
import type { CropArea } from '#ui/image/cropAreaToSource.ts';
import { ImageCropper } from '#ui/image/ImageCropper.tsx';
import { usePreparedPicture } from '#ui/image/usePreparedPicture.ts';
import { SheetActions } from '#ui/sheet/SheetActions.tsx';

const minZoom = 1;
const maxZoom = 4;

interface AvatarCropperProps {
  file: File;
  /** Whether the avatar is being cropped or saved. */
  busy: boolean;
  setCropping: (cropping: boolean) => void;
  onCancel: () => void;
  onSave: (avatar: File) => unknown;
  onProcessingError: (failure: AvatarImageProcessingError) => void;
}

/**
 * Keeps an error that is already of the right type, so that its code still tells the caller the
 * cause. Anything else, including undefined, becomes a new error with the given message.
 */
const asAvatarError = (failure: unknown, message: string): AvatarImageProcessingError =>
  failure instanceof AvatarImageProcessingError ? failure : new AvatarImageProcessingError(message);

export function AvatarCropper({
  file,
  busy,
  setCropping,
  onCancel,
  onSave,
  onProcessingError,
}: AvatarCropperProps) {
  const { t } = useTranslation();
  const { url: image, failure } = usePreparedPicture(file);
  const [crop, setCrop] = useState({ x: 0, y: 0 });
  const [zoom, setZoom] = useState(minZoom);
  // Undefined until the cropper first reports an area. Until then, confirming is disabled.
  const [area, setArea] = useState<CropArea>();

  const giveUp = (message: string, failure?: unknown) => {
    onProcessingError(asAvatarError(failure, message));
    onCancel();
  };
  // As an effect event, this calls the latest callbacks without being a dependency of the effect.
  // New callbacks from the parent therefore don't report the same failure again.
  const refuse = useEffectEvent((reason: unknown) =>
    giveUp('Unable to prepare avatar image', reason),
  );
  useEffect(() => {
    if (failure !== undefined) refuse(failure);
  }, [failure]);

  async function save(): Promise<void> {
    if (!image || !area || busy) return;
    setCropping(true);
    try {
      // The catch covers only the cropping. It leaves `avatar` undefined, so nothing is saved, and
      // a failure in `onSave` isn't reported as an image error.
      const avatar = await cropAvatarImage(image, area, file.name).catch((failure: unknown) =>
        onProcessingError(asAvatarError(failure, 'Unable to process avatar image')),
      );
      if (avatar) await onSave(avatar);
    } finally {
      // Runs only after `onSave` has settled, and also if it rejects, so the dialog is busy
      // throughout but doesn't stay locked.
      setCropping(false);
    }
  }

  // Round to hundredths. Otherwise, rounding errors would keep the user from reaching the smallest zoom.
  const zoomBy = (step: number) =>
    setZoom(clamp(Math.round((zoom + step) * 100) / 100, minZoom, maxZoom));
  const isDisabled = busy || !image;

  return (
    <div className="grid gap-4">
      <div className="relative grid aspect-square place-items-center overflow-hidden rounded-lg bg-surface">
        {image ? (
          <ImageCropper
            image={image}
            label={t('settings.cropAvatarPreview')}
            aspect={1}
            shape="round"
            crop={crop}
            zoom={zoom}
            maxZoom={maxZoom}
            zoomSpeed={0.25}
            onCropChange={setCrop}
            onZoomChange={setZoom}
            onCropComplete={setArea}
            onImageError={() => giveUp('Unable to preview avatar image')}
          />
        ) : (
          <Spinner size={24} />
        )}
      </div>
      <div className="flex items-center gap-2">
        <Button
          variant="ghost"
          size="icon-sm"
          aria-label={t('settings.zoomOut')}
          disabled={isDisabled || zoom <= minZoom}
          onClick={() => zoomBy(-0.1)}
        >
          <ZoomOutIcon size={16} />
        </Button>
        <Range
          min={minZoom}
          max={maxZoom}
          step={0.01}
          value={zoom}
          aria-label={t('settings.avatarZoom')}
          disabled={isDisabled}
          onChange={(event) => setZoom(event.target.valueAsNumber)}
        />
        <Button
          variant="ghost"
          size="icon-sm"
          aria-label={t('settings.zoomIn')}
          disabled={isDisabled || zoom >= maxZoom}
          onClick={() => zoomBy(0.1)}
        >
          <ZoomInIcon size={16} />
        </Button>
      </div>
      <SheetActions busy={busy} disabled={!image || !area} onCancel={onCancel} onConfirm={save} />
    </div>
  );
}
