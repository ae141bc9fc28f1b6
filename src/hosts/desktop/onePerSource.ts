/** Returns a function that builds one adapter for each host object, and reuses it. */
export function onePerSource<Source extends object, Adapter>(
  build: (source: Source) => Adapter,
): (source: Source) => Adapter {
  const adapters = new WeakMap<Source, Adapter>();
  return (source) => {
    const adapter = adapters.get(source) ?? build(source);
    adapters.set(source, adapter);
    return adapter;
  };
}
