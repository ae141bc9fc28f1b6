/*
 * Shows the avatar cropper in a sheet for as long as a picture is set. Cropping and the caller's
 * saving together count as busy.
 */
import { useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import type { AvatarImageProcessingError } from '#ui/image/avatarImage.ts';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { AvatarCropper } from './AvatarCropper.tsx';

interface AvatarCropDialogProps {
  /** The picture that the user has chosen. The dialog is open while it is set. */
  file?: File;
  saving: boolean;
  onCancel: () => void;
  onSave: (avatar: File) => unknown;
  onProcessingError: (failure: AvatarImageProcessingError) => void;
}

export function AvatarCropDialog({ file, saving, ...handlers }: AvatarCropDialogProps) {
  const { t } = useTranslation();
  // Kept here rather than in the cropper, because the sheet needs it too: while busy, it ignores
  // requests to close.
  const [cropping, setCropping] = useState(false);
  const busy = cropping || saving;
  return (
    <FloatingSheet
      open={file !== undefined}
      onClose={() => !busy && handlers.onCancel()}
      title={t('settings.cropAvatar')}
      className="vl-sheet--fit"
    >
      {file && <AvatarCropper {...handlers} {...{ file, busy, setCropping }} />}
    </FloatingSheet>
  );
}
