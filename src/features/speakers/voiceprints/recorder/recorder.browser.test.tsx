import { service } from '#base/testing/service.ts';
import { renderElement } from '#base/testing/renderElement.ts';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { storeTokens } from '#transport/session/tokens.ts';
import { voiceprintApi } from '../api.ts';
import { DirectVoiceprintRecorder } from './DirectVoiceprintRecorder.tsx';

// Browsers play sound only after the user has interacted with the page.
beforeAll(() => userEvent.click(document.body));

beforeEach(async () => {
  storeTokens(await service.signIn());
  await service.reset();
});

const button = (name: string) => page.getByRole('button', { name });
/** Clicks without waiting. On a busy machine, a normal click could come so late that a short sound is already over. */
const press = (name: string) => (button(name).element() as HTMLElement).click();
const registrations = async () =>
  (await service.requests()).filter(({ path }) => path === '/voiceprint-registration-jobs');

async function record(seconds: number): Promise<void> {
  await button('Start recording').click();
  await expect
    .poll(() => Number(document.querySelector('[role=progressbar]')?.ariaValueNow))
    .toBeGreaterThanOrEqual(seconds);
  press('Stop');
}

test('records, plays and saves a voice sample, and retries with the same idempotency key', async () => {
  const onRegistered = vi.fn();
  renderElement(
    <DirectVoiceprintRecorder defaultDisplayName="Agnes" onRegistered={onRegistered} />,
  );
  // The browser's fake microphone beeps twice a second. In one second, there may be too little sound for a voice.
  await record(2);
  await expect
    .element(page.getByText('Too short. Please record at least 5 seconds.'))
    .toBeVisible();
  await expect.element(button('Save')).toBeDisabled();

  await button('Record again').click();
  await record(5);
  await expect.element(button('Listen')).toBeVisible();
  press('Listen');
  await vi.waitFor(() => press('Stop'), 60_000);
  await service.script('POST /voiceprint-registration-jobs', { status: 503 });
  await button('Save').click();
  await expect.poll(registrations).toHaveLength(1);
  await button('Save').click();
  await expect.poll(() => onRegistered.mock.calls.length).toBe(1);
  const [voiceprint] = await voiceprintApi.listVoiceprints();
  expect(voiceprint).toMatchObject({ display_name: 'Agnes', subject: 'self' });
  const keys = (await registrations()).map(
    ({ body }) => (body as { idempotency: { key: string } }).idempotency.key,
  );
  expect(keys).toHaveLength(2);
  expect(new Set(keys).size).toBe(1);
});
