/*
 * Puts together the page on which the user goes through suggestions one kind at a time. The
 * workspace hook supplies the chosen tab, its suggestions and the paging, while the actions hook
 * supplies accepting, dismissing and refreshing. The inner component turns the workspace into a
 * failure view, a skeleton, an empty state or the lists. Hotwords go to a batch review and
 * everything else to the list with single answers. Busy ids and the time of the last refresh come
 * from the personalization store.
 */
import { formatDateTime } from '#i18n/dates.ts';
import { useTranslation } from '#i18n/texts.ts';
import { cn } from '#ui/base/cn.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { SegmentedTabs } from '#ui/form/SegmentedTabs.tsx';
import { LightbulbIcon } from '#ui/icons/icons.ts';
import { MoreRows } from '#ui/list/MoreRows.tsx';
import { AnimatedIcon } from '#ui/motion/AnimatedIcon.tsx';
import { PageFrame } from '#ui/page/PageFrame.tsx';
import { PageHeader } from '#ui/page/PageHeader.tsx';
import { PageSection } from '#ui/page/PageSection.tsx';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import { Skeleton } from '#ui/status/Skeleton.tsx';
import { usePersonalizationStore } from '../store/personalizationStore.ts';
import { HotwordBatchReview } from './HotwordBatchReview.tsx';
import { SuggestionList } from './SuggestionList.tsx';
import { useSuggestionActions } from './useSuggestionActions.ts';
import { suggestionTabs, useSuggestionsWorkspace } from './useSuggestionsWorkspace.ts';

/**
 * Derived from the hook, so the props below follow any change to what it returns.
 */
type Workspace = ReturnType<typeof useSuggestionsWorkspace>;

function Suggestions({
  workspace: { view, hotwords, others, loadMore, retry },
  accept,
  dismiss,
}: { workspace: Workspace } & Pick<ReturnType<typeof useSuggestionActions>, 'accept' | 'dismiss'>) {
  const { t } = useTranslation();
  const busyIds = usePersonalizationStore((store) => store.busySuggestionIds);
  const isEmpty = hotwords.length + others.length === 0;
  // A failure replaces the whole view only if there is nothing to keep on screen or the first load
  // hasn't finished. If 20 suggestions are loaded and the next page fails, they stay, and
  // `MoreRows` receives the error instead.
  if (view.error !== undefined && (isEmpty || !view.loaded))
    return <LoadFailedView cause={view.error} onRetry={retry} />;
  // Comes after the check for an error. Otherwise a failed first load would show the skeleton and
  // offer no retry.
  if (!view.loaded) return <Skeleton variant="rows" rows={5} />;
  // Having no suggestions isn't enough for the empty state: while there is a token for another
  // page, more may follow, so `MoreRows` is shown instead.
  return (
    <>
      {isEmpty && !view.nextPageToken && (
        <EmptyState
          icon={LightbulbIcon}
          title={t('suggestions.emptyTitle')}
          hint={t('suggestions.emptyHint')}
        />
      )}
      {hotwords.length > 0 && (
        <div className="vl-card p-4">
          <HotwordBatchReview items={hotwords} busyIds={busyIds} onAccept={accept} />
        </div>
      )}
      {/* Hide an empty list instead of removing it. Otherwise the form of a suggested person would close when another
         device decides about the last suggestion. */}
      <div className={cn('vl-card px-4', others.length === 0 && 'hidden')}>
        <SuggestionList
          items={others}
          busyIds={busyIds}
          onAccept={async (suggestion, overrides = {}) => {
            // `accept` works on batches and looks up overrides by suggestion id, so a single
            // suggestion goes in as a list of one with a map of one entry.
            const accepted = await accept([suggestion], {
              [suggestion.suggestion_id]: overrides,
            });
            // An empty result means that the suggestion was not accepted. This gives the boolean
            // that `SuggestionList` promises to the form of a suggested person.
            return accepted.length > 0;
          }}
          onDismiss={(suggestion) => void dismiss(suggestion)}
        />
      </div>
      {(view.nextPageToken || view.error !== undefined) && (
        <MoreRows {...view} hasMore={view.nextPageToken !== ''} onMore={loadMore} />
      )}
    </>
  );
}

/** Shows the people and hotwords that the service suggests from the user's conversations. */
export default function SuggestionsPage() {
  const { t } = useTranslation();
  const workspace = useSuggestionsWorkspace();
  // The hook hands over its dialog as an element. The page has to render it, which it does outside
  // the lists so that it doesn't depend on their loading state.
  const { accept, dismiss, refresh, refreshing, confirmDialog } = useSuggestionActions();
  const refreshedAt = usePersonalizationStore((store) => store.suggestionsRefreshedAt);
  // The refresh button passes only this kind, so the other tabs are not part of the request.
  const { kind, chooseKind } = workspace;
  return (
    <PageFrame width="read">
      <PageHeader
        title={t('suggestions.title')}
        actions={
          <IconButton
            aria-label={t('suggestions.refresh')}
            aria-busy={refreshing}
            disabled={refreshing}
            className="vl-reach size-9 rounded-md text-muted hover:bg-surface"
            onClick={() => void refresh([kind])}
          >
            <AnimatedIcon kind="refresh" size={17} busy={refreshing} />
          </IconButton>
        }
      />
      <PageSection className="gap-4">
        <div className="flex flex-wrap items-center gap-x-4 gap-y-2">
          <SegmentedTabs
            label={t('suggestions.title')}
            value={kind}
            onChange={chooseKind}
            sizing="content"
            tabs={suggestionTabs.map((tab) => ({
              value: tab,
              label: t(`suggestions.kind.${tab}`),
            }))}
          />
          {refreshedAt && (
            <span className="text-xs text-faint">
              {t('suggestions.lastRefreshed', { time: formatDateTime(refreshedAt) })}
            </span>
          )}
        </div>
        <Suggestions workspace={workspace} accept={accept} dismiss={dismiss} />
      </PageSection>
      {confirmDialog}
    </PageFrame>
  );
}
