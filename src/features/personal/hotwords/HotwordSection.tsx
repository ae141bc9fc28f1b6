/*
 * Draws the settings section in which a user adds, renames and deletes hotwords. One `useHotwords`
 * call supplies the list and the functions that change it. The section hands these to the form,
 * the rows and the recommendations, so a change made through one of them shows up in the list they
 * share. The rows also share one confirm dialog, which is drawn beside the list. The
 * recommendations wait until the list has a value, because they need it as `known`.
 */
import { useTranslation } from '#i18n/texts.ts';
import { PageSection } from '#ui/page/PageSection.tsx';
import { useConfirm } from '#ui/sheet/useConfirm.tsx';
import { LoadedView } from '#ui/status/LoadedView.tsx';
import { Skeleton } from '#ui/status/Skeleton.tsx';
import { HotwordAddForm } from './HotwordAddForm.tsx';
import { HotwordRecommendations } from './HotwordRecommendations.tsx';
import { HotwordRow } from './HotwordRow.tsx';
import { useHotwords } from './useHotwords.ts';

/** Lists the user's hotwords, with a form to add more. Renders nothing if the service doesn't support hotwords. */
export function HotwordSection() {
  const { t } = useTranslation();
  const { hotwords, isOffered, add, rename, remove, take } = useHotwords();
  const [confirm, dialog] = useConfirm();
  // Has to stay below the hooks, because React requires the same hooks to run in the same order on
  // every render.
  if (!isOffered) return null;

  return (
    <PageSection title={t('settings.hotwords')}>
      <div className="grid grid-cols-1 gap-4">
        <HotwordAddForm onAdd={add} />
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
                    onRename={(phrase) => rename(hotword, phrase)}
                    confirm={confirm}
                    onRemove={() => remove(hotword)}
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
