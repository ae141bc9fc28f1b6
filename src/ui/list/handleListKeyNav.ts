import type { KeyboardEvent } from 'react';

const ownKeys =
  'input, textarea, select, [contenteditable="true"], [role="menu"], [role="listbox"]';

/**
 * Moves the focus through the rows of a list with the arrow keys, Home and End. Call this function in `onKeyDown` of
 * the element around the rows.
 */
export function handleListKeyNav(
  event: KeyboardEvent<HTMLElement>,
  itemSelector = '[data-list-item]',
): void {
  const target = event.target as Element;
  const modified = event.altKey || event.ctrlKey || event.metaKey || event.shiftKey;
  if (event.defaultPrevented || modified || target.closest(ownKeys)) return;

  const items = [...event.currentTarget.querySelectorAll<HTMLElement>(itemSelector)].filter(
    (item) => !item.hasAttribute('disabled'),
  );
  const current = items.findIndex((item) => item.contains(target));
  if (current === -1) return;

  const last = items.length - 1;
  const next = {
    ArrowDown: Math.min(current + 1, last),
    ArrowUp: Math.max(current - 1, 0),
    Home: 0,
    End: last,
  }[event.key];
  if (next === undefined) return;
  event.preventDefault();
  items[next]!.focus();
  items[next]!.scrollIntoView({ block: 'nearest' });
}
