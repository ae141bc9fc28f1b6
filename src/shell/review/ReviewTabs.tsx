/*
 * Draws the tab strip of the review pane and keeps scrolling and focus in step with the layout
 * store. Radix handles selection and arrow keys, while closing goes through `close`, whether by
 * key or by button. Effects scroll the active tab into view and answer a request for focus left in
 * the store. Tabs, titles and close buttons are matched by their index in `items`, so all of them
 * must keep that order.
 */
import * as Tabs from 'radix-ui/tabs';
import { type KeyboardEvent, useEffect, useRef } from 'react';
import { flushSync } from 'react-dom';
import { useShallow } from 'zustand/react/shallow';
import { useMomentStore } from '#features/moments/momentStore.ts';
import { knownMoment } from '#features/moments/store/state.ts';
import { useTranslation } from '#i18n/texts.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { isTextInput } from '#ui/environment/isTextInput.ts';
import {
  XIcon,
  BookOpenTextIcon,
  CalendarDaysIcon,
  FileTextIcon,
  FolderOpenIcon,
  GitCompareArrowsIcon,
  type IconComponent,
} from '#ui/icons/icons.ts';
import type { ReviewItem } from '../layout/reviewItems.ts';
import { useShellLayoutStore } from '../layout/shellLayoutStore.ts';

/**
 * The `Record` type demands an icon for each kind, so a new kind of item doesn't compile until it
 * has one here.
 */
const reviewKindIcons: Record<ReviewItem['kind'], IconComponent> = {
  liveRecording: CalendarDaysIcon,
  artifact: FileTextIcon,
  moment: CalendarDaysIcon,
  file: FolderOpenIcon,
  diff: GitCompareArrowsIcon,
  sources: BookOpenTextIcon,
};

/**
 * `activeId` must belong to one of the items. Otherwise the index below is -1 and the effects fail
 * on a missing tab.
 */
interface ReviewTabsProps {
  items: ReviewItem[];
  activeId: string;
}

/** Shows a tab for each item in the review pane, with a close button at the end of each tab. */
export function ReviewTabs({ items, activeId }: ReviewTabsProps) {
  const { t } = useTranslation();
  const list = useRef<HTMLDivElement>(null);
  // Query the DOM at each call, because `close` needs the tabs that remain after the list has been
  // drawn again.
  const tabs = () => list.current!.querySelectorAll<HTMLElement>('[role=tab]');
  const active = items.findIndex(({ id }) => id === activeId);
  // A moment may have been renamed since it was opened, so show its current title.
  const titles = useMomentStore(
    useShallow((state) =>
      items.map(
        (item) =>
          (item.kind === 'moment' && knownMoment(state, item.momentId)?.title) || item.title,
      ),
    ),
  );
  useEffect(() => {
    tabs()[active]!.scrollIntoView({ block: 'nearest', inline: 'nearest' });
  }, [active]);
  const awaitsFocus = useShellLayoutStore(({ reviewAwaitsFocus }) => reviewAwaitsFocus);
  useEffect(() => {
    if (!awaitsFocus) return;
    // Clear the request before acting on it, so that it counts once. It is dropped even if the
    // user is typing in a text field, which keeps the focus.
    useShellLayoutStore.setState({ reviewAwaitsFocus: false });
    if (!isTextInput(document.activeElement)) tabs()[active]!.focus({ preventScroll: true });
  }, [awaitsFocus, active]);

  // Closes a tab and moves the focus to its neighbour. `flushSync` draws the list first, so the
  // index then points to the following tab: after closing index 1 of three, the former third tab
  // gets the focus, and after closing index 2, the new last one does. If a guard refuses, the same
  // tab is focused. After the last item, the list is unmounted and the ref is null.
  function close(index: number) {
    flushSync(() => useShellLayoutStore.getState().closeReview(items[index]!.id));
    if (list.current) (tabs()[index] ?? [...tabs()].at(-1))?.focus();
  }
  // The delete key of a Mac keyboard sends Backspace, so both keys close the tab.
  const closeByKey = (event: KeyboardEvent, index: number) => {
    if (event.key === 'Delete' || event.key === 'Backspace') close(index);
  };

  // The tabs and the close buttons are two grids, one over the other. The same columns align them.
  const columns = 'col-start-1 row-start-1 grid gap-1';
  // Three items need at least 18rem plus the gaps; in a narrower pane the outer element scrolls
  // both grids together.
  const style = { gridTemplateColumns: `repeat(${items.length}, minmax(6rem, 12rem))` };
  return (
    <div className="grid min-w-0 flex-1 overflow-x-auto [scrollbar-width:none]">
      <Tabs.List
        ref={list}
        aria-label={t('ui2.shell.review.label')}
        className={columns}
        style={style}
      >
        {items.map(({ id, kind }, index) => {
          const Icon = reviewKindIcons[kind];
          // `titles` is mapped from the same items, so the index fits. A moment that the store
          // doesn't know keeps the title it was opened with.
          const title = titles[index]!;
          return (
            <Tabs.Trigger
              key={id}
              value={id}
              aria-keyshortcuts="Delete"
              data-tooltip={title}
              className="flex h-8 items-center gap-1.5 rounded-md pr-7 pl-2.5 text-xs font-medium text-muted transition-colors hover:bg-surface/60 focus-visible:-outline-offset-2 aria-selected:bg-surface aria-selected:text-ink pointer-coarse:h-11 pointer-coarse:pr-11"
              onKeyDown={(event) => closeByKey(event, index)}
            >
              <Icon size={14} className="shrink-0" />
              <span className="truncate">{title}</span>
            </Tabs.Trigger>
          );
        })}
      </Tabs.List>
      <div
        className={`${columns} pointer-events-none items-center justify-items-end`}
        style={style}
      >
        {items.map(({ id }, index) => (
          <IconButton
            key={id}
            aria-label={t('ui2.shell.review.closeTab', { title: titles[index] })}
            tooltip={false}
            // Keyboard users close the other tabs with the Delete key.
            tabIndex={id === activeId ? undefined : -1}
            className="pointer-events-auto mr-1 size-5 text-faint transition-colors hover:bg-track hover:text-ink pointer-coarse:mr-0 pointer-coarse:size-11"
            onClick={() => close(index)}
          >
            <XIcon size={13} />
          </IconButton>
        ))}
      </div>
    </div>
  );
}
