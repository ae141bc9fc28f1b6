/*
 * Shows the cover of a conference and lets it be uploaded, removed or given as an address. All
 * three go through the one object from `usePictureUpload`, which gets `onChange` to pass on the
 * address.
 */
import { ConferenceCover } from '#features/conference/frame/ConferenceCover.tsx';
import { useTranslation } from '#i18n/texts.ts';
import { TextField } from '#ui/form/TextField.tsx';
import { PictureUploadButtons } from '../PictureUploadButtons.tsx';
import { usePictureUpload } from '../usePictureUpload.ts';

interface CoverImageFieldProps {
  /** The URL of the picture. Empty for the default picture. */
  value: string;
  onChange: (address: string) => void;
}

/**
 * `as const` keeps the literal keys, where a plain object would widen them to strings and lose the
 * check against `TextKey`.
 */
const texts = {
  name: 'conference.manage.cover',
  upload: 'conference.manage.uploadCover',
  remove: 'conference.manage.removeCover',
} as const;

export function CoverImageField({ value, onChange }: CoverImageFieldProps) {
  const { t } = useTranslation();
  const picture = usePictureUpload(onChange);
  // The preview has the address as its key, so each new address mounts a new preview, and nothing
  // it remembered about the previous picture carries over.
  return (
    <div className="grid gap-2">
      <span className="vl-label">{t('conference.manage.cover')}</span>
      <ConferenceCover key={value} url={value} className="vl-conference-cover" />
      <PictureUploadButtons picture={picture} value={value} texts={texts} />
      <TextField
        inputMode="url"
        label={t('conference.manage.coverUrl')}
        error={picture.isRefused && t('conference.manage.coverInvalid')}
        value={value}
        onChange={({ target }) => picture.change(target.value)}
      />
    </div>
  );
}
