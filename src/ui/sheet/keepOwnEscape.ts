/** Keeps a dialog open if Escape was pressed in an element with `data-own-escape`, which handles the key itself. */
export function keepOwnEscape(event: KeyboardEvent): void {
  if ((event.target as Element).closest('[data-own-escape]')) event.preventDefault();
}
