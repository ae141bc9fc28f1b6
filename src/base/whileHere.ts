import { askToStay } from './askToStay.ts';

/** Asks whoever closes the page to stay until the work is done, which would be lost with it. */
export async function whileHere<Result>(work: () => Promise<Result>): Promise<Result> {
  const working = new AbortController();
  askToStay(working.signal);
  try {
    return await work();
  } finally {
    working.abort();
  }
}
