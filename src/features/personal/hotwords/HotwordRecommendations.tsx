/*
 * Loads hotword suggestions into the personalization store and offers those that the user doesn't
 * have yet for review. The store holds the suggestions by id, and a view for this kind holds the
 * ids to show along with the loading state. Accepted suggestions are turned into hotword records
 * and handed to the parent. The parent then has to pass them back in `known`, which also filters
 * them out of the list.
 */
import { useEffect } from 'react';
import { Link } from 'react-router';
import { useTranslation } from '#i18n/texts.ts';
import { type HotwordRecord, hotwordPhraseKey } from '#models/speakers/hotword.ts';
import { appRoutes } from '#routing/paths.ts';
import { Button } from '#ui/base/Button.tsx';
import { IconButton } from '#ui/base/IconButton.tsx';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { TextSearchIcon } from '#ui/icons/icons.ts';
import { AnimatedIcon } from '#ui/motion/AnimatedIcon.tsx';
import { Skeleton } from '#ui/status/Skeleton.tsx';
import { usePersonalizationStore } from '../store/personalizationStore.ts';
import { suggestionViewKey } from '../store/suggestionViews.ts';
import { HotwordBatchReview } from '../suggestions/HotwordBatchReview.tsx';
import type { Suggestion } from '../suggestions/suggestion.ts';
import { useSuggestionActions } from '../suggestions/useSuggestionActions.ts';

/**
 * Selects the suggestions to load and to refresh, and the view to read. These have to agree, or
 * the component would read a view that its own requests don't fill.
 */
const kind = 'user_hotword';

interface HotwordRecommendationsProps {
  /** The user's current hotwords. */
  known: readonly HotwordRecord[];
  onAccepted: (hotwords: HotwordRecord[]) => void;
}

/** Suggests hotwords that were found in the user's recordings. */
export function HotwordRecommendations({ known, onAccepted }: HotwordRecommendationsProps) {
  const { t } = useTranslation();
  const { suggestions, suggestionViews, busySuggestionIds, loadSuggestions } =
    usePersonalizationStore();
  const { accept, refresh, refreshing } = useSuggestionActions();
  // `void` discards the promise, because React takes a value returned from an effect for a cleanup
  // function.
  useEffect(() => void loadSuggestions(kind, { reset: true, limit: 12 }), [loadSuggestions]);

  const view = suggestionViews[suggestionViewKey(kind)];
  // Without a view, or after a failed load, the whole section stays hidden, including its heading
  // and refresh button.
  if (!view || view.error !== undefined) return null;
  // Phrases are compared by their key, not by their raw text, so both sides have to go through
  // `hotwordPhraseKey`.
  const knownKeys = new Set(known.map(({ phrase }) => hotwordPhraseKey(phrase)));
  // An id without a stored suggestion becomes an empty array and so vanishes from the result.
  // Suggestions without a hotword are left out as well.
  const items = view.ids
    .flatMap((id) => suggestions[id] ?? [])
    .filter(({ hotword }) => hotword && !knownKeys.has(hotwordPhraseKey(hotword.phrase)));

  // The refresh has to end before the list is loaded again, or the load could still return the old
  // suggestions.
  async function recompute(): Promise<void> {
    await refresh([kind]);
    await loadSuggestions(kind, { reset: true, limit: 12 });
  }

  async function take(chosen: readonly Suggestion[]): Promise<void> {
    const accepted = await accept(chosen);
    // One suggestion can yield several hotwords. With `hotword` A and `created_hotwords` B and C,
    // the parent gets A, B and C. Without `hotword`, the empty array disappears in `flat()` and
    // only B and C remain.
    onAccepted(
      accepted.flatMap(({ hotword, created_hotwords }) => [hotword ?? [], created_hotwords].flat()),
    );
  }

  // Covers both steps of `recompute` as well as the first load, so the button can't start a second
  // refresh in the meantime.
  const isLoading = refreshing || view.loading;
  return (
    <section className="grid gap-3">
      <header className="flex flex-wrap items-center gap-2">
        <h3 className="min-w-0 flex-1 basis-[8rem] text-sm font-medium wrap-break-word">
          {t('settings.hotwordRecommendations')}
        </h3>
        <Button asChild variant="link" size="sm">
          <Link to={appRoutes.suggestions}>{t('settings.hotwordRecommendationsAll')}</Link>
        </Button>
        <IconButton
          title={t('settings.hotwordRefreshRecommendations')}
          disabled={isLoading}
          className="vl-reach size-8 shrink-0 text-muted hover:bg-surface"
          onClick={() => void recompute()}
        >
          <AnimatedIcon kind="refresh" size={15} busy={isLoading} />
        </IconButton>
      </header>
      {!view.loaded && <Skeleton variant="rows" rows={1} />}
      {view.loaded && items.length === 0 && (
        <EmptyState
          compact
          icon={TextSearchIcon}
          title={t('settings.hotwordRecommendationsEmpty')}
        />
      )}
      {view.loaded && (
        <HotwordBatchReview compact items={items} busyIds={busySuggestionIds} onAccept={take} />
      )}
    </section>
  );
}
