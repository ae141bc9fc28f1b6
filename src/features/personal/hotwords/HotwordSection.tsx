import { useTranslation } from '#texts/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { PageSection } from '#ui/page/PageSection.tsx';
import { useConfirm } from '#ui/sheet/useConfirm.tsx';
import { LoadedView } from '#ui/status/LoadedView.tsx';
import { Skeleton } from '#ui/status/Skeleton.tsx';
import type { HotwordRecord } from '#records/speakers/hotword.ts';
import { HotwordForm } from './HotwordForm.tsx';
import { HotwordRecommendations } from './HotwordRecommendations.tsx';
import { HotwordRow } from './HotwordRow.tsx';
import { useHotwords } from './useHotwords.ts';

/** The words of the user's own that speech recognition knows, where the service offers them. */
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
