import { Tabs } from 'radix-ui';
import { useEffect, useRef } from 'react';
import { flushSync } from 'react-dom';
import { IconButton } from '#ui/base/IconButton.tsx';
import { useTranslation } from '#texts/texts.ts';
import { XIcon } from '#ui/icons/icons.ts';
import type { ReviewItem } from '../layout/reviewItems.ts';
import { useShellLayoutStore } from '../layout/shellLayoutStore.ts';
import { reviewKindIcons } from './reviewIcons.ts';

/** What is open in the review pane, one tab for each item. */
export function ReviewTabs({ items, activeId }: { items: ReviewItem[]; activeId: string }) {
  const { t } = useTranslation();
  return (
    <Tabs.List
      aria-label={t('ui2.shell.review.label')}
      className="flex min-w-0 flex-1 gap-1 overflow-x-auto [scrollbar-width:none]"
    >
      {items.map((item) => (
        <ReviewTab key={item.id} item={item} active={item.id === activeId} />
      ))}
    </Tabs.List>
  );
}

function ReviewTab({ item: { id, kind, title }, active }: { item: ReviewItem; active: boolean }) {
  const { t } = useTranslation();
  const tab = useRef<HTMLDivElement>(null);
  const closeReview = useShellLayoutStore((layout) => layout.closeReview);
  const Icon = reviewKindIcons[kind];
  const close = () => {
    const tabs = tab.current!.parentElement!;
    flushSync(() => closeReview(id));
    tabs.querySelector<HTMLElement>('[aria-selected="true"]')?.focus();
  };
  useEffect(() => {
    if (active) tab.current!.scrollIntoView({ block: 'nearest', inline: 'nearest' });
  }, [active]);

  return (
    <div
      ref={tab}
      role="presentation"
      data-active={active || undefined}
      className="flex max-w-48 shrink-0 items-center rounded-md pr-1 text-muted transition-colors hover:bg-surface/60 data-active:bg-surface data-active:text-ink"
    >
      <Tabs.Trigger
        value={id}
        title={title}
        className="flex h-8 min-w-0 items-center gap-1.5 rounded-md pr-1 pl-2.5 text-xs font-medium focus-visible:-outline-offset-2"
      >
        <Icon size={14} className="shrink-0" />
        <span className="truncate">{title}</span>
      </Tabs.Trigger>
      <IconButton
        aria-label={t('ui2.shell.review.closeTab', { title })}
        tooltip={false}
        className="size-5 text-faint transition-colors hover:bg-line hover:text-ink"
        onClick={close}
      >
        <XIcon size={13} />
      </IconButton>
    </div>
  );
}
