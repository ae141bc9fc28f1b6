import type { KeyboardEvent } from 'react';

/**
 * Opens a closed list when an arrow key is pressed, as on a Mac. On Windows and Linux, the key would choose another
 * option at once. Needed where a choice has an effect before the user confirms it.
 */
export function openOnArrowKey(event: KeyboardEvent<HTMLSelectElement>): void {
  const { currentTarget: list, key } = event;
  if (!key.startsWith('Arrow') || !('showPicker' in list)) return;
  list.showPicker();
  event.preventDefault();
}
