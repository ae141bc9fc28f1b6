const followers = new Set<() => void>();

/** Does at once, and again after every change of the page's colours, what is worked out from them. Gives what ends it. */
export function followColors(follow: () => void): () => void {
  followers.add(follow);
  follow();
  return () => void followers.delete(follow);
}

export function announceColors(): void {
  for (const follow of followers) follow();
}
