import { randomUuid } from '#base/random.ts';
import { isRefusal } from '#transport/failures/errors.ts';
import { currentSessionGeneration } from '#transport/session/generation.ts';

interface Attempt {
  /** By this the service knows that it is asked again. */
  key: string;
  /** When the first attempt began whose answer was lost, in milliseconds since the epoch. */
  lostSince?: number;
}

/** Whoever writes the same again after so long means another one, in milliseconds. In one `form`, it stays the same. */
const longestDoubt = 5 * 60_000;

/**
 * For a call that makes something. The service may have done so although its answer got lost; so the same call, made
 * again, learns which attempts it continues. What is written in another `form` is something else, though it says the same.
 */
export function withIdempotencyKey<Input, Result>(
  send: (attempt: Attempt, input: Input) => Promise<Result>,
): (input: Input, form?: string) => Promise<Result> {
  const lost = new Map<string, Required<Attempt>>();
  return async (input, form) => {
    const call = JSON.stringify([currentSessionGeneration(), form, input]);
    const begun = Date.now();
    const last = lost.get(call);
    const attempt: Attempt =
      last && (form || begun - last.lostSince < longestDoubt) ? last : { key: randomUuid() };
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
