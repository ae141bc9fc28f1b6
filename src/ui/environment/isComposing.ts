/**
 * Whether the key belongs to an input method. For the key that ends the word, Safari doesn't set `isComposing`, but
 * only the key code 229.
 */
export const isComposing = (event: KeyboardEvent): boolean =>
  event.isComposing || event.keyCode === 229;
