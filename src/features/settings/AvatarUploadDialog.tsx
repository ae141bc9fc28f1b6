import { useAuthStore } from '#features/account/session/authStore.ts';
import { useTranslation } from '#i18n/texts.ts';
import { useSaving } from '#ui/toast/useSaving.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { AvatarCropDialog } from './AvatarCropDialog.tsx';

interface AvatarUploadDialogProps {
  /** The picked picture; the dialog is open while there is one. */
  file?: File;
  onClose: () => void;
  onSaved?: () => void;
}

/** Makes a part of the picked picture the user's avatar. */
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
