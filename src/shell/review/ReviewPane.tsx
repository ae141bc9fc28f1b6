import { Tabs } from 'radix-ui';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { useTranslation } from '#ui/i18n/texts.ts';
import { PanelRightIcon } from '#ui/icons/icons.ts';
import { useShellLayoutStore } from '../layout/shellLayoutStore.ts';
import { ReviewColumn } from './ReviewColumn.tsx';
import { ReviewItemView } from './ReviewItemView.tsx';
import { ReviewTabs } from './ReviewTabs.tsx';

/** The right column of the workspace frame: what is open beside the page. */
export function ReviewPane() {
  const { t } = useTranslation();
  const { reviewOpen, reviewItems, reviewActiveId, activateReview } = useShellLayoutStore();
  const active = reviewItems.find(({ id }) => id === reviewActiveId);

  if (!reviewOpen) return null;
  if (!active)
    return (
      <ReviewColumn>
        <div className="grid flex-1 place-items-center">
          <EmptyState compact icon={PanelRightIcon} title={t('ui2.shell.review.empty')} />
        </div>
      </ReviewColumn>
    );
  return (
    <Tabs.Root
      // Choosing a tab may ask the user something, so moving over it must not be enough.
      activationMode="manual"
      value={active.id}
      onValueChange={activateReview}
      className="contents"
    >
      <ReviewColumn tabs={<ReviewTabs items={reviewItems} activeId={active.id} />}>
        <Tabs.Content
          key={active.id}
          value={active.id}
          className="min-h-0 flex-1 focus-visible:-outline-offset-2"
        >
          <ReviewItemView item={active} />
        </Tabs.Content>
      </ReviewColumn>
    </Tabs.Root>
  );
}
