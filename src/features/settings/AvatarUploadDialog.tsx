import { useState } from 'react';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { useTranslation } from '#texts/texts.ts';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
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
  const reportFailure = useErrorToast();
  const [saving, setSaving] = useState(false);

  async function save(avatar: File): Promise<void> {
    setSaving(true);
    try {
      await useAuthStore.getState().updateAvatar(avatar);
      onClose();
      onSaved?.();
    } catch (failure) {
      reportFailure(failure);
    } finally {
      setSaving(false);
    }
  }

  return (
    <AvatarCropDialog
      file={file}
      saving={saving}
      onCancel={onClose}
      onSave={save}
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
