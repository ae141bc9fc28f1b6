/*
 * Runs both watchers against the test service, and checks that a failed request leaves the last
 * known result in place. Every call of a watcher's callback is added to a list, so the list
 * lengths show whether a failure reached the page.
 */
import { service } from '#base/testing/service.ts';
import { expect, onTestFinished, test } from 'vitest';
import { storeTokens } from '#transport/session/tokens.ts';
import { type ShownInsights, watchRecentInsights } from './watchRecentInsights.ts';
import { type ShownRecall, watchTemporalRecall } from './watchTemporalRecall.ts';

test('what the page shows stays when a later look fails, and is replaced by the next', async () => {
  storeTokens(await service.signIn());
  const insights: ShownInsights[] = [];
  const recalls: ShownRecall[] = [];
  const stops = [
    watchRecentInsights((shown) => insights.push(shown)),
    watchTemporalRecall((shown) => recalls.push(shown)),
  ];
  onTestFinished(() => stops.forEach((stop) => stop()));
  await expect.poll(() => insights).toHaveLength(1);
  await expect.poll(() => recalls.at(-1)?.recall).toBeDefined();
  // Copied, because the watcher keeps adding to `recalls`.
  const known = [...recalls];

  await service.script('GET /profile/recent-insights', { status: 400 });
  await service.script('GET /profile/temporal-recall', { status: 400 });
  const look = (event: string, shown: unknown[]) => {
    window.dispatchEvent(new Event(event));
    return shown.length;
  };
  // A failed look adds no entry once a settled result is known, so each poll sends the event again
  // until a later look succeeds.
  await expect.poll(() => look('online', insights)).toBe(2);
  await expect.poll(() => look('focus', recalls)).toBe(known.length + 1);
  expect(insights.filter(({ status }) => status)).toEqual([]);
  expect(recalls.at(-1)!.state).toBe(known.at(-1)!.state);
});
