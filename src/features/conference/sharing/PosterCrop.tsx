/*
 * Lets the organizer move and zoom a picture behind a 16:9 frame, and cuts out the visible area on
 * saving. The picture is first prepared for display, then the cropper reports the chosen area, and
 * on confirmation that area is drawn on a canvas and handed to `onSave` as a PNG file. Saving
 * stays disabled until both the picture and an area exist.
 */
import { useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { Spinner } from '#ui/base/Spinner.tsx';
import { useOneAtATime } from '#ui/base/useOneAtATime.ts';
import { Range } from '#ui/common/Range.tsx';
import { type CropArea, cropAreaToSource } from '#ui/image/cropAreaToSource.ts';
import { ImageCropper } from '#ui/image/ImageCropper.tsx';
import { createCanvas } from '#ui/image/pictures.ts';
import { usePreparedPicture } from '#ui/image/usePreparedPicture.ts';
import { SheetActions } from '#ui/sheet/SheetActions.tsx';
import { ErrorNotice } from '#ui/status/ErrorNotice.tsx';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { contextOf, loadPosterImage, toPngBlob } from './posterCanvas.ts';

/** Cuts an area out of a picture, and returns it in the size of a poster's background. */
async function cropPosterImage(imageUrl: string, crop: CropArea): Promise<File> {
  const image = await loadPosterImage(imageUrl);
  // Convert the area to the picture's own pixels, because drawImage reads from the picture at its
  // natural size.
  const { x, y, width, height } = cropAreaToSource(crop, image.naturalWidth, image.naturalHeight);
  // This has the same 16:9 shape as the cropper's frame, so the area is scaled without distortion.
  // An area of 800 by 450 pixels, for example, is doubled in both directions.
  const canvas = createCanvas(1600, 900);
  const context = contextOf(canvas);
  // The area rarely has exactly the size of the canvas, so the drawing usually has to scale it.
  context.imageSmoothingQuality = 'high';
  context.drawImage(image, x, y, width, height, 0, 0, canvas.width, canvas.height);
  return new File([await toPngBlob(canvas)], 'conference-poster.png', { type: 'image/png' });
}

interface PosterCropProps {
  file: File;
  saving: boolean;
  onCancel: () => void;
  onSave: (picture: File) => Promise<unknown>;
}

/** Lets the organizer choose which part of a picture becomes the background of the poster. */
export function PosterCrop({ file, saving, onCancel, onSave }: PosterCropProps) {
  const { t } = useTranslation();
  const report = useErrorToast();
  const { url, failure } = usePreparedPicture(file);
  // Set when the cropper can't display the picture, even though preparing it gave an address.
  const [isUnseen, setUnseen] = useState(false);
  // Either failure replaces the cropper with an error and blocks saving. The organizer can then
  // only cancel and pick another file.
  const failed = isUnseen || failure !== undefined;
  const [crop, setCrop] = useState({ x: 0, y: 0 });
  // Shared by the cropper and the slider, so that each follows the other. Both must keep the same
  // upper limit, which is 4.
  const [zoom, setZoom] = useState(1);
  // Undefined until the cropper has reported an area for the first time.
  const [area, setArea] = useState<CropArea>();
  const [cropping, run] = useOneAtATime();
  // `cropping` already holds while the picture is being drawn, before the parent has begun to
  // save.
  const busy = cropping || saving;

  const save = () =>
    run(async () => {
      try {
        // Both values exist here, because the confirm button is disabled without them.
        await onSave(await cropPosterImage(url!, area!));
      } catch (failure) {
        // Covers failures before the upload too, such as loading or encoding the picture. The crop
        // view stays open with the chosen area.
        report(failure, { message: t('conference.sharing.saveFailed') });
      }
    });

  return (
    <div className="grid gap-4">
      <div>
        <h3 className="font-semibold">{t('conference.sharing.cropTitle')}</h3>
        <p className="text-sm text-muted">{t('conference.sharing.cropHint')}</p>
      </div>
      {failed ? (
        <ErrorNotice message={t('conference.sharing.invalidImage')} />
      ) : (
        <div className="relative grid aspect-video place-items-center overflow-hidden rounded-lg bg-surface">
          {url ? (
            <ImageCropper
              image={url}
              label={t('conference.sharing.cropTitle')}
              aspect={16 / 9}
              shape="rect"
              crop={crop}
              zoom={zoom}
              maxZoom={4}
              onCropChange={setCrop}
              onZoomChange={setZoom}
              onCropComplete={setArea}
              onImageError={() => setUnseen(true)}
            />
          ) : (
            <Spinner size={24} />
          )}
        </div>
      )}
      <Range
        min={1}
        max={4}
        step={0.01}
        value={zoom}
        aria-label={t('conference.sharing.zoom')}
        disabled={busy}
        onChange={(event) => setZoom(event.target.valueAsNumber)}
      />
      <SheetActions
        busy={busy}
        disabled={!url || !area || failed}
        onCancel={onCancel}
        onConfirm={() => void save()}
      >
        {t('conference.sharing.savePoster')}
      </SheetActions>
    </div>
  );
}
