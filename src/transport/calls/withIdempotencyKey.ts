import { randomUuid } from '#base/random.ts';
import { isRefusal } from '#transport/failures/errors.ts';
import { currentSessionGeneration } from '#transport/session/generation.ts';

interface Attempt {
  /** The idempotency key, by which the service recognizes a repeated request. */
  key: string;
  /** The start of the first attempt whose response was lost, in milliseconds since the epoch. */
  lostSince?: number;
}

/** How long after a lost response the same input counts as a retry. Ignored if the caller passes `formId`. */
const longestDoubtMs = 5 * 60_000;

/**
 * Adds an idempotency key to a call that creates something. After a lost response, the next call with the same input
 * reuses the key, so that nothing is created twice. `formId` is the id of the opened form; another form gets a new key.
 */
export function withIdempotencyKey<Input, Result>(
  send: (attempt: Attempt, input: Input) => Promise<Result>,
): (input: Input, formId?: string) => Promise<Result> {
  const lost = new Map<string, Required<Attempt>>();
  return async (input, formId) => {
    const call = JSON.stringify([currentSessionGeneration(), formId, input]);
    const begun = Date.now();
    const last = lost.get(call);
    const attempt: Attempt =
      last && (formId || begun - last.lostSince < longestDoubtMs) ? last : { key: randomUuid() };
    try {
      const result = await send(attempt, input);
      lost.delete(call);
      return result;
    } catch (failure) {
      if (isRefusal(failure)) lost.delete(call);
      else lost.set(call, { lostSince: begun, ...attempt });
      throw failure;
    }
  };
}
