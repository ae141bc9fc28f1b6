import { expect, test } from 'vitest';
import { renderElement } from '#base/testing/renderElement.ts';
import type { GraphPerson } from './graphPerson.ts';
import { PeopleGraph } from './PeopleGraph.tsx';
import './people.css';

test('limits the width of a long name when its person is selected', async () => {
  const name = 'Maximiliane'.repeat(8);
  const person: GraphPerson = { id: '1', name, alias: '', type: '', typeTone: 'work', ev: [] };
  renderElement(
    <PeopleGraph
      people={[person]}
      edges={[]}
      userName="Sam"
      visibleIds={new Set(['1'])}
      type=""
      selection={{ kind: 'person', id: '1' }}
      revealed
      onToggle={() => {}}
      onClear={() => {}}
    />,
  );
  const find = (selector: string) => document.querySelector(selector);
  await expect.poll(() => find('[data-selected] > .vl-person-node__name')).not.toBeNull();
  const label = find('[data-selected] > .vl-person-node__name')!.getBoundingClientRect();
  expect(label.width).toBeLessThan(find('.vl-people-graph')!.clientWidth / 2);
});
