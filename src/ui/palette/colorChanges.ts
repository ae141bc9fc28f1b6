import { createListeners } from '#base/listeners.ts';

const followers = createListeners();

/** Does at once, and again after every change of the page's colours, what is worked out from them. Returns what stops it. */
export function followColors(follow: () => void): () => void {
  follow();
  return followers.add(follow);
}

export const announceColors = followers.tell;
