import { service } from '#base/testing/service.ts';
import { draw } from '#base/testing/draw.ts';
import { beforeEach, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { resetSession } from '#transport/session/generation.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import type { VoiceprintEnrollmentInput } from './enrollmentInput.ts';
import { requestVoiceprintEnrollment, useVoiceprintEnrollmentPrompt } from './enrollmentPrompt.ts';
import { VoiceprintEnrollmentSheet } from './VoiceprintEnrollmentSheet.tsx';

const speaker: VoiceprintEnrollmentInput = {
  source_kind: 'moment',
  moment_id: 1,
  speaker_id: 'speaker-1',
  display_name: 'Agnes',
};
const directly = () =>
  service.script('GET /voiceprints/review-capabilities', { status: 200, body: {} });
const isAsked = () => useVoiceprintEnrollmentPrompt.getState().prompt !== undefined;

beforeEach(async () => {
  resetSession();
  storeTokens(await service.signIn());
  await service.reset();
});

test('a service that assesses no samples makes the voiceprint at once', async () => {
  await directly();
  const result = await requestVoiceprintEnrollment(speaker);
  expect(result).toEqual({ voiceprint: expect.objectContaining({ display_name: 'Agnes' }) });
  expect(isAsked()).toBe(false);
});

test('a sample is added when the user has confirmed it, and the same one is not asked for twice', async () => {
  await directly();
  const { voiceprint } = await requestVoiceprintEnrollment(speaker);
  draw(<VoiceprintEnrollmentSheet />);
  const more = { ...speaker, merge_into_feature_id: voiceprint.feature_id };
  const confirm = async () => {
    await page.getByRole('checkbox').click();
    await page.getByRole('button', { name: 'Save voiceprint' }).click();
  };
  const [{ flowId, voiceprint: changed }] = await Promise.all([
    requestVoiceprintEnrollment(more),
    confirm(),
  ]);
  expect(changed).toMatchObject({ feature_id: voiceprint.feature_id, sample_count: 2 });
  expect(await requestVoiceprintEnrollment(more)).toMatchObject({ flowId });
});

test('who closes the question does not want a voiceprint', async () => {
  draw(<VoiceprintEnrollmentSheet />);
  const stopped = expect(requestVoiceprintEnrollment(speaker)).rejects.toMatchObject({
    name: 'AbortError',
  });
  await expect.element(page.getByText('Sample 2 of 3: Good')).toBeVisible();
  await page.getByRole('button', { name: 'Close' }).click();
  await stopped;
});

test('there is one question at a time, and none after signing out', async () => {
  const stopped = expect(requestVoiceprintEnrollment(speaker)).rejects.toThrow('cancelled');
  await expect.poll(isAsked).toBe(true);
  await expect(requestVoiceprintEnrollment(speaker)).rejects.toThrow('Enrollment already open');
  resetSession();
  await stopped;
  expect(isAsked()).toBe(false);
});
