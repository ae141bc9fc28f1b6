/*
 * Renders the hook in a button that shows its state as text and retries on a click, then counts
 * the requests.
 */
import { service } from '#base/testing/service.ts';
import { beforeEach, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { useMomentMentions } from './useMomentMentions.ts';

/**
 * A shared array, because a new one on each render would defeat the hook's `useMemo`.
 */
const none: [] = [];

function Found({ query }: { query?: string }) {
  const { matches, loading, failed, retry } = useMomentMentions(none, query);
  return (
    <button onClick={() => void retry()}>
      {loading ? 'searching' : failed ? 'failed' : matches.map(({ title }) => title).join()}
    </button>
  );
}

beforeEach(async () => {
  await service.reset();
  storeTokens(await service.signIn());
});

test('searches once the user stops typing, and again on request', async () => {
  await service.script('GET /moments', { status: 500 });
  for (const query of [undefined, 't', 'ti', 'tid', 'tides'])
    renderElement(<Found query={query} />);
  await expect.element(page.getByText('failed')).toBeVisible();
  await page.getByRole('button').click();
  await expect.element(page.getByText('Evening class: how tides work')).toBeVisible();
  const asked = (await service.requests()).filter(({ path }) => path.startsWith('/moments'));
  // One request for `tides`, which gets the scripted 500, and one for the retry. The shorter
  // queries are replaced before their pause of 250 ms ends.
  expect(asked).toHaveLength(2);
});
