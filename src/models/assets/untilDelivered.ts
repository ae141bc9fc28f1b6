import { retry } from '#base/retry.ts';
import { ObjectStoreError } from './objectStoreError.ts';
import { uploadRetryDelay } from './uploadCalls.ts';
import { isRetryableStatus, ObjectStoreRejection } from './uploadErrors.ts';

/**
 * Sends to the object store until it takes the bytes: true. False when it never answered, so that nobody knows whether
 * they arrived.
 */
export async function untilDelivered(
  send: () => Promise<void>,
  signal?: AbortSignal,
): Promise<boolean> {
  let answer: ObjectStoreError | undefined;
  const attempt = async () => {
    try {
      await send();
    } catch (failure) {
      if (!(failure instanceof ObjectStoreError)) throw failure;
      if (!isRetryableStatus(failure.status))
        throw new ObjectStoreRejection(failure.message, { cause: failure.cause });
      answer = failure;
      throw failure;
    }
  };
  const delayAfter = (failure: unknown, count: number) =>
    failure instanceof ObjectStoreRejection ? undefined : uploadRetryDelay(count);
  try {
    await retry(attempt, delayAfter, signal);
    return true;
  } catch (failure) {
    if (signal?.aborted || failure instanceof ObjectStoreRejection) throw failure;
    if (answer) throw answer;
    return false;
  }
}

/** Tickets forbid writing an object twice, so a conflict says that it is there. */
export const isDelivered = (status: number): boolean =>
  (status >= 200 && status < 300) || status === 409;
