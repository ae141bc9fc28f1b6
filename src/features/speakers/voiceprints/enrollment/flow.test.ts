/*
 * Checks how an enrollment message from the service is turned into the app's own object. Each case
 * changes a minimal valid message, builds it with the schema from JSON, and passes it to the
 * parser with no response headers.
 */
import { expect, test } from 'vitest';
import { fromJson } from '#schema/runtime.ts';
import { VoiceprintEnrollmentFlowSchema } from '#schema/vorlane/voiceprint/v1/enrollment_pb.ts';
import { parseVoiceprintEnrollmentFlow } from './flow.ts';

const read = (changed: object = {}) =>
  parseVoiceprintEnrollmentFlow(
    fromJson(VoiceprintEnrollmentFlowSchema, {
      flowId: 'f',
      state: 'collecting',
      revision: '1',
      ...changed,
    }),
    { headers: {} },
  );

const assessment = { assessmentId: 'a', action: 'pass', expiresAt: '2030-01-01T00:00:00Z' };

test('accepts new samples after the registration has failed', () => {
  // The job failed while the state is still "collecting", and it carries no `register` result, so
  // `result` stays undefined.
  const registrationJob = { status: 'DURABLE_JOB_STATUS_FAILED' };
  expect(read({ registrationJob })).toMatchObject({ registrationFailed: true, result: undefined });
  expect(read().subject).toBeUndefined();
});

// The last case has a job result, but of the case `merge`. The parser accepts only `register`, so
// it treats the completed enrollment as one without a result.
test.each<[string, object]>([
  ['Invalid enrollment flow', { revision: '0' }],
  ['Invalid enrollment flow', { state: 'paused' }],
  ['Invalid enrollment assessment', { slots: [{ assessment: { ...assessment, action: 'ok' } }] }],
  [
    'Invalid enrollment assessment',
    { slots: [{ assessment: { ...assessment, expiresAt: undefined } }] },
  ],
  ['Completed enrollment missing result', { state: 'completed', registrationJob: { merge: {} } }],
])('fails with "%s" (%o)', (problem, changed) => {
  expect(() => read(changed)).toThrow(problem);
});
