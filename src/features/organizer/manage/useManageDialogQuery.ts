import { useState } from 'react';
import { useLatest } from '#ui/environment/useLatest.ts';
import { type QueryPatch, useConferenceQuery } from '#features/conference/useConferenceQuery.ts';
import { useCurrentPath, useLatestLocation } from '#routing/navigation.ts';
import { pathParams } from '#routing/pages.ts';
import { appRoutes } from '#routing/paths.ts';

export type ManageDialog =
  | 'conference'
  | 'session'
  | 'attach'
  | 'venue'
  | 'broadcasts'
  | 'audience';

export interface ManageDialogs {
  query: URLSearchParams;
  update: (patch: QueryPatch, replace?: boolean) => void;
  open: (dialog: ManageDialog, target?: string | number) => void;
  /** Closes the dialog, unless another dialog has been opened since this render. */
  close: () => void;
}

const dialogIn = (query: URLSearchParams) => `${query.get('dialog')} ${query.get('target')}`;

/** Keeps the parameters in memory instead of the URL. */
function useQueryInMemory() {
  const [query, setQuery] = useState(() => new URLSearchParams());
  const update = (patch: QueryPatch) =>
    setQuery((before) => {
      const next = new URLSearchParams(before);
      for (const [name, value] of Object.entries(patch)) {
        if (value) next.set(name, value);
        else next.delete(name);
      }
      return next;
    });
  return { query, update };
}

const managePage = appRoutes.conferenceManage(':slug');

/**
 * Returns which dialog is open, and for which session or venue. The page that manages a conference keeps this in its
 * URL.
 */
export function useManageDialogQuery(): ManageDialogs {
  const path = useCurrentPath();
  const address = useConferenceQuery();
  const memory = useQueryInMemory();
  const location = useLatestLocation();
  const latestInMemory = useLatest(memory.query);

  const isInAddress = pathParams(managePage, path) !== undefined;
  const query = isInAddress ? address.query : memory.query;
  const update = isInAddress ? address.updateQuery : memory.update;

  function isStillOpen(): boolean {
    const { pathname, search } = location.current;
    const now = isInAddress ? new URLSearchParams(search) : latestInMemory.current;
    return pathname.startsWith(path) && dialogIn(now) === dialogIn(query);
  }
  return {
    query,
    update,
    open: (dialog, target) =>
      update({ dialog, target: target === undefined ? null : String(target) }),
    close() {
      if (isStillOpen()) update({ dialog: null, target: null }, true);
    },
  };
}
