import { useMemo, useState } from 'react';
import { countByType, type GraphPerson, matchesPersonQuery } from './graphPerson.ts';

/** Stores the kind of relation and the search text by which the user has filtered, and returns the people who match. */
export function usePeopleFilter(people: readonly GraphPerson[], onSearch?: () => void) {
  const [chosenType, setType] = useState('');
  const [query, setQuery] = useState('');
  const counts = countByType(people);
  // The last person of the chosen kind may have been deleted. Then show all kinds.
  const type = counts.some(([each]) => each === chosenType) ? chosenType : '';
  const matches = useMemo(
    () =>
      people.filter(
        (person) => (!type || person.type === type) && matchesPersonQuery(person, query),
      ),
    [people, type, query],
  );
  const matchingIds = useMemo(() => new Set(matches.map(({ id }) => id)), [matches]);

  function search(text: string): void {
    if (!query && text) onSearch?.();
    setQuery(text);
  }
  return { type, setType, query, search, counts, matches, matchingIds };
}
