import { useRef } from 'react';
import { useTranslation } from '#texts/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { RotateCcwIcon, UploadIcon } from '#ui/icons/icons.ts';

interface PosterBackgroundProps {
  /** The organizer has chosen the picture. */
  hasOwn: boolean;
  disabled: boolean;
  saving: boolean;
  /** Nothing for a file that cannot be used. */
  onPick: (picture?: File) => void;
  onReset: () => void;
}

const types = ['image/jpeg', 'image/png', 'image/webp', 'image/avif'];
const largest = 10 * 1024 * 1024;

/** Lets the organizer choose the picture behind the poster. */
export function PosterBackground({
  hasOwn,
  disabled,
  saving,
  onPick,
  onReset,
}: PosterBackgroundProps) {
  const { t } = useTranslation();
  const chooser = useRef<HTMLInputElement>(null);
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
        <Button
          variant="secondary"
          size="sm"
          disabled={disabled || saving}
          onClick={() => chooser.current!.click()}
        >
          <UploadIcon size={14} />
          {t(hasOwn ? 'conference.sharing.replace' : 'conference.sharing.upload')}
        </Button>
      </div>
      <input
        ref={chooser}
        hidden
        type="file"
        accept={types.join()}
        aria-label={t('conference.sharing.upload')}
        onChange={({ currentTarget }) => {
          const [file] = currentTarget.files ?? [];
          // The same file can be chosen again.
          currentTarget.value = '';
          if (file) onPick(types.includes(file.type) && file.size <= largest ? file : undefined);
        }}
      />
    </section>
  );
}
