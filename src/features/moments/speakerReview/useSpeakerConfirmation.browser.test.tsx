/*
 * Runs `useSpeakerReview` against a test service and checks how names given outside the review
 * reach the stored speaker map. A small component hands `confirmCurrent` to the tests as `rename`,
 * and `speakersNow` reads the result back from the service. Session, service and speaker map are
 * set up again before each test, so that names from one test don't leak into the next.
 */
import { service } from '#base/testing/service.ts';
import { useLayoutEffect } from 'react';
import { beforeEach, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import { speakerMapApi } from '#models/speakers/map/api.ts';
import { resetSession } from '#transport/session/generation.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { ToastProvider } from '#ui/toast/ToastProvider.tsx';
import { useMomentStore } from '../momentStore.ts';
import { readReviewedMoment } from './saveSpeaker.ts';
import { useSpeakerReview } from './useSpeakerReview.ts';

const momentId = 1;
let runId = '';
let rename: (speakerId: string, displayName: string) => Promise<boolean>;

function Review({ detail }: { detail: MomentDetail }) {
  const { confirmCurrent } = useSpeakerReview(momentId, detail);
  useLayoutEffect(() => {
    rename = (speakerId, displayName) => confirmCurrent({ speakerId, displayName });
  }, [confirmCurrent]);
  return null;
}

/** Returns the speakers as "id name subject". */
const speakersNow = async () =>
  (await speakerMapApi.getSpeakerMap(runId)).speakers
    .map(({ speaker_id, display_name, subject }) => `${speaker_id} ${display_name} ${subject}`)
    .toSorted();

beforeEach(async () => {
  resetSession();
  await service.reset();
  storeTokens(await service.signIn());
  // The same name as that of speaker-1 below, which the last test needs to recognise the user.
  useAuthStore.setState({ authed: true, user: { id: 1, username: 'Kate' } as never });
  const detail = await readReviewedMoment(momentId);
  runId = detail.moment.summary_run_id!;
  const map = await speakerMapApi.getSpeakerMap(runId);
  // Only speaker-1 is the user. The others are named after their ids, so an unchanged speaker-3
  // reads "speaker-3 speaker-3 other".
  const speakers = map.speakers.map(({ speaker_id }) =>
    speaker_id === 'speaker-1'
      ? { speaker_id, display_name: 'Kate', subject: 'self' as const }
      : { speaker_id, display_name: speaker_id, subject: 'other' as const },
  );
  await speakerMapApi.updateSpeakerMap(runId, speakers, [], undefined, map);
  renderElement(
    <ToastProvider>
      <Review detail={await readReviewedMoment(momentId)} />
    </ToastProvider>,
  );
});

test('saves a new name while another one is being saved', async () => {
  // Holds back the write of 'Boris' while 'Cyril' is requested. The saves run in turn, so the
  // second one reads a map that already contains 'Boris'. Side by side, both could start from the
  // same map and conflict.
  await service.hold(`PATCH /summary/runs/${runId}/speaker-map`);
  const first = rename('speaker-2', 'Boris');
  const second = rename('speaker-3', 'Cyril');
  await service.release();
  expect(await Promise.all([first, second])).toEqual([true, true]);
  expect(await speakersNow()).toEqual([
    'speaker-1 Kate self',
    'speaker-2 Boris other',
    'speaker-3 Cyril other',
  ]);
});

test('reports a new name as saved only when the page shows it', async () => {
  // Opens the moment, so that `currentDetail` is there to be refreshed after the save.
  await useMomentStore.getState().loadMoment(momentId);
  await rename('speaker-2', 'Boris');
  // Read without polling, because `rename` resolves only after the moment has been refreshed.
  const { currentDetail } = useMomentStore.getState();
  const names = currentDetail!.editable_transcript!.segments.map(
    ({ speaker_display_name }) => speaker_display_name,
  );
  expect(names).toContain('Boris');
});

test('asks users who get a different name whether they are still themselves', async () => {
  await rename('speaker-1', 'Katherine Lang');
  expect(await speakersNow()).toContain('speaker-1 Katherine Lang other');
  // The button saves the details from before the change again, but with the name now stored, so
  // 'Katherine Lang' stays and `self` returns.
  await page.getByRole('button', { name: 'That’s me' }).click();
  // Polls, because the click doesn't wait for the save that it starts.
  await expect.poll(speakersNow).toContain('speaker-1 Katherine Lang self');
});

test('recognises the user by exactly their name, unless another speaker is the user', async () => {
  await rename('speaker-2', 'Kate');
  // speaker-1 is still the user here, so the matching name alone doesn't make speaker-2 the user.
  expect(await speakersNow()).toContain('speaker-2 Kate other');
  // Takes `self` away from speaker-1 first. With no user left among the speakers, the name 'Kate'
  // brings it back.
  await rename('speaker-1', 'Anna');
  await rename('speaker-1', 'Kate');
  expect(await speakersNow()).toContain('speaker-1 Kate self');
});
