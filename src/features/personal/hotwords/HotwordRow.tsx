import { useState } from 'react';
import { useTranslation } from '#texts/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { IconButton } from '#ui/base/IconButton.tsx';
import { XIcon } from '#ui/icons/icons.ts';
import type { HotwordRecord } from '#records/speakers/hotword.ts';
import { HotwordForm } from './HotwordForm.tsx';

interface HotwordRowProps {
  hotword: HotwordRecord;
  saving: boolean;
  /** Tells whether it was saved. */
  onRename: (phrase: string) => Promise<boolean>;
  onRemove: () => void;
}

/** One hotword, which a press turns into a field. */
export function HotwordRow({ hotword: { phrase }, saving, onRename, onRemove }: HotwordRowProps) {
  const { t } = useTranslation();
  /** The phrase as it was when the editing began. */
  const [opened, setOpened] = useState<string>();
  const close = () => setOpened(undefined);

  async function save(wanted: string): Promise<boolean> {
    const isSaved = wanted === phrase || (await onRename(wanted));
    if (isSaved) close();
    return isSaved;
  }

  if (opened !== undefined)
    return (
      <li className="w-full">
        <HotwordForm label={t('common.edit')} phrase={opened} onSave={save} onCancel={close}>
          {(isBlank, cancel) => (
            <>
              {phrase !== opened && <span className="text-sm text-muted">{phrase}</span>}
              <Button type="submit" loading={saving} disabled={isBlank}>
                {t('common.save')}
              </Button>
              <Button variant="ghost" onClick={cancel}>
                {t('common.cancel')}
              </Button>
            </>
          )}
        </HotwordForm>
      </li>
    );
  return (
    <li className="flex max-w-full items-center rounded-full bg-surface text-sm">
      <button
        type="button"
        title={t('settings.ui2.editHotword')}
        aria-label={t('common.editNamed', { name: phrase })}
        disabled={saving}
        className="min-h-9 truncate py-1.5 pl-3.5"
        onClick={() => setOpened(phrase)}
      >
        {phrase}
      </button>
      <IconButton
        aria-label={t('common.deleteNamed', { name: phrase })}
        disabled={saving}
        className="size-9 rounded-full text-faint hover:text-danger"
        onClick={onRemove}
      >
        <XIcon size={14} />
      </IconButton>
    </li>
  );
}
