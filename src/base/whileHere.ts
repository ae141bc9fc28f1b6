/** Asks whoever closes the page to stay until the work is done, which would be lost with it. */
export async function whileHere<Result>(work: () => Promise<Result>): Promise<Result> {
  const askToStay = (event: BeforeUnloadEvent) => event.preventDefault();
  window.addEventListener('beforeunload', askToStay);
  try {
    return await work();
  } finally {
    window.removeEventListener('beforeunload', askToStay);
  }
}
