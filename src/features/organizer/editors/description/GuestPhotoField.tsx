import { ConferenceParticipantAvatar } from '#features/conference/frame/ConferenceParticipant.tsx';
import { useTranslation } from '#i18n/texts.ts';
import { TextField } from '#ui/form/TextField.tsx';
import { PictureUploadButtons } from '../PictureUploadButtons.tsx';
import { usePictureUpload } from '../usePictureUpload.ts';

interface GuestPhotoFieldProps {
  name: string;
  /** The URL of the photo. */
  value: string;
  onChange: (address: string) => void;
}

const texts = {
  name: 'conference.editor.avatar',
  upload: 'conference.editor.uploadAvatar',
  remove: 'conference.editor.removeAvatar',
} as const;

/** Returns the address if it begins like a URL or a path, otherwise undefined. */
export const pictureAddress = (address: string): string | undefined =>
  /^(https?:\/\/|\/)/i.test(address) ? address : undefined;

/** Edits the photo of a guest. The user can upload a photo, enter a URL, or remove the photo. */
export function GuestPhotoField({ name, value, onChange }: GuestPhotoFieldProps) {
  const { t } = useTranslation();
  const picture = usePictureUpload(onChange);
  return (
    <div className="grid gap-2">
      <div className="flex flex-wrap items-center gap-2">
        <ConferenceParticipantAvatar
          participant={{ name, avatar_url: pictureAddress(value) }}
          size={48}
        />
        <PictureUploadButtons picture={picture} value={value} texts={texts} />
      </div>
      {picture.isRefused && (
        <p className="vl-field-error">{t('conference.editor.invalidAvatar')}</p>
      )}
      <details className="text-sm">
        <summary className="w-fit cursor-pointer text-muted">
          {t('conference.editor.avatarUrl')}
        </summary>
        <TextField
          inputMode="url"
          className="mt-2"
          aria-label={t('conference.editor.avatarUrl')}
          value={value}
          onChange={({ target }) => picture.change(target.value)}
        />
      </details>
    </div>
  );
}
