/*
 * Renders the graph card with as many made-up people as the query string says, such as `?500`.
 * Everything follows from the index, so each load shows the same graph.
 */
import { createRoot } from 'react-dom/client';
import type { GraphPerson } from '#features/people/graph/graphPerson.ts';
import { PeopleGraphCard } from '#features/people/graph/PeopleGraphCard.tsx';
import '#ui/styles/styles.css';

const tones = ['work', 'family', 'friend'] as const;
const people = Array.from(
  { length: Number(location.search.slice(1)) },
  (_, index): GraphPerson => ({
    id: String(index),
    name: `Person ${index}`,
    alias: '',
    type: `Circle ${index % 7}`,
    typeTone: tones[index % 3]!,
    ev: Array.from({ length: index % 5 }),
  }),
);
/**
 * Each person starts one edge: of 500 people, number 3 is linked to (3 * 37 + 11) % 500 = 122.
 */
const edges = people.map(({ id }, index) => ({
  a: id,
  b: String((index * 37 + 11) % people.length),
  label: 'friends',
}));

createRoot(document.getElementById('root')!).render(
  <PeopleGraphCard
    people={people}
    edges={edges}
    userName="Sam"
    renderPerson={({ name }) => name}
    renderEdge={({ label }) => label}
  />,
);
