/*
 * Shows the controls for the poster's background: a button that resets it, present only if the
 * organizer has chosen one, and a button for picking a file. A picked file is checked for type and
 * size here, and the parent receives either the file or nothing. Uploading and storing are left to
 * the parent.
 */
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { RotateCcwIcon, UploadIcon } from '#ui/icons/icons.ts';
import { FileButton, pictureFiles } from '../FileButton.tsx';

interface PosterBackgroundProps {
  /** Whether the organizer has chosen a background. */
  hasOwn: boolean;
  disabled: boolean;
  saving: boolean;
  /** Called without a picture if the file can't be used. */
  onPick: (picture?: File) => void;
  /**
   * Asks the parent to restore the default background.
   */
  onReset: () => void;
}

/**
 * The same list filters the file dialog, but browsers let users get around that filter, so the
 * type is checked again after the choice.
 */
const types = pictureFiles.split(',');
/**
 * In bytes, that is 10,485,760. A file of exactly this size is still accepted.
 */
const largest = 10 * 1024 * 1024;

/** Lets the organizer choose the background of the poster. */
export function PosterBackground({
  hasOwn,
  disabled,
  saving,
  onPick,
  onReset,
}: PosterBackgroundProps) {
  const { t } = useTranslation();
  return (
    <section className="flex flex-wrap items-center gap-x-6 gap-y-3 border-t border-line pt-4">
      <div className="min-w-56 flex-1">
        <h3 className="text-sm font-semibold">{t('conference.sharing.artwork')}</h3>
        <p className="text-xs text-pretty text-muted">{t('conference.sharing.uploadHint')}</p>
      </div>
      <div className="flex flex-wrap gap-2">
        {hasOwn && (
          <Button variant="ghost" size="sm" loading={saving} disabled={disabled} onClick={onReset}>
            <RotateCcwIcon size={14} />
            {t('conference.sharing.reset')}
          </Button>
        )}
        <FileButton
          accept={pictureFiles}
          label={t('conference.sharing.upload')}
          disabled={disabled || saving}
          onChoose={(file) =>
            onPick(types.includes(file.type) && file.size <= largest ? file : undefined)
          }
        >
          <UploadIcon size={14} />
          {t(hasOwn ? 'conference.sharing.replace' : 'conference.sharing.upload')}
        </FileButton>
      </div>
    </section>
  );
}
