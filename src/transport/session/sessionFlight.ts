import { currentSessionGeneration } from './generation.ts';
import { singleFlight } from '#base/singleFlight.ts';

/**
 * Returns a function whose equal simultaneous calls share one run, like `singleFlight`. Calls of different sessions
 * never share a run.
 */
export const sessionFlight = <Inputs extends unknown[], Result>(
  work: (...inputs: Inputs) => Promise<Result>,
  keyOf: (...inputs: Inputs) => string = () => '',
): ((...inputs: Inputs) => Promise<Result>) =>
  singleFlight(work, (...inputs) => `${currentSessionGeneration()} ${keyOf(...inputs)}`);
