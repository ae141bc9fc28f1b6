/*
 * Lets the user replace their picture in three stages: pick a file, crop it, save the result. The
 * button opens a hidden file input, `pick` checks the choice and puts it into `file`, and the crop
 * dialog works from that file and hands its result to `save`. Cancelling or a successful save
 * clears `file`, while a failure leaves it in place. Problems at each stage are reported as
 * toasts.
 */
import { type ChangeEvent, useRef, useState } from 'react';
import { useAuthStore } from '#transport/session/authStore.ts';
import { getUserDisplayNameOrUsername } from '#transport/session/displayName.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { useTranslation } from '#ui/i18n/texts.ts';
import { CameraIcon } from '#ui/icons/icons.ts';
import { checkAvatarSource } from '#ui/image/avatarImage.ts';
import { Avatar } from '#ui/status/Avatar.tsx';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { AvatarCropDialog } from '../AvatarCropDialog.tsx';

/** The user's picture, a press on which chooses another one. */
export function OwnAvatar() {
  const { t } = useTranslation();
  const showToast = useToast();
  const reportFailure = useErrorToast();
  const user = useAuthStore((session) => session.user);
  const picker = useRef<HTMLInputElement>(null);
  // The picture being cropped, or undefined when there is none.
  const [file, setFile] = useState<File>();
  const [saving, setSaving] = useState(false);

  function pick({ target }: ChangeEvent<HTMLInputElement>): void {
    // Must be read before the input is emptied, because that clears its list of files. The `File`
    // itself stays usable.
    const picked = target.files?.[0];
    // Else the same picture could not be picked again.
    target.value = '';
    if (!picked) return;
    // A falsy result means the picture is accepted. Any refusal other than 'too_large' is reported
    // as unsupported.
    const refusal = checkAvatarSource(picked);
    if (refusal === 'too_large') showToast(t('settings.avatarTooLarge'), 'error');
    else if (refusal) showToast(t('settings.avatarUnsupported'), 'error');
    else setFile(picked);
  }

  // Receives the cropped picture, not the picked file. `saving` blocks the button and is passed to
  // the dialog for the whole upload.
  async function save(avatar: File): Promise<void> {
    setSaving(true);
    try {
      await useAuthStore.getState().updateAvatar(avatar);
      // Runs only after the upload has succeeded. If it fails, the file is kept, so the user can
      // try again without picking it anew.
      setFile(undefined);
      showToast(t('common.saved'), 'success');
    } catch (failure) {
      reportFailure(failure);
    } finally {
      // Runs after success and failure alike; otherwise the button would stay disabled after an
      // error.
      setSaving(false);
    }
  }

  // The input is always rendered, so `picker.current` is set by the time the button can be
  // pressed.
  return (
    <>
      <IconButton
        aria-label={t('settings.changeAvatar')}
        disabled={saving}
        className="relative shrink-0 rounded-full"
        onClick={() => picker.current!.click()}
      >
        <Avatar name={getUserDisplayNameOrUsername(user)} src={user?.avatar_url} size={56} />
        <span className="absolute -right-0.5 -bottom-0.5 grid size-6 place-items-center rounded-full border-2 border-panel bg-surface text-muted">
          <CameraIcon size={13} />
        </span>
      </IconButton>
      <input ref={picker} type="file" accept="image/*" hidden onChange={pick} />
      <AvatarCropDialog
        file={file}
        saving={saving}
        onCancel={() => setFile(undefined)}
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
    </>
  );
}
