import { useState } from 'react';
import { edgeKey, type GraphEdge, type GraphPerson, type GraphSelection } from './graphPerson.ts';

/** Functions with which a panel selects another person or edge. */
export interface SelectionActions {
  selectPerson: (id: string) => void;
  selectEdge: (key: string) => void;
}

interface SelectionOptions {
  people: readonly GraphPerson[];
  edges: readonly GraphEdge[];
  /** Id of the person who is selected at first. */
  defaultSelected?: string;
  busy: boolean;
  onSelectionChange?: () => void;
}

/** Stores which person or edge is selected. If this person or edge is deleted, nothing is selected. */
export function useGraphSelection({
  people,
  edges,
  defaultSelected,
  busy,
  onSelectionChange,
}: SelectionOptions) {
  const [selection, setSelection] = useState<GraphSelection | undefined>(
    defaultSelected ? { kind: 'person', id: defaultSelected } : undefined,
  );
  const person =
    selection?.kind === 'person' ? people.find(({ id }) => id === selection.id) : undefined;
  const edge =
    selection?.kind === 'edge' ? edges.find((each) => edgeKey(each) === selection.key) : undefined;
  const shown = selection?.kind === 'me' || person || edge ? selection : undefined;

  function select(next?: GraphSelection): void {
    if (busy) return;
    setSelection(next);
    onSelectionChange?.();
  }
  const actions: SelectionActions = {
    selectPerson: (id) => select({ kind: 'person', id }),
    selectEdge: (key) => select({ kind: 'edge', key }),
  };
  return {
    selection: shown,
    person,
    edge,
    actions,
    clear: () => select(),
    toggle(next: GraphSelection): void {
      const isSame = next.kind !== 'edge' && JSON.stringify(next) === JSON.stringify(shown);
      select(isSame ? undefined : next);
    },
  };
}
