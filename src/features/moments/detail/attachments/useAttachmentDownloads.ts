import { useCallback, useEffect, useRef, useState } from 'react';
import { momentAssetsApi } from '#models/assets/api.ts';
import type { MomentSource } from '#models/moments/moment.ts';
import { useIsPast } from '#ui/environment/useIsPast.ts';
import { type AttachmentDownload, attachmentRefreshDelay } from './attachmentRefreshDelay.ts';

/** The downloads by file id. A file is missing while its URL is loading. */
export type AttachmentDownloads = ReadonlyMap<number, AttachmentDownload>;

async function loadDownloads(sources: readonly MomentSource[]): Promise<AttachmentDownloads> {
  const ids = [...new Set(sources.map(({ asset_id }) => asset_id!))];
  const loaded = await Promise.all(
    ids.map((id) => momentAssetsApi.getMomentAssetDownload(id).catch(() => undefined)),
  );
  return new Map(ids.map((id, index) => [id, loaded[index]]));
}

/** Returns the download URLs of the attachments, and renews them before they expire. */
export function useAttachmentDownloads(sources: readonly MomentSource[]) {
  const [downloads, setDownloads] = useState<AttachmentDownloads>(new Map());
  /** A timer would stop while the device sleeps, so compare the time with the clock. */
  const [renewAt, setRenewAt] = useState<string>();
  const isOutdated = useIsPast(renewAt);
  const newest = useRef<AbortController>(undefined);

  const reload = useCallback(async (): Promise<void> => {
    newest.current?.abort();
    newest.current = new AbortController();
    const { signal } = newest.current;
    const loaded = await loadDownloads(sources);
    if (signal.aborted) return;
    setDownloads(loaded);
    const delay = attachmentRefreshDelay([...loaded.values()]);
    setRenewAt(delay === undefined ? undefined : new Date(Date.now() + delay).toISOString());
  }, [sources]);

  useEffect(() => {
    void reload();
    return () => newest.current?.abort();
  }, [reload]);
  useEffect(() => {
    if (isOutdated) void reload();
  }, [isOutdated, reload]);
  return { downloads, reload };
}
