import { useState } from 'react';
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { draw } from '#base/testing/draw.ts';
import { useLoadedList } from './useLoadedList.ts';

interface Talk {
  id: number;
  title: string;
}

const first: Talk[] = [
  { id: 1, title: 'Looms' },
  { id: 2, title: 'Tides' },
];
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

test('what a further part tells again keeps its place and is as new as that part', async () => {
  draw(<Talks />);
  await page.getByRole('button', { name: 'Looms, Tides' }).click();
  await expect.element(page.getByRole('button')).toHaveTextContent('New looms, Tides, Bells');
});

test('a further part that the user asks for is there, though the list is refreshed meanwhile', async () => {
  const answers: ((items: Talk[]) => void)[] = [];
  function SlowTalks() {
    const { value, loadMore, refresh } = useLoadedList(
      'slow',
      () =>
        new Promise<{ items: Talk[] }>((resolve) => {
          answers.push((items) => resolve({ items }));
        }),
      ({ id }) => id,
    );
    return (
      <>
        <button onClick={refresh}>Refresh</button>
        <button onClick={loadMore}>More</button>
        <p>{value?.items.map(({ title }) => title).join(', ')}</p>
      </>
    );
  }
  draw(<SlowTalks />);
  answers[0]!(first);
  await expect.element(page.getByText('Looms, Tides')).toBeVisible();
  const refresh = page.getByRole('button', { name: 'Refresh' });
  await refresh.click();
  await page.getByRole('button', { name: 'More' }).click();
  await refresh.click();
  answers[1]!(first);
  answers[2]!(next);
  await expect.element(page.getByText('New looms, Tides, Bells')).toBeVisible();
  expect(answers).toHaveLength(3);
});

test('a further part that comes when the user has left the list and come back changes nothing', async () => {
  let answer = (_part: { items: Talk[] }) => {};
  function Halls() {
    const [hall, setHall] = useState('A');
    const { value, loadMore } = useLoadedList(
      hall,
      async (known?: { items: Talk[] }) =>
        known ? new Promise<{ items: Talk[] }>((resolve) => (answer = resolve)) : { items: first },
      ({ id }) => id,
    );
    return (
      <>
        <button onClick={() => setHall(hall === 'A' ? 'B' : 'A')}>Leave {hall}</button>
        <button onClick={loadMore}>More</button>
        <p>{value?.items.map(({ title }) => title).join(', ')}</p>
      </>
    );
  }
  const place = draw(<Halls />);
  const list = page.getByText('Looms, Tides');
  await expect.element(list).toBeVisible();
  await page.getByRole('button', { name: 'More' }).click();
  await page.getByRole('button', { name: 'Leave A' }).click();
  await page.getByRole('button', { name: 'Leave B' }).click();
  await expect.element(list).toBeVisible();
  answer({ items: next });
  await new Promise((resolve) => setTimeout(resolve, 100));
  expect(place).not.toHaveTextContent('Bells');
});
