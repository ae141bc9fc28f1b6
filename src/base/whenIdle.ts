/** Runs the work once the page has nothing else to do. Gives its cancellation. */
export function whenIdle(work: () => void): () => void {
  if (!('requestIdleCallback' in window)) {
    const timer = setTimeout(work, 3000);
    return () => clearTimeout(timer);
  }
  const request = requestIdleCallback(work, { timeout: 5000 });
  return () => cancelIdleCallback(request);
}

export const untilIdle = (): Promise<void> =>
  new Promise((resolve) => {
    whenIdle(resolve);
  });
