import { FileButton, pictureFiles } from '#features/conference/FileButton.tsx';
import type { TextKey } from '#i18n/keys.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import type { PictureUpload } from './usePictureUpload.ts';

interface PictureButtonsProps {
  picture: PictureUpload;
  /** The URL of the picture. Empty if there is none. */
  value: string;
  texts: Record<'name' | 'upload' | 'remove', TextKey>;
}

/** Shows the buttons to upload a picture and to remove it. */
export function PictureUploadButtons({ picture, value, texts }: PictureButtonsProps) {
  const { t } = useTranslation();
  return (
    <div className="flex flex-wrap gap-2">
      <FileButton
        accept={pictureFiles}
        label={t(texts.name)}
        loading={picture.uploading}
        onChoose={picture.choose}
      >
        {t(texts.upload)}
      </FileButton>
      {value && (
        <Button variant="ghost" size="sm" onClick={() => picture.change('')}>
          {t(texts.remove)}
        </Button>
      )}
    </div>
  );
}
