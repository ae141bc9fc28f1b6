import { createListeners } from '#base/listeners.ts';

const followers = createListeners();

/** Calls `listener` now and after every change of the page's colours. Returns a function that stops this. */
export function followColors(listener: () => void): () => void {
  listener();
  return followers.add(listener);
}

export const announceColors = followers.tell;
