import { useCallback, useRef } from 'react';
import { type Location, useNavigate, useSearchParams } from 'react-router';
import { useLatestLocation } from '#routing/navigation.ts';

/** Changes to the query of the address. Null or an empty string removes a parameter. */
export type QueryPatch = Record<string, string | null>;

export type UpdateQuery = (patch: QueryPatch, options?: { replace?: boolean }) => void;

function patched(query: string, patch: QueryPatch): string {
  const names = new URLSearchParams(query);
  for (const [name, value] of Object.entries(patch)) {
    if (value) names.set(name, value);
    else names.delete(name);
  }
  return names.toString();
}

/** Returns the query of a conference page's address, and a function that changes the query. */
export function useConferenceQuery(): { query: URLSearchParams; updateQuery: UpdateQuery } {
  const [query] = useSearchParams();
  const navigate = useNavigate();
  const latest = useLatestLocation();
  /** The query of the last change. A second change builds on it if the router hasn't applied the first one yet. */
  const pending = useRef<{ location: Location; query: string }>(undefined);

  const updateQuery = useCallback<UpdateQuery>(
    (patch, { replace = false } = {}) => {
      const location = latest.current;
      const earlier = pending.current?.location === location ? pending.current.query : undefined;
      const before = earlier ?? patched(location.search, {});
      const after = patched(before, patch);
      if (after === before) return;
      pending.current = { location, query: after };
      const isShareSheet = Object.keys(patch).every((name) => name === 'share');
      void navigate(
        { pathname: location.pathname, hash: location.hash, search: after && `?${after}` },
        {
          // Two changes at once are a single step in the browser's history. The share sheet adds no step.
          replace: replace || earlier !== undefined || isShareSheet,
          state: location.state,
          preventScrollReset: true,
        },
      );
    },
    [latest, navigate],
  );
  return { query, updateQuery };
}
