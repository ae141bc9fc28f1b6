/*
 * Checks that a mounted component picks up suggestions that are created while it is on screen. The
 * moment is held in processing and the first load gets an empty answer. After the release, polling
 * the status reloads the moment store, and the change from processing to done makes the hook
 * request the suggestions again.
 */
import { service } from '#base/testing/service.ts';
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { momentsApi } from '#models/moments/api.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { useMomentStore } from './momentStore.ts';
import { knownMoment } from './store/state.ts';
import { useMomentSuggestions } from './useMomentSuggestions.ts';

async function statusOf(momentId: number) {
  // Reload first, because the hook notices the end of the processing only through a change in this
  // store.
  await useMomentStore.getState().loadMoments();
  return knownMoment(useMomentStore.getState(), momentId)?.status;
}

function Kinds({ momentId }: { momentId: number }) {
  const { suggestions, settled } = useMomentSuggestions(momentId);
  return <output>{settled && `found ${suggestions.map(({ kind }) => kind).join(' ')}`}</output>;
}

test('finds the suggestions that the service creates at the end of the processing', async () => {
  const tokens = await service.signIn();
  storeTokens(tokens);
  await service.holdProcessing();
  const sources = [{ type: 'text' as const, text: 'I will oil the windlass' }];
  const { id } = await momentsApi.createMoment({ title: 'Windlass', sources });
  await service.post(`/moments/${id}/processing-jobs`, {}, tokens.access_token);
  expect(await statusOf(id)).toBe('processing');
  // The empty answer lets the first load settle without suggestions, so a kind that appears later
  // must come from another request.
  await service.script('GET /suggestions', { status: 200, body: {} });
  renderElement(<Kinds momentId={id} />);
  const kinds = page.getByRole('status');
  // The anchors matter: without them, the pattern would also accept a text that already lists a
  // kind.
  await expect.element(kinds).toHaveTextContent(/^found$/);
  await service.release();
  await expect.poll(() => statusOf(id)).toBe('done');
  await expect.element(kinds).toHaveTextContent('found user_todo');
});
