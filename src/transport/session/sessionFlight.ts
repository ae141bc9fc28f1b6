import { singleFlight } from '#base/singleFlight.ts';
import { currentSessionGeneration } from './generation.ts';

/**
 * Returns a function that, like `singleFlight`, calls `work` only once for equal simultaneous calls. Calls of different
 * sessions are always separate.
 */
export const sessionFlight = <Inputs extends unknown[], Result>(
  work: (...inputs: Inputs) => Promise<Result>,
  keyOf: (...inputs: Inputs) => string = () => '',
): ((...inputs: Inputs) => Promise<Result>) =>
  singleFlight(work, (...inputs) => `${currentSessionGeneration()} ${keyOf(...inputs)}`);
