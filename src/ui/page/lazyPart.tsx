import { type ComponentType, useEffect, useEffectEvent, useState } from 'react';
import { onFocusOrReconnect } from '#base/onFocusOrReconnect.ts';
import { chunkReloadFlags, isChunkLoadError, loadWithChunkReload } from '#base/chunkReload.ts';
import { reportUnexpectedError } from '#transport/telemetry/reportUnexpectedError.ts';

export interface StandInProps {
  /** Why the part could not be fetched; absent while it is loading. */
  failure?: unknown;
  onRetry: () => Promise<void>;
}

type LazyPart<Props> = ComponentType<Props> & {
  /** For when the user is about to need it. */
  preload(): Promise<void>;
};

const Nothing = () => null;

/**
 * A part of a page whose module loads when it is first shown. One that cannot be fetched leaves the page as it is: what
 * stands in its place says so, and the part comes as soon as there is a network.
 */
export function lazyPart<Props extends object>(
  name: string,
  importer: () => Promise<ComponentType<Props>>,
  StandIn: ComponentType<StandInProps & Props> = Nothing,
): LazyPart<Props> {
  let loaded: ComponentType<Props> | undefined;
  /** A failure tells about itself when the part is shown. */
  const preload = () =>
    importer().then(
      (part) => {
        loaded = part;
        chunkReloadFlags.clearReloaded(name);
      },
      () => {},
    );

  function PartOrStandIn(props: Props) {
    const [Part, setPart] = useState(() => loaded);
    const [failure, setFailure] = useState<unknown>();

    async function load() {
      try {
        loaded = await loadWithChunkReload(name, importer);
        setPart(() => loaded);
      } catch (reason) {
        setFailure(reason);
        if (!isChunkLoadError(reason)) reportUnexpectedError(reason);
      }
    }
    const loadMissing = useEffectEvent(() => {
      if (!Part) void load();
    });
    useEffect(() => {
      const listening = new AbortController();
      const listener = () => loadMissing();
      listener();
      onFocusOrReconnect(listener, listening.signal);
      return () => listening.abort();
    }, []);

    return Part ? <Part {...props} /> : <StandIn {...props} failure={failure} onRetry={load} />;
  }
  return Object.assign(PartOrStandIn, { preload });
}
