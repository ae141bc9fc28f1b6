/**
 * Listens for changes of a media query, also in browsers that have only `addListener`. Returns a function that stops
 * this.
 */
export function subscribeMediaChange(
  query: MediaQueryList,
  listener: (event: MediaQueryListEvent) => void,
): () => void {
  if ('addEventListener' in query) {
    query.addEventListener('change', listener);
    return () => query.removeEventListener('change', listener);
  }
  const older = query as MediaQueryList;
  older.addListener(listener);
  return () => older.removeListener(listener);
}
