import { useCallback, useEffect, useRef, useState } from 'react';
import { abortableDelay } from '#base/abortable.ts';
import { momentAssetsApi } from '#models/assets/api.ts';
import type { MomentSource } from '#models/moments/moment.ts';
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
  const newest = useRef<AbortController>(undefined);

  const reload = useCallback(
    async function load(): Promise<void> {
      newest.current?.abort();
      newest.current = new AbortController();
      const { signal } = newest.current;
      const loaded = await loadDownloads(sources);
      if (signal.aborted) return;
      setDownloads(loaded);
      const delay = attachmentRefreshDelay([...loaded.values()]);
      if (delay !== undefined) abortableDelay(delay, signal).then(load, () => {});
    },
    [sources],
  );

  useEffect(() => {
    void reload();
    return () => newest.current?.abort();
  }, [reload]);
  return { downloads, reload };
}
