import { randomUuid } from '#base/random.ts';
import { errorStatus } from '#transport/failures/errors.ts';
import { currentSessionGeneration } from '#transport/session/generation.ts';

interface Attempt {
  /** By this the service knows that it is asked again. */
  key: string;
  /** When the first attempt began whose answer was lost, in milliseconds since the epoch. */
  lostSince?: number;
}

/**
 * For a call that makes something. The service may have done so although its answer got lost; so the same call, made
 * again, learns which attempts it continues.
 */
export function untilAnswered<Inputs extends unknown[], Result>(
  send: (attempt: Attempt, ...inputs: Inputs) => Promise<Result>,
): (...inputs: Inputs) => Promise<Result> {
  const lost = new Map<string, Attempt>();
  return async (...inputs) => {
    const call = JSON.stringify([currentSessionGeneration(), inputs]);
    const begun = Date.now();
    const attempt = lost.get(call) ?? { key: randomUuid() };
    try {
      const result = await send(attempt, ...inputs);
      lost.delete(call);
      return result;
    } catch (failure) {
      const isRefused = (errorStatus(failure) ?? 500) < 500;
      if (isRefused) lost.delete(call);
      else lost.set(call, { lostSince: begun, ...attempt });
      throw failure;
    }
  };
}
