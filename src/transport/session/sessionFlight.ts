import { currentSessionGeneration } from './generation.ts';
import { singleFlight } from '#base/singleFlight.ts';

/** As `singleFlight`, for what belongs to the signed-in user: nobody gets what an earlier session has asked for. */
export const sessionFlight = <Inputs extends unknown[], Result>(
  work: (...inputs: Inputs) => Promise<Result>,
  keyOf: (...inputs: Inputs) => string = () => '',
): ((...inputs: Inputs) => Promise<Result>) =>
  singleFlight(work, (...inputs) => `${currentSessionGeneration()} ${keyOf(...inputs)}`);
