/*
 * Runs the correction store against a test service and follows corrections from submission to
 * their end, both in the store and in `localStorage`. Before each test, the user signs in, the
 * service is reset and the run of moment 1 is looked up. The tests of damaged storage and of map
 * revisions then work on the store directly, without submitting anything.
 */
import { service } from '#base/testing/service.ts';
import { beforeEach, expect, test } from 'vitest';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { momentsApi } from '#models/moments/api.ts';
import { resetSession } from '#transport/session/generation.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { speakerMapApi } from '#models/speakers/map/api.ts';
import { useSpeakerCorrectionStore } from '../speakerCorrectionStore.ts';
import { useVoiceprintStore } from '../voiceprints/store.ts';

/**
 * Holds the function and not its result, so each `store()` reads the state of that moment, which
 * the polling needs.
 */
const store = useSpeakerCorrectionStore.getState;
/**
 * A missing key reads as '{}', so the tests needn't tell a removed record from an empty one.
 */
const stored = () => localStorage.getItem('vorlane.speaker-corrections.v1.1') ?? '{}';
/**
 * Matches the end of the call, so requests that read a single correction by its id aren't counted.
 */
const asked = async () =>
  (await service.requests()).filter(({ call }) => call.endsWith('/speaker-corrections'));

let runId = '';

/** Returns the request that the correction dialog creates. */
async function correctionOf(key: string, display_name: string) {
  // Uses the current revision, because the service rejects a correction made for another one.
  const { revision, speakers } = await speakerMapApi.getSpeakerMap(runId);
  return {
    moment_id: 1,
    speaker_id: speakers[0]!.speaker_id,
    idempotency_key: key,
    expected_speaker_map_revision: revision,
    restore_separate_speaker: false,
    new_voiceprint: {
      display_name,
      subject: 'other' as const,
      link_relation_id: '',
      excluded_feature_ids: [],
      force_create: true,
    },
  };
}

async function signIn(): Promise<void> {
  resetSession();
  storeTokens(await service.signIn());
  // The cast allows a user with nothing but an id.
  useAuthStore.setState({ authed: true, user: { id: 1 } as never });
}

beforeEach(async () => {
  await signIn();
  await service.reset();
  // Without this capability, the service learns a voice from the moment, so the test needs no recording.
  await service.script('GET /voiceprints/review-capabilities', { status: 200, body: {} }, 9);
  runId = (await momentsApi.getMoment(1)).moment.summary_run_id!;
});

test('a correction names the speaker, creates a voiceprint, and is then removed from the device', async () => {
  await store().submit(runId, await correctionOf('first', 'Agnes'));
  expect(store().entries.first?.operation?.status).toBe('running');
  // A running correction must stay stored, because a reload at this point would otherwise lose it.
  expect(stored()).toContain('Agnes');
  await expect.poll(() => store().entries.first?.operation?.status).toBe('completed');
  expect(stored()).toBe('{}');
  await expect
    .poll(() => store().maps[runId]?.speakers.map((each) => each.display_name))
    .toContain('Agnes');
  await expect.poll(() => useVoiceprintStore.getState().items?.[0]?.display_name).toBe('Agnes');
});

test('sends a failed correction again after a reload, with the same idempotency key', async () => {
  await service.script('POST /moments/1/speaker-corrections', { status: 503 });
  await store().submit(runId, await correctionOf('lost', 'Ben'));
  // A 503 leaves the outcome open: the entry isn't rejected but has no operation either, so it
  // stays stored for another attempt.
  expect(store().entries.lost?.rejected).toBe(false);
  expect(store().entries.lost?.operation).toBeUndefined();

  // Simulate a new page, which knows only the stored corrections.
  const kept = stored();
  await signIn();
  expect(stored()).toBe('{}');
  localStorage.setItem('vorlane.speaker-corrections.v1.1', kept);
  store().activate();
  await expect.poll(() => store().entries.lost?.operation).toBeDefined();
  // One request is the failed one, the other is the repeat after `activate`.
  expect(await asked()).toHaveLength(2);
});

test("doesn't retry a correction for an outdated speaker map, and loads the new map", async () => {
  const correction = await correctionOf('stale', 'Cem');
  await store().submit(runId, { ...correction, expected_speaker_map_revision: '999' });
  // Unlike the 503 above, this answer is final, so the entry leaves the storage.
  expect(store().entries.stale?.rejected).toBe(true);
  expect(stored()).toBe('{}');
  await expect.poll(() => store().maps[runId]).toBeDefined();
});

// The last text is valid JSON, but its entry is stored under 'a' while its request has the key
// 'b'.
test.each(['[]', 'damaged', '{"a": {"run_id": "r", "request": {"idempotency_key": "b"}}}'])(
  'ignores the stored text %s',
  (damaged) => {
    localStorage.setItem('vorlane.speaker-corrections.v1.1', damaged);
    store().activate();
    expect(store().entries).toEqual({});
  },
);

test('keeps the newest speaker map of a run', () => {
  const map = {
    speakers: [],
    confirmed_speaker_ids: [],
    aliases: [],
    distinct_speakers: [],
  };
  // Revisions must be compared as numbers: as text, '9' would come after '10' and replace the
  // newer map.
  store().receiveMap('run', { ...map, revision: '10' });
  store().receiveMap('run', { ...map, revision: '9' });
  expect(store().maps.run?.revision).toBe('10');
});
