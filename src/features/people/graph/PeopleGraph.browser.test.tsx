/*
 * Renders `PeopleGraph` in a browser and checks by measurement what depends on layout and
 * stacking: the width of a name, and which element lies on top at a point. The stylesheets are
 * imported because these results come from them. Each test first polls for an element that shows
 * the graph is ready, and measures only then.
 */
import { expect, onTestFinished, test } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import type { GraphEdge, GraphPerson, GraphSelection } from './graphPerson.ts';
import { PeopleGraph } from './PeopleGraph.tsx';
import '#ui/styles/styles.css';
import './people.css';

/**
 * The entries of `ev` are undefined, so only its length means anything in these tests.
 */
const person = (id: string, name: string, evidence = 4): GraphPerson => ({
  id,
  name,
  alias: '',
  type: '',
  typeTone: 'work',
  ev: Array.from({ length: evidence }),
});

/**
 * All people are visible and already revealed. The callbacks do nothing, so the selection stays as
 * it was passed.
 */
const renderGraph = (
  people: GraphPerson[],
  edges: GraphEdge[],
  selection?: GraphSelection,
  width = 320,
) =>
  renderElement(
    <div style={{ width }}>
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
  // The name has 11 × 8 = 88 letters and no space at which it could wrap.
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
  // `elementFromPoint` returns the topmost element, so this fails if something else covers the
  // label there.
  expect(document.elementFromPoint(left + width / 2, top + 4)).toBe(label);
});

test.each([
  ['computer', 560],
  ['phone', 320],
])('lets the user press each of 120 people on a %s, also where edges cross', async (_, width) => {
  const people = Array.from({ length: 120 }, (__, index) => person(`${index}`, `Ada ${index}`, 0));
  // Joins each person to the one seven places further on and wraps around at the end: 115 is
  // joined to 122 % 120 = 2.
  const edges = people.map(({ id }, index) => ({ a: id, b: `${(index + 7) % 120}`, label: '' }));
  // Leaves 40 px beside the graph, so that its full width fits into the viewport.
  await page.viewport(width + 40, 800);
  // Runs also when the test fails, so that later tests don't get this viewport.
  onTestFinished(() => page.viewport(414, 896));
  renderGraph(people, edges, undefined, width);
  await expect.poll(() => find('[data-room=dots]')).not.toBeNull();
  const dots = [...document.querySelectorAll<HTMLElement>('button[data-person]')];
  const covered = dots.filter((dot) => {
    const { left, top, width: size } = dot.getBoundingClientRect();
    return document.elementFromPoint(left + size / 2, top + size / 2) !== dot;
  });
  // Comparing ids instead of a count makes a failure name the people who are covered.
  expect(covered.map((dot) => dot.dataset.person)).toEqual([]);
});
