/*
 * Follows a request for a voiceprint from `requestVoiceprintEnrollment` through the stored prompt
 * to the rendered sheet and back to the caller. If the service doesn't assess samples, or the
 * voice is another person's, the promise settles without a prompt. Otherwise it stays open until
 * the sheet or a session reset closes the prompt. Scripted answers replace single endpoints of the
 * test service, so a script must be in place before the call that needs it.
 */
import { service } from '#base/testing/service.ts';
import { skipWaits } from '#base/testing/skipWaits.ts';
import { renderElement } from '#base/testing/renderElement.ts';
import { beforeEach, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { durableJobPollInterval } from '#transport/calls/durableJobs.ts';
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
/**
 * The empty body doesn't report support for assessment, so the next request registers the sample
 * directly and opens no prompt.
 */
const directly = () =>
  service.script('GET /voiceprints/review-capabilities', { status: 200, body: {} });
const isAsked = () => useVoiceprintEnrollmentPrompt.getState().prompt !== undefined;

beforeEach(async () => {
  skipWaits(durableJobPollInterval);
  // The prompt store outlives a test. This reset rejects a prompt that an earlier test has left
  // open, which would otherwise make the next request fail with "Enrollment already open".
  resetSession();
  storeTokens(await service.signIn());
  await service.reset();
});

test("creates the voiceprint at once if the service doesn't assess samples", async () => {
  await directly();
  const result = await requestVoiceprintEnrollment(speaker);
  expect(result).toEqual({ voiceprint: expect.objectContaining({ display_name: 'Agnes' }) });
  expect(isAsked()).toBe(false);
});

test("doesn't ask the user for more samples of another person's voice", async () => {
  // The capabilities aren't scripted here. It is `subject: 'other'` together with the source kind
  // "moment" that selects direct registration, and the missing `flowId` shows that no assessment
  // took place.
  const { voiceprint, flowId } = await requestVoiceprintEnrollment({
    ...speaker,
    subject: 'other',
  });
  expect([voiceprint.display_name, flowId]).toEqual(['Agnes', undefined]);
  expect(isAsked()).toBe(false);
});

test("adds a sample after the user has confirmed it, and doesn't ask again for the same sample", async () => {
  // Meant for the first request only, which creates the voiceprint. The request with `more` must
  // open the sheet, because `confirm` clicks in it.
  await directly();
  const { voiceprint } = await requestVoiceprintEnrollment(speaker);
  renderElement(<VoiceprintEnrollmentSheet />);
  const more = { ...speaker, merge_into_feature_id: voiceprint.feature_id };
  const confirm = async () => {
    await page.getByRole('checkbox').click();
    await page.getByRole('button', { name: 'Save voiceprint' }).click();
  };
  // The request settles only after the sheet has closed the prompt, so the clicks must run
  // alongside it. Awaiting the request first would hang.
  const [{ flowId, voiceprint: changed }] = await Promise.all([
    requestVoiceprintEnrollment(more),
    confirm(),
  ]);
  expect(changed).toMatchObject({ feature_id: voiceprint.feature_id, sample_count: 2 });
  // Nobody clicks this time, so the request can only resolve if the sheet needs no confirmation.
  // The equal `flowId` shows that it came back to the same enrollment.
  expect(await requestVoiceprintEnrollment(more)).toMatchObject({ flowId });
});

test('lets the user record a sample again if its assessment has expired', async () => {
  const flow = { flowId: 'late', state: 'collecting', revision: '2', targetFeatureId: 'f' };
  // Derived from the current time, so that the assessment has two seconds left whenever the test
  // runs.
  const expiresAt = new Date(Date.now() + 2000).toISOString();
  const assessment = { assessmentId: 'a', action: 'pass', expiresAt };
  const slots = [{ slot: 1, status: 'DURABLE_JOB_STATUS_COMPLETED', assessment }];
  const voiceprint = { featureId: 'f', status: 'VOICEPRINT_STATUS_ACTIVE' };
  await service.script('GET /voiceprints/f', { status: 200, body: { voiceprint } });
  const answer = { status: 200, body: { ...flow, slots } };
  await service.script('POST /voiceprint-enrollment-flows', answer);
  // Answers a call below the flow with the same body as its creation, so that the state and the
  // revision don't move on.
  await service.script('POST /voiceprint-enrollment-flows/late/*', answer);
  renderElement(<VoiceprintEnrollmentSheet />);
  // Nothing in this test settles the request. The empty handler catches the rejection that the
  // next session reset causes, which would otherwise be reported as unhandled.
  requestVoiceprintEnrollment({ ...speaker, merge_into_feature_id: 'f' }).catch(() => {});
  await expect.element(page.getByRole('button', { name: 'Start recording' })).toBeVisible();
});

test("doesn't start a new enrollment after the user has cancelled", async () => {
  renderElement(<VoiceprintEnrollmentSheet />);
  requestVoiceprintEnrollment(speaker).catch(() => {});
  await expect.element(page.getByText('Sample 2 of 3: Good')).toBeVisible();
  await page.getByRole('button', { name: 'Start over' }).click();
  await expect.element(page.getByText('Sample 2 of 3: Good')).not.toBeInTheDocument();
  // A request that must not happen can't be awaited, so the test leaves time for a second
  // enrollment to reach the service before it counts.
  await new Promise((resolve) => setTimeout(resolve, 300));
  const begun = (await service.requests()).filter(
    ({ call }) => call === 'POST /voiceprint-enrollment-flows',
  );
  expect(begun).toHaveLength(1);
});

test('fails with an AbortError if the user closes the sheet', async () => {
  renderElement(<VoiceprintEnrollmentSheet />);
  // The expectation is attached before the sheet is closed, so that the rejection already has a
  // handler when it occurs.
  const stopped = expect(requestVoiceprintEnrollment(speaker)).rejects.toMatchObject({
    name: 'AbortError',
  });
  await expect.element(page.getByText('Sample 2 of 3: Good')).toBeVisible();
  await page.getByRole('button', { name: 'Close' }).click();
  await stopped;
});

test('allows only one open request for samples, and cancels the request when the session ends', async () => {
  const stopped = expect(requestVoiceprintEnrollment(speaker)).rejects.toThrow('cancelled');
  // The prompt is stored only after the capabilities have arrived. Without this wait, the second
  // request could store its prompt first, and the first one would fail instead.
  await expect.poll(isAsked).toBe(true);
  await expect(requestVoiceprintEnrollment(speaker)).rejects.toThrow('Enrollment already open');
  // The reset listener closes the prompt without a result, which rejects the first request with
  // "Enrollment cancelled".
  resetSession();
  await stopped;
  expect(isAsked()).toBe(false);
});
