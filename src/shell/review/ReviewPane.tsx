import { Tabs } from 'radix-ui';
import { useEffect } from 'react';
import { formatShortcut } from '#assistant/chat/shortcuts.ts';
import { Button } from '#ui/base/Button.tsx';
import { cn } from '#ui/base/cn.ts';
import { Tooltip } from '#ui/base/Tooltip.tsx';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { ResizeHandle } from '#ui/geometry/ResizeHandle.tsx';
import { useTranslation } from '#ui/i18n/texts.ts';
import { PanelRightIcon, PanelRightCloseIcon } from '#ui/icons/icons.ts';
import { reviewPaneWidth } from '../layout/prefs.ts';
import { useShellLayoutStore } from '../layout/shellLayoutStore.ts';
import { ReviewItemView } from './ReviewItemView.tsx';
import { ReviewTabs } from './ReviewTabs.tsx';

/** The right column of the workspace frame: what is open beside the page. */
export function ReviewPane() {
  const { t } = useTranslation();
  const { reviewOpen, reviewItems, reviewActiveId, reviewWidth, tablet, ...actions } =
    useShellLayoutStore();
  const { setReviewOpen, setReviewWidth, activateReview } = actions;
  const active = reviewItems.find(({ id }) => id === reviewActiveId);
  const floating = reviewOpen && tablet;

  useEffect(() => {
    if (!floating) return undefined;
    const closeByKey = (event: KeyboardEvent) => {
      if (event.key === 'Escape' && !event.defaultPrevented) setReviewOpen(false);
    };
    window.addEventListener('keydown', closeByKey);
    return () => window.removeEventListener('keydown', closeByKey);
  }, [floating, setReviewOpen]);

  if (!reviewOpen) return null;
  return (
    <>
      {floating && (
        <div className="vl-mask z-40" aria-hidden="true" onClick={() => setReviewOpen(false)} />
      )}
      <section
        aria-label={t('ui2.shell.review.label')}
        className={cn(
          'vl-review bg-panel',
          floating
            ? 'fixed inset-y-0 right-0 z-41 max-w-[calc(100%-2.5rem)] shadow-xl'
            : 'relative max-w-[calc(100%-18rem)] shrink-0 border-l border-line',
        )}
        style={{ width: reviewWidth }}
      >
        {!floating && (
          <ResizeHandle
            edge="start"
            width={reviewWidth}
            min={reviewPaneWidth.min}
            max={reviewPaneWidth.max}
            label={t('ui2.shell.review.resize')}
            onResize={setReviewWidth}
            onReset={() => setReviewWidth(reviewPaneWidth.default)}
          />
        )}
        <Tabs.Root
          // Choosing a tab may ask the user something, so moving over it must not be enough.
          activationMode="manual"
          value={active?.id ?? ''}
          onValueChange={activateReview}
          className="flex h-full flex-col"
        >
          <div className="flex h-12 shrink-0 items-center gap-2 border-b border-line pr-2 pl-3">
            {active ? (
              <ReviewTabs items={reviewItems} activeId={active.id} />
            ) : (
              <h2 className="flex-1 pl-1 font-semibold">{t('ui2.shell.review.title')}</h2>
            )}
            <Tooltip label={t('ui2.shell.review.close')} shortcut={formatShortcut('Mod+Alt+B')}>
              <Button
                variant="ghost"
                size="icon-sm"
                aria-label={t('ui2.shell.review.close')}
                onClick={() => setReviewOpen(false)}
              >
                <PanelRightCloseIcon size={16} />
              </Button>
            </Tooltip>
          </div>
          {active ? (
            <Tabs.Content
              key={active.id}
              value={active.id}
              className="min-h-0 flex-1 focus-visible:-outline-offset-2"
            >
              <ReviewItemView item={active} />
            </Tabs.Content>
          ) : (
            <div className="grid flex-1 place-items-center">
              <EmptyState compact icon={PanelRightIcon} title={t('ui2.shell.review.empty')} />
            </div>
          )}
        </Tabs.Root>
      </section>
    </>
  );
}
