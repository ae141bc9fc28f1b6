/*
 * Keeps a chosen picture in the browser. `pick` stores the file and so hands it to the dialog, and
 * saving there turns the cropped picture into an object URL. The caller has to render `dialog`.
 */
import { useEffect, useState } from 'react';
import { AvatarCropDialog } from '#features/settings/AvatarCropDialog.tsx';
import { useTranslation } from '#i18n/texts.ts';
import { useToast } from '#ui/toast/useToast.ts';

/** Lets the visitor choose and crop a picture. The picture is not uploaded. */
export function useAvatarDemo() {
  const { t } = useTranslation();
  const showToast = useToast();
  const [file, setFile] = useState<File>();
  const [avatar, setAvatar] = useState<string>();
  // Releases the old object URL when another picture replaces it or the component is removed.
  // Otherwise the browser would keep the picture in memory.
  useEffect(() => (avatar ? () => URL.revokeObjectURL(avatar) : undefined), [avatar]);
  const close = () => setFile(undefined);
  const dialog = (
    <AvatarCropDialog
      file={file}
      saving={false}
      onCancel={close}
      onSave={(picture) => {
        setAvatar(URL.createObjectURL(picture));
        close();
      }}
      onProcessingError={() => showToast(t('settings.avatarProcessingFailed'), 'error')}
    />
  );
  return { avatar, pick: setFile, dialog };
}
