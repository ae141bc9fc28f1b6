/** Lets callers that ask for the same work at the same time share one run of it. */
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
