import { edgeKey, type GraphEdge, type GraphPerson, type GraphSelection } from './graphPerson.ts';

/** Tables with which people and edges are found whenever the pointer reaches another one. */
export interface GraphIndex {
  people: ReadonlyMap<string, GraphPerson>;
  edges: ReadonlyMap<string, GraphEdge>;
  /** The edges of each person, by the person's id. */
  edgesOfPeople: ReadonlyMap<string, readonly GraphEdge[]>;
}

export function indexGraph(
  people: readonly GraphPerson[],
  edges: readonly GraphEdge[],
): GraphIndex {
  const edgesOfPeople = new Map<string, GraphEdge[]>(people.map(({ id }) => [id, []]));
  for (const edge of edges) for (const end of [edge.a, edge.b]) edgesOfPeople.get(end)!.push(edge);
  return {
    people: new Map(people.map((person) => [person.id, person])),
    edges: new Map(edges.map((edge) => [edgeKey(edge), edge])),
    edgesOfPeople,
  };
}

export interface GraphHighlight {
  selectedPerson?: GraphPerson;
  selectedEdge?: GraphEdge;
  /** The selected and the hovered person. A line connects each of them with the user. */
  focusedPeople: readonly GraphPerson[];
  /** The selected and the hovered edge, whose labels are shown. */
  focusedEdges: readonly GraphEdge[];
  /** The focused edges, and the edges of the focused people. */
  edges: readonly GraphEdge[];
  /** The focused people, and the people at the other ends of their edges and of the selected edge. */
  people: readonly GraphPerson[];
  /** The hovered person, unless this person is selected. */
  hintedPerson?: GraphPerson;
}

/** Joins the items in their order, without repeated and missing ones. */
const unique = <Item>(...items: readonly (Item | undefined)[]): Item[] => [
  ...new Set(items.filter((item): item is Item => item !== undefined)),
];

/** Returns what is highlighted for a selected and a hovered person or edge. */
export function highlightOf(
  graph: GraphIndex,
  selection?: GraphSelection,
  hovered?: GraphSelection,
): GraphHighlight {
  const personIn = (subject?: GraphSelection) =>
    subject?.kind === 'person' ? graph.people.get(subject.id) : undefined;
  const edgeIn = (subject?: GraphSelection) =>
    subject?.kind === 'edge' ? graph.edges.get(subject.key) : undefined;
  const [selectedPerson, hoveredPerson] = [personIn(selection), personIn(hovered)];
  const selectedEdge = edgeIn(selection);

  const focusedPeople = unique(selectedPerson, hoveredPerson);
  const focusedEdges = unique(selectedEdge, edgeIn(hovered));
  const edgesOfFocused = focusedPeople.flatMap(({ id }) => graph.edgesOfPeople.get(id)!);
  const connectedPeople = unique(...edgesOfFocused, selectedEdge).flatMap(({ a, b }) => [
    graph.people.get(a),
    graph.people.get(b),
  ]);
  return {
    selectedPerson,
    selectedEdge,
    focusedPeople,
    focusedEdges,
    edges: unique(...focusedEdges, ...edgesOfFocused),
    people: unique(...focusedPeople, ...connectedPeople),
    hintedPerson: hoveredPerson === selectedPerson ? undefined : hoveredPerson,
  };
}
