import { ConferenceCover } from '#features/conference/frame/ConferenceCover.tsx';
import { useTranslation } from '#texts/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { TextField } from '#ui/form/TextField.tsx';
import { FileButton, pictureFiles } from '../FileButton.tsx';
import { usePictureUpload } from '../usePictureUpload.ts';

interface CoverImageFieldProps {
  /** Its address; empty for the usual hall. */
  value: string;
  onChange: (address: string) => void;
}

export function CoverImageField({ value, onChange }: CoverImageFieldProps) {
  const { t } = useTranslation();
  const { uploading, isRefused, choose, stop } = usePictureUpload(onChange);
  function change(address: string): void {
    stop();
    onChange(address);
  }
  return (
    <div className="grid gap-2">
      <span className="vl-label">{t('conference.manage.cover')}</span>
      <ConferenceCover key={value} url={value} className="vl-conference-cover" />
      <div className="flex flex-wrap gap-2">
        <FileButton
          accept={pictureFiles}
          label={t('conference.manage.cover')}
          loading={uploading}
          onChoose={choose}
        >
          {t('conference.manage.uploadCover')}
        </FileButton>
        {value && (
          <Button variant="ghost" size="sm" onClick={() => change('')}>
            {t('conference.manage.removeCover')}
          </Button>
        )}
      </div>
      <TextField
        inputMode="url"
        label={t('conference.manage.coverUrl')}
        error={isRefused && t('conference.manage.coverInvalid')}
        value={value}
        onChange={({ target }) => change(target.value)}
      />
    </div>
  );
}
