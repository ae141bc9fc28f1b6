/*
 * Works out the matches and the selected conference anew on each render, from the loaded list, the
 * search text and an id. As neither result is stored, a reload or a new query can't leave an
 * outdated record selected.
 */
import { useEffect, useState } from 'react';
import { useOwnConferences } from '#features/conference/ownConferences.ts';
import { normalizeSearchText } from '#i18n/normalizeSearchText.ts';
import { useRevalidation } from '#ui/environment/revalidateOnReturn.ts';

/** Returns the conferences that the user organizes, filtered by a search, and the selected conference. */
export function useOrganizerConferences() {
  const { items, loading, error, load } = useOwnConferences();
  const [search, setSearch] = useState('');
  const [selectedId, select] = useState<number>();
  const reload = () => load({ force: true });
  // Forces a load on mount even if a list is already there. The `void` keeps the effect from
  // returning the result of `load`, which React would take for a cleanup function.
  useEffect(() => void load({ force: true }), [load]);
  useRevalidation(reload);

  const normalizedQuery = normalizeSearchText(search);
  // Missing fields are dropped before joining, so the word "undefined" or "null" never becomes
  // searchable.
  const found = (items ?? []).filter(({ name, location, organizer_display_name }) =>
    normalizeSearchText(
      [name, location, organizer_display_name].filter(Boolean).join(' '),
    ).includes(normalizedQuery),
  );
  // The chosen id is kept while a search hides its conference. The first match stands in for it,
  // and clearing the search brings the chosen one back.
  return {
    loaded: { value: items, loading, error, reload },
    search,
    setSearch,
    isSearching: normalizedQuery !== '',
    found,
    selected: found.find(({ conference_id }) => conference_id === selectedId) ?? found[0],
    select,
  };
}
