import { useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { PageSection } from '#ui/page/PageSection.tsx';
import { useConfirm } from '#ui/sheet/useConfirm.tsx';
import { LoadedView } from '#ui/status/LoadedView.tsx';
import { Skeleton } from '#ui/status/Skeleton.tsx';
import type { HotwordRecord } from '#models/speakers/hotword.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { XIcon } from '#ui/icons/icons.ts';
import { HotwordForm } from './HotwordForm.tsx';
import { HotwordRecommendations } from './HotwordRecommendations.tsx';
import { useHotwords } from './useHotwords.ts';

interface HotwordRowProps {
  hotword: HotwordRecord;
  saving: boolean;
  /** Resolves to whether the new phrase was saved. */
  onRename: (phrase: string) => Promise<boolean>;
  onRemove: () => void;
}

/** Shows a hotword. A click on the phrase opens a form to edit it. */
function HotwordRow({ hotword: { phrase }, saving, onRename, onRemove }: HotwordRowProps) {
  const { t } = useTranslation();
  /** The phrase at the time when the user began to edit it. Undefined while the form is closed. */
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
        data-tooltip={t('settings.ui2.editHotword')}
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

/** Lists the user's hotwords, with a form to add more. Renders nothing if the service doesn't support hotwords. */
export function HotwordSection() {
  const { t } = useTranslation();
  const { hotwords, saving, isOffered, add, rename, remove, take } = useHotwords();
  const [confirm, dialog] = useConfirm();
  if (!isOffered) return null;

  async function removeConfirmed(hotword: HotwordRecord): Promise<void> {
    const { phrase } = hotword;
    const title = t('settings.hotwordDeleteConfirm', { phrase });
    if (await confirm({ title, confirmLabel: t('common.delete'), danger: true }))
      await remove(hotword);
  }

  return (
    <PageSection title={t('settings.hotwords')}>
      <div className="grid grid-cols-1 gap-4">
        <HotwordForm
          label={t('settings.hotwordPlaceholder')}
          placeholder={t('settings.hotwordPlaceholder')}
          onSave={add}
        >
          {(isBlank) => (
            <Button type="submit" variant="secondary" loading={saving} disabled={isBlank}>
              {t('common.add')}
            </Button>
          )}
        </HotwordForm>
        <LoadedView
          loaded={hotwords}
          variant="inline"
          placeholder={<Skeleton variant="rows" rows={1} />}
        >
          {(items) =>
            items.length > 0 && (
              <ul aria-label={t('settings.hotwords')} className="flex flex-wrap gap-2">
                {items.map((hotword) => (
                  <HotwordRow
                    key={hotword.hotword_id}
                    hotword={hotword}
                    saving={saving}
                    onRename={(phrase) => rename(hotword, phrase)}
                    onRemove={() => void removeConfirmed(hotword)}
                  />
                ))}
              </ul>
            )
          }
        </LoadedView>
        {hotwords.value && <HotwordRecommendations known={hotwords.value} onAccepted={take} />}
      </div>
      {dialog}
    </PageSection>
  );
}
