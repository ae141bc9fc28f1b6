/** Whether the key belongs to an input method. Safari says so only by its number for the key that ends the text. */
export const isComposing = (event: KeyboardEvent): boolean =>
  event.isComposing || event.keyCode === 229;
