import { useState } from 'react';
import {
  type QueryPatch,
  type UpdateQuery,
  useConferenceQuery,
} from '#features/conference/useConferenceQuery.ts';
import { useCurrentPath, useLatestLocation } from '#routing/navigation.ts';
import { pathParams } from '#routing/pages.ts';
import { appRoutes } from '#routing/paths.ts';
import { useLatest } from '#ui/environment/useLatest.ts';

export type ManageDialog =
  | 'conference'
  | 'session'
  | 'attach'
  | 'venue'
  | 'broadcasts'
  | 'audience';

export interface ManageDialogs {
  query: URLSearchParams;
  update: UpdateQuery;
  /**
   * Returns for which session or venue a dialog is open, as in the URL: an id, "new", or an empty text. Undefined if the
   * dialog is closed.
   */
  targetOf: (dialog: ManageDialog) => string | undefined;
  open: (dialog: ManageDialog, target?: string | number) => void;
  /** Closes the dialog, unless another dialog has been opened since this render. */
  close: () => void;
}

interface DialogQuery extends Pick<ManageDialogs, 'query' | 'update'> {
  /** Returns the parameters as they are now. Undefined if the user has gone to another page. */
  readLatest: () => URLSearchParams | undefined;
}

function useQueryInAddress(): DialogQuery {
  const path = useCurrentPath();
  const { query, updateQuery } = useConferenceQuery();
  const location = useLatestLocation();
  return {
    query,
    update: updateQuery,
    readLatest() {
      const { pathname, search } = location.current;
      return pathname.startsWith(path) ? new URLSearchParams(search) : undefined;
    },
  };
}

function useQueryInMemory(): DialogQuery {
  const [query, setQuery] = useState(() => new URLSearchParams());
  const latest = useLatest(query);
  const update = (patch: QueryPatch) =>
    setQuery((before) => {
      const next = new URLSearchParams(before);
      for (const [name, value] of Object.entries(patch)) {
        if (value) next.set(name, value);
        else next.delete(name);
      }
      return next;
    });
  return { query, update, readLatest: () => latest.current };
}

const managePage = appRoutes.conferenceManage(':slug');

/**
 * Returns which dialog is open, and for which session or venue. The page that manages a conference keeps this in its
 * URL, and the guide in memory.
 */
export function useManageDialogQuery(): ManageDialogs {
  const isManagePage = pathParams(managePage, useCurrentPath()) !== undefined;
  const inAddress = useQueryInAddress();
  const inMemory = useQueryInMemory();
  const { query, update, readLatest } = isManagePage ? inAddress : inMemory;
  return {
    query,
    update,
    targetOf: (dialog) =>
      query.get('dialog') === dialog ? (query.get('target') ?? '') : undefined,
    open: (dialog, target) =>
      update({ dialog, target: target === undefined ? null : String(target) }),
    close() {
      const latest = readLatest();
      const isStillOpen = ['dialog', 'target'].every(
        (name) => latest?.get(name) === query.get(name),
      );
      if (isStillOpen) update({ dialog: null, target: null }, { replace: true });
    },
  };
}
