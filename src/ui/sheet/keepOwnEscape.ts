/** What is left by Escape itself, marked `data-own-escape`, keeps the key from the window around it. */
export function keepOwnEscape(event: KeyboardEvent): void {
  if ((event.target as Element).closest('[data-own-escape]')) event.preventDefault();
}
