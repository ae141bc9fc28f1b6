/*
 * Checks that the hook reads past the first page when the day lies beyond it, even if it mounts
 * during a reload. A first load gives the page to compare with, a second one is held open by a
 * promise, and the component must wait for it before it reads on.
 */
import { renderElement } from '#base/testing/renderElement.ts';
import { service } from '#base/testing/service.ts';
import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { isoDayKey } from '#i18n/isoDayKey.ts';
import { daysAfter } from '#i18n/isoDays.ts';
import { momentsApi } from '#models/moments/api.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { useMomentStore } from './momentStore.ts';
import { momentDate } from './timeline/groupMomentsByDay.ts';
import { useMomentsSince } from './useMomentsSince.ts';

function Count({ day }: { day: string }) {
  const moments = useMomentsSince(day);
  return <output>{moments ? `All ${moments.length}` : 'Reading on'}</output>;
}

test('returns all moments since a day, including those after the first page', async () => {
  storeTokens(await service.signIn('maud@example.com'));
  await useMomentStore.getState().loadMoments();
  const listed = useMomentStore.getState().moments;
  // Three days before the last listed moment, so the day lies beyond the end of the first page.
  const day = daysAfter(isoDayKey(momentDate(listed.at(-1)!)), -3);
  // The list is still being reloaded when the component mounts.
  let answer = () => {};
  const slowLine = new Promise<void>((resolve) => (answer = resolve));
  const { listMoments } = momentsApi;
  // Only the next call waits. Later calls reach the real function, which was taken from the object
  // before the spy replaced it.
  vi.spyOn(momentsApi, 'listMoments').mockImplementationOnce(async (...asked) => {
    await slowLine;
    return listMoments(...asked);
  });
  void useMomentStore.getState().loadMoments();
  renderElement(<Count day={day} />);
  await expect.element(page.getByText('Reading on')).toBeVisible();
  answer();
  await expect.element(page.getByText(/^All/)).toBeVisible();
  const { moments } = useMomentStore.getState();
  const since = moments.filter((moment) => isoDayKey(momentDate(moment)) >= day);
  // More moments than on the first page show that the hook read on.
  expect(since.length).toBeGreaterThan(listed.length);
  // Fewer than all loaded moments show that the older ones were filtered out.
  expect(since.length).toBeLessThan(moments.length);
  expect(page.getByRole('status').element().textContent).toBe(`All ${since.length}`);
});
