import { useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import type { AvatarImageProcessingError } from '#ui/image/avatarImage.ts';
import { AvatarCropper } from './AvatarCropper.tsx';

interface AvatarCropDialogProps {
  /** The picked picture; the dialog is open while there is one. */
  file?: File;
  saving: boolean;
  onCancel: () => void;
  onSave: (avatar: File) => unknown;
  onProcessingError: (failure: AvatarImageProcessingError) => void;
}

/** Lets the user choose the part of a picture that becomes the avatar. */
export function AvatarCropDialog({ file, saving, ...handlers }: AvatarCropDialogProps) {
  const { t } = useTranslation();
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
