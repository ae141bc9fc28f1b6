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
