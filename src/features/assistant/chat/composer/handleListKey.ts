import type { KeyboardEvent } from 'react';

interface OptionList {
  /** The index of the selected option. -1 means that no option is selected. */
  index: number;
  count: number;
  select: (index: number) => void;
  close: () => void;
}

/** Closes a list of options, or selects the next or previous one. Returns whether the key does one of these. */
export function handleListKey(event: KeyboardEvent, { index, count, select, close }: OptionList) {
  if (event.key === 'Escape') {
    event.stopPropagation();
    close();
  } else if (event.key === 'ArrowDown') select(count > 0 ? (index + 1) % count : -1);
  else if (event.key === 'ArrowUp') select(index > 0 ? index - 1 : count - 1);
  else return false;
  event.preventDefault();
  return true;
}
