/**
 * Returns a function that runs the work only once for simultaneous calls with the same key. All these calls get the
 * same result.
 */
export function singleFlight<Inputs extends unknown[], Result>(
  work: (...inputs: Inputs) => Promise<Result>,
  keyOf: (...inputs: Inputs) => string | object = () => '',
): (...inputs: Inputs) => Promise<Result> {
  const running = new Map<string | object, Promise<Result>>();
  return (...inputs) => {
    const key = keyOf(...inputs);
    const shared = running.get(key);
    if (shared) return shared;
    const started = work(...inputs).finally(() => running.delete(key));
    running.set(key, started);
    return started;
  };
}
