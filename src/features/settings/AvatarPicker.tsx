/*
 * Makes the picture a button that clicks a hidden file input, which opens the browser's file
 * dialog. The chosen file is checked first: a refusal is shown as a toast, and only an accepted
 * file reaches `onPick`. What happens to the file is up to the caller.
 */
import { type ChangeEvent, useRef } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { CameraIcon } from '#ui/icons/icons.ts';
import { checkAvatarSource } from '#ui/image/avatarImage.ts';
import { Avatar } from '#ui/status/Avatar.tsx';
import { useToast } from '#ui/toast/useToast.ts';

interface AvatarPickerProps {
  label: string;
  name: string;
  src?: string;
  size: number;
  onPick: (picture: File) => void;
}

/** Shows a person's picture. A click lets the user choose another one. */
export function AvatarPicker({ label, name, src, size, onPick }: AvatarPickerProps) {
  const { t } = useTranslation();
  const showToast = useToast();
  const input = useRef<HTMLInputElement>(null);

  function pick({ target }: ChangeEvent<HTMLInputElement>): void {
    // Read before the input is cleared, because clearing it also empties its list of files.
    const picked = target.files?.[0];
    // Without this, choosing the same file again would fire no `change` event.
    target.value = '';
    if (!picked) return;
    // The input's `accept` is only a hint to the file dialog, so files of other types can still
    // arrive here.
    const refusal = checkAvatarSource(picked);
    if (refusal === 'too_large') showToast(t('settings.avatarTooLarge'), 'error');
    else if (refusal) showToast(t('settings.avatarUnsupported'), 'error');
    else onPick(picked);
  }

  return (
    <>
      <IconButton
        aria-label={label}
        className="relative shrink-0 rounded-full"
        onClick={() => input.current!.click()}
      >
        <Avatar name={name} src={src} size={size} />
        <span className="absolute -right-0.5 -bottom-0.5 grid size-2/5 max-h-8 max-w-8 place-items-center rounded-full border-2 border-panel bg-surface text-muted">
          <CameraIcon className="size-3/5" />
        </span>
      </IconButton>
      <input ref={input} type="file" accept="image/*" hidden onChange={pick} />
    </>
  );
}
