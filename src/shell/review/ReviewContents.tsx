import * as Tabs from 'radix-ui/tabs';
import { useTranslation } from '#i18n/texts.ts';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { PanelRightIcon } from '#ui/icons/icons.ts';
import { useShellLayoutStore } from '../layout/shellLayoutStore.ts';
import { ReviewBar } from './ReviewBar.tsx';
import { ReviewItemView } from './ReviewItemView.tsx';
import { ReviewTabs } from './ReviewTabs.tsx';

/** Shows a tab for each open item, and the content of the active one. */
export function ReviewContents() {
  const { t } = useTranslation();
  const items = useShellLayoutStore(({ reviewItems }) => reviewItems);
  const activeId = useShellLayoutStore(({ reviewActiveId }) => reviewActiveId);
  const activateReview = useShellLayoutStore((layout) => layout.activateReview);
  const active = items.find(({ id }) => id === activeId);

  if (!active)
    return (
      <>
        <ReviewBar />
        <div className="grid flex-1 place-items-center">
          <EmptyState compact icon={PanelRightIcon} title={t('ui2.shell.review.empty')} />
        </div>
      </>
    );
  return (
    <Tabs.Root
      // Changing the tab may open a question about unsaved work, so the arrow keys only move the focus.
      activationMode="manual"
      value={active.id}
      onValueChange={activateReview}
      className="flex min-h-0 flex-1 flex-col"
    >
      <ReviewBar>
        <ReviewTabs items={items} activeId={active.id} />
      </ReviewBar>
      <Tabs.Content
        key={active.id}
        value={active.id}
        className="min-h-0 flex-1 focus-visible:-outline-offset-2"
      >
        <ReviewItemView item={active} />
      </Tabs.Content>
    </Tabs.Root>
  );
}
