/** Listens for changes of a media query, also where the browser only knows the older form. Returns what stops it. */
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
