import { retry } from '#base/retry.ts';
import { ObjectStoreError } from './objectStoreError.ts';
import { uploadRetryDelay } from './uploadCalls.ts';
import { isRetryableStatus, ObjectStoreRejection } from './uploadErrors.ts';

/**
 * Sends a file to the object store, with retries. Returns false if no attempt got a response. The file may have arrived
 * nevertheless.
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

/**
 * Whether the object store has the file. Tickets forbid overwriting a file, so status 409 means that an earlier attempt
 * has stored it.
 */
export const isDelivered = (status: number): boolean =>
  (status >= 200 && status < 300) || status === 409;
