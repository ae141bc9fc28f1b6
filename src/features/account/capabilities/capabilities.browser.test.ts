/*
 * Checks how the capability store interprets responses without capabilities: some mean that there
 * is no assistant, others that the request failed.
 */
import { beforeEach, expect, test } from 'vitest';
import { service } from '#base/testing/service.ts';
import { resetSession } from '#transport/session/generation.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { useAssistantCapabilityStore } from './capabilityStore.ts';

// The store's load skips the request once its status is 'ready', so the cases must not share a
// session.
beforeEach(async () => {
  resetSession();
  storeTokens(await service.signIn());
});

// Only 400 leaves the answer unknown and counts as a failure.
test.each([
  [204, { status: 'ready', known: true, failures: 0 }],
  [404, { status: 'ready', known: true, failures: 0 }],
  [501, { status: 'ready', known: true, failures: 0 }],
  [400, { status: 'failed', known: false, failures: 1 }],
])('handles status %i in response to the request for capabilities', async (status, known) => {
  await service.script('GET /assistant/capabilities', { status });
  await useAssistantCapabilityStore.getState().load();
  const state = useAssistantCapabilityStore.getState();
  expect(state).toMatchObject(known);
  expect(state.capabilities.agent).toBe(false);
});
