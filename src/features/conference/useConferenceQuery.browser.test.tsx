/*
 * Mounts the query hook under an in-memory router in the browser, and checks the address and
 * history that result. `open` starts at the second of two entries, so that one step back tells
 * whether a change has added an entry or replaced the current one. `shows` polls, because the
 * router applies a navigation later.
 */
import { expect, test } from 'vitest';
import { createMemoryRouter, RouterProvider } from 'react-router';
import { renderElement } from '#base/testing/renderElement.ts';
import { type UpdateQuery, useConferenceQuery } from './useConferenceQuery.ts';

function open(address: string) {
  let update!: UpdateQuery;
  function Page() {
    update = useConferenceQuery().updateQuery;
    return null;
  }
  const router = createMemoryRouter([{ path: '/meetings', element: <Page /> }], {
    initialEntries: ['/meetings/', address],
  });
  renderElement(<RouterProvider router={router} />);
  const shows = (search: string) => expect.poll(() => router.state.location.search).toBe(search);
  // `Page` sets `update` when it renders, which may be after this return, so the wrapper looks it
  // up at each call.
  return { router, shows, update: ((...change) => update(...change)) as UpdateQuery };
}

test('combines two changes at once into one step of the history', async () => {
  const { router, shows, update } = open('/meetings?q=tide#schedule');
  await shows('?q=tide');
  update({ day: '2026-05-04', q: null });
  // Builds on the pending `day=2026-05-04` and replaces the entry that the first change has
  // pushed.
  update({ track: 'Water' });
  await shows('?day=2026-05-04&track=Water');
  expect(router.state.location.hash).toBe('#schedule');
  await router.navigate(-1);
  await shows('?q=tide');
});

test('adds no step to the history for typing or for the share sheet', async () => {
  const { router, shows, update } = open('/meetings?view=list');
  await shows('?view=list');
  update({ q: 'tide' }, { replace: true });
  await shows('?view=list&q=tide');
  update({ share: 'harbour-day' });
  await shows('?view=list&q=tide&share=harbour-day');
  await router.navigate(-1);
  await shows('');
});

test('ignores a change without an effect', async () => {
  // `URLSearchParams` writes this space as `+`, so only normalized queries compare as equal.
  const { router, shows, update } = open('/meetings?q=a%20tide');
  await shows('?q=a%20tide');
  const before = router.state.location.key;
  update({ q: 'a tide', share: null });
  expect(router.state.location.key).toBe(before);
});
