import { isProjectGone } from '#features/projects/failures.ts';

/**
 * Waits for a request that deletes or ends something. Doesn't throw if this has already happened, because an earlier
 * response may have been lost.
 */
export async function unlessGone(end: Promise<unknown>): Promise<void> {
  try {
    await end;
  } catch (failure) {
    if (!isProjectGone(failure)) throw failure;
  }
}
