/*
 * Takes one enrollment from its creation to the finished voiceprint, by way of a rejected sample
 * and a commit that comes too early. Each reply replaces `flow`, so the next call sends the
 * current revision.
 */
import { service } from '#base/testing/service.ts';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { storeTokens } from '#transport/session/tokens.ts';
import { voiceprintEnrollmentApi } from './api.ts';
import type { VoiceprintEnrollmentFlow } from './flow.ts';
import { isFlowProcessing, isFlowReadyToCommit } from './slots.ts';

const speaker = { source_kind: 'moment', moment_id: 1, speaker_id: 'speaker-1' } as const;
/**
 * A new `Uint8Array` holds only zeros, which is silence.
 */
const silence = { pcm: new Uint8Array(32_000), sample_rate: 16_000 };

beforeEach(async () => {
  storeTokens(await service.signIn());
  await service.reset();
});

afterEach(() => vi.restoreAllMocks());

/**
 * Asks again without a pause until nothing is being processed. A flow that is already settled is
 * returned without a request.
 */
async function settled(flow: VoiceprintEnrollmentFlow): Promise<VoiceprintEnrollmentFlow> {
  let latest = flow;
  while (isFlowProcessing(latest))
    latest = await voiceprintEnrollmentApi.getVoiceprintEnrollment(flow.id);
  return latest;
}

test('creates a voiceprint from three good samples, even if the clock of the device is wrong', async () => {
  // Keeps the real clock. If the mock called `Date.now` itself, it would call itself without end.
  const now = Date.now.bind(Date);
  // Puts the device one hour ahead.
  vi.spyOn(Date, 'now').mockImplementation(() => now() + 3_600_000);
  let flow = await voiceprintEnrollmentApi.createVoiceprintEnrollment({
    displayName: 'Bo',
    subject: 'other',
    targetFeatureId: '',
    relationId: '',
    key: 'bo',
  });
  expect(flow).toMatchObject({ state: 'collecting', subject: 'other', slots: [] });
  const assess = async (slot: number, sample: typeof speaker | typeof silence) => {
    // Sample 1 is assessed twice, so the slot number alone would give both attempts the same key.
    const key = `${slot} ${flow.revision}`;
    flow = await settled(
      await voiceprintEnrollmentApi.assessVoiceprintEnrollment(flow, slot, sample, key),
    );
  };
  await assess(1, silence);
  expect(flow.slots[0]!.assessment).toMatchObject({
    action: 'reject',
    reasons: ['audio_empty_silent_or_too_short'],
  });
  await expect(voiceprintEnrollmentApi.commitVoiceprintEnrollment(flow, 'early')).rejects.toThrow(
    'Assessment must be renewed',
  );
  await assess(3, speaker);
  await assess(2, speaker);
  // Samples 2 and 3 are accepted, but sample 1 is still the rejected silence.
  expect(isFlowReadyToCommit(flow)).toBe(false);
  await assess(1, speaker);
  expect(isFlowReadyToCommit(flow)).toBe(true);

  flow = await settled(await voiceprintEnrollmentApi.commitVoiceprintEnrollment(flow, 'commit'));
  expect(flow).toMatchObject({
    state: 'completed',
    result: { display_name: 'Bo', sample_count: 3 },
  });
});
