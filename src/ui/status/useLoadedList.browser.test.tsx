/*
 * Renders small components that use the hook in a browser, clicks their buttons and checks the
 * text that appears. The loaders return fixed parts: called without a known list they give
 * `first`, and with one they give `next`. Where the timing matters, the loader hands out the
 * function that resolves its promise instead, so that the test decides when and in which order
 * responses arrive.
 */
import { useState } from 'react';
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { useLoadedList } from './useLoadedList.ts';

interface Talk {
  id: number;
  title: string;
}

const first: Talk[] = [
  { id: 1, title: 'Looms' },
  { id: 2, title: 'Tides' },
];
/**
 * Contains id 1 again under a new title, behind a new item. Merged after `first`, the ids come in
 * the order 1, 2, 3, 1. The second 1 replaces the value but not the position, which gives "New
 * looms, Tides, Bells".
 */
const next: Talk[] = [
  { id: 3, title: 'Bells' },
  { id: 1, title: 'New looms' },
];

function Talks() {
  const { value, loadMore } = useLoadedList(
    'talks',
    async (known?: { items: Talk[] }) => ({ items: known ? next : first }),
    ({ id }) => id,
  );
  return <button onClick={loadMore}>{value?.items.map(({ title }) => title).join(', ')}</button>;
}

test("updates a known item that the next part contains again, and keeps the item's position", async () => {
  renderElement(<Talks />);
  // Finding the button by this name also waits for the first part. An earlier click would do
  // nothing, because `loadMore` returns while there is no value.
  await page.getByRole('button', { name: 'Looms, Tides' }).click();
  await expect.element(page.getByRole('button')).toHaveTextContent('New looms, Tides, Bells');
});

test('reports that the user has loaded more parts, until the list is loaded again', async () => {
  function ReadTalks() {
    const { hasLoadedMore, loadMore, change, reload } = useLoadedList(
      'read',
      async (known?: { items: Talk[] }) => ({ items: known ? next : first }),
      ({ id }) => id,
    );
    return (
      <>
        <button onClick={loadMore}>More</button>
        <button onClick={() => change(({ items }) => ({ items: items.slice(1) }))}>Remove</button>
        <button onClick={reload}>Reload</button>
        <p>{hasLoadedMore ? 'Further' : 'Beginning'}</p>
      </>
    );
  }
  renderElement(<ReadTalks />);
  // The steps build on each other, so their order matters. Removing an item keeps `hasLoadedMore`
  // as it was, first false and later true, and only the reload sets it back to false.
  for (const [step, place] of [
    ['Remove', 'Beginning'],
    ['More', 'Further'],
    ['Remove', 'Further'],
    ['Reload', 'Beginning'],
  ] as const) {
    await page.getByRole('button', { name: step }).click();
    await expect.element(page.getByText(place)).toBeVisible();
  }
});

test('adds the next part even if the list was refreshed and changed while that part was loading', async () => {
  const answers: ((items: Talk[]) => void)[] = [];
  function SlowTalks() {
    const { value, loadMore, refresh, change } = useLoadedList(
      'slow',
      () =>
        new Promise<{ items: Talk[] }>((resolve) => {
          // Each request adds one function, so the index in `answers` is the number of the
          // request, and the length shows how many were made.
          answers.push((items) => resolve({ items }));
        }),
      ({ id }) => id,
    );
    const removeTides = () =>
      change(({ items }) => ({ items: items.filter(({ title }) => title !== 'Tides') }));
    return (
      <>
        <button onClick={refresh}>Refresh</button>
        <button onClick={removeTides}>Remove</button>
        <button onClick={loadMore}>More</button>
        <p>{value?.items.map(({ title }) => title).join(', ')}</p>
      </>
    );
  }
  renderElement(<SlowTalks />);
  answers[0]!(first);
  await expect.element(page.getByText('Looms, Tides')).toBeVisible();
  const refresh = page.getByRole('button', { name: 'Refresh' });
  await refresh.click();
  await page.getByRole('button', { name: 'More' }).click();
  // This click sends no request, because `refresh` does nothing while a next part is loading. So
  // `answers` still has three entries: the first load, the first refresh and the next part.
  await refresh.click();
  await page.getByRole('button', { name: 'Remove' }).click();
  await expect.element(page.getByText('Tides')).not.toBeInTheDocument();
  // The response to the first refresh still contains "Tides". If it were applied now, the removed
  // item would return.
  answers[1]!(first);
  answers[2]!(next);
  // The list is shorter now, so the next part begins earlier and is requested again.
  await expect.poll(() => answers).toHaveLength(4);
  // The list holds only "Looms" by now. Merging ids 4, 3 and 1 into it renames that item in place
  // and appends the other two.
  answers[3]!([{ id: 4, title: 'Wells' }, ...next]);
  await expect.element(page.getByText('New looms, Wells, Bells')).toBeVisible();
});

test.each([
  { event: 'left the list and returned', clicks: ['Leave A', 'Leave B'] },
  { event: 'loaded the list again', clicks: ['Reload'] },
])('ignores a part that arrives after the user has $event', async ({ clicks }) => {
  // The loader replaces this function when a next part is requested, so it has to be called after
  // the click on "More".
  let answer = (_part: { items: Talk[] }) => {};
  function Halls() {
    const [hall, setHall] = useState('A');
    const { value, loadMore, reload } = useLoadedList(
      hall,
      async (known?: { items: Talk[] }) =>
        known ? new Promise<{ items: Talk[] }>((resolve) => (answer = resolve)) : { items: first },
      ({ id }) => id,
    );
    return (
      <>
        <button onClick={() => setHall(hall === 'A' ? 'B' : 'A')}>Leave {hall}</button>
        <button onClick={loadMore}>More</button>
        <button onClick={reload}>Reload</button>
        <p>{value?.items.map(({ title }) => title).join(', ')}</p>
      </>
    );
  }
  const place = renderElement(<Halls key={clicks[0]} />);
  const list = page.getByText('Looms, Tides');
  await expect.element(list).toBeVisible();
  await page.getByRole('button', { name: 'More' }).click();
  for (const name of clicks) await page.getByRole('button', { name }).click();
  await expect.element(list).toBeVisible();
  answer({ items: next });
  // The check below would pass at once, even if the part were about to appear. The delay gives it
  // time to do so.
  await new Promise((resolve) => setTimeout(resolve, 100));
  expect(place).not.toHaveTextContent('Bells');
});
