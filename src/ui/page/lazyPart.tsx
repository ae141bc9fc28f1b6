import { type ComponentType, useEffect, useEffectEvent, useState } from 'react';
import { chunkReloadFlags, isChunkLoadError, loadWithChunkReload } from '#base/chunkReload.ts';
import { importModule } from '#base/importModule.ts';
import { onFocusOrReconnect } from '#base/onFocusOrReconnect.ts';
import { reportUnexpectedError } from '#transport/telemetry/reportUnexpectedError.ts';

export interface StandInProps {
  /** The error, if the part could not be loaded. Undefined while it is loading. */
  failure?: unknown;
  onRetry: () => Promise<void>;
}

type LazyPart<Props> = ComponentType<Props> & {
  /** Loads the code in advance, when the user is about to need the part. */
  preload(): Promise<void>;
  /** Whether the code is still missing. */
  isMissing(): boolean;
};

const Nothing = () => null;

/**
 * Creates a part of a page whose code is loaded when the part is first shown. `StandIn` is shown while the code is
 * loading, and if loading fails.
 */
export function lazyPart<Props extends object>(
  name: string,
  importer: () => Promise<ComponentType<Props>>,
  StandIn: ComponentType<StandInProps & Props> = Nothing,
): LazyPart<Props> {
  let loaded: ComponentType<Props> | undefined;
  async function preload(): Promise<void> {
    if (loaded) return;
    try {
      loaded = await importModule(importer);
      chunkReloadFlags.clearReloaded(name);
    } catch {
      // Ignore the error here, because it is reported when the part is shown.
    }
  }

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
  return Object.assign(PartOrStandIn, { preload, isMissing: () => loaded === undefined });
}
