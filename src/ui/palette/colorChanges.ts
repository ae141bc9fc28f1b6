import { createListeners } from '#base/listeners.ts';

const followers = createListeners();

/** Calls `follow` now and after every change of the page's colours. Returns a function that stops this. */
export function followColors(follow: () => void): () => void {
  follow();
  return followers.add(follow);
}

export const announceColors = followers.tell;
