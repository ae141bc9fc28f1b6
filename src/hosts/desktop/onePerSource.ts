/** Builds an adapter on first use and keeps it: a host that hands out a new object gets a new adapter. */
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
