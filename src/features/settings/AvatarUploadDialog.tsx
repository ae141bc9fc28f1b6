import { useAuthStore } from '#features/account/session/authStore.ts';
import { useTranslation } from '#i18n/texts.ts';
import { useSaving } from '#ui/toast/useSaving.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { AvatarCropDialog } from './AvatarCropDialog.tsx';

interface AvatarUploadDialogProps {
  /** The picture that the user has chosen. The dialog is open while it is set. */
  file?: File;
  onClose: () => void;
  onSaved?: () => void;
}

/** Lets the user crop a picture, and saves it as their avatar. */
export function AvatarUploadDialog({ file, onClose, onSaved }: AvatarUploadDialogProps) {
  const { t } = useTranslation();
  const showToast = useToast();
  const { saving, save } = useSaving();

  async function upload(avatar: File): Promise<void> {
    if (!(await save(() => useAuthStore.getState().updateAvatar(avatar)))) return;
    onClose();
    onSaved?.();
  }

  return (
    <AvatarCropDialog
      file={file}
      saving={saving}
      onCancel={onClose}
      onSave={upload}
      onProcessingError={({ code }) =>
        showToast(
          t(
            code === 'too_many_pixels'
              ? 'settings.avatarPixelsTooLarge'
              : 'settings.avatarProcessingFailed',
          ),
          'error',
        )
      }
    />
  );
}
