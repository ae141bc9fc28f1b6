import { expect, test } from 'vitest';
import { renderElement } from '#base/testing/renderElement.ts';
import type { GraphEdge, GraphPerson, GraphSelection } from './graphPerson.ts';
import { PeopleGraph } from './PeopleGraph.tsx';
import './people.css';

const person = (id: string, name: string): GraphPerson => ({
  id,
  name,
  alias: '',
  type: '',
  typeTone: 'work',
  ev: Array.from({ length: 4 }),
});

const renderGraph = (people: GraphPerson[], edges: GraphEdge[], selection: GraphSelection) =>
  renderElement(
    <div style={{ width: 320 }}>
      <PeopleGraph
        people={people}
        edges={edges}
        userName="Sam"
        visibleIds={new Set(people.map(({ id }) => id))}
        type=""
        selection={selection}
        revealed
        onToggle={() => {}}
        onClear={() => {}}
      />
    </div>,
  );

const find = (selector: string) => document.querySelector(selector);

test('limits the width of a long name when its person is selected', async () => {
  renderGraph([person('1', 'Maximiliane'.repeat(8))], [], { kind: 'person', id: '1' });
  await expect.poll(() => find('[data-selected] > .vl-person-node__name')).not.toBeNull();
  const label = find('[data-selected] > .vl-person-node__name')!.getBoundingClientRect();
  expect(label.width).toBeLessThan(find('.vl-people-graph')!.clientWidth / 2);
});

test('shows the label of an edge above the user in the middle', async () => {
  const people = [person('1', 'Ada'), person('2', 'Grace')];
  renderGraph(people, [{ id: '3', a: '1', b: '2', label: 'friends' }], { kind: 'edge', key: '3' });
  await expect.poll(() => find('.vl-people-graph__label')).not.toBeNull();
  const label = find('.vl-people-graph__label')!;
  const { left, top, width } = label.getBoundingClientRect();
  expect(document.elementFromPoint(left + width / 2, top + 4)).toBe(label);
});
