import { service } from '#base/testing/service.ts';
import { createMemoryRouter } from 'react-router';
import { RouterProvider } from 'react-router/dom';
import { beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { holdWaits, skipWaits } from '#base/testing/skipWaits.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { momentsApi } from '#models/moments/api.ts';
import { peopleApi } from '#models/people/api.ts';
import { useMomentStore } from '../momentStore.ts';
import { writeRecorder } from '#features/recorderState/recorderStore.ts';
import { firstTexts } from '#i18n/languages.ts';
import { appRoutes } from '#routing/paths.ts';
import { resetSession } from '#transport/session/generation.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import '#ui/styles/styles.css';
import { waitToOpen } from '#ui/dialogQueue/openingTurns.ts';
import { type ShowToast, ToastContext } from '#ui/toast/useToast.ts';
import { speakerMapApi } from '#models/speakers/map/api.ts';
import { MomentActivityWatchers } from './MomentActivityWatchers.tsx';
import { voiceprintApi } from '#features/speakers/voiceprints/api.ts';
import {
  closeVoiceprintEnrollmentPrompt,
  useVoiceprintEnrollmentPrompt,
} from '#features/speakers/voiceprints/enrollmentPrompt.ts';
import { claimSpeakerReviewAutoOpen } from './claimAutoOpen.ts';
import { speakerReviewEvents } from './reviewEvents.ts';

const momentId = 1;
const toasts = vi.fn();
let runId = '';

const name = page.getByRole('textbox', { name: 'Name' });
const confirm = page.getByRole('button', { name: 'Confirm' });
const mapNow = () => speakerMapApi.getSpeakerMap(runId);
const namesNow = async () => (await mapNow()).speakers.map(({ display_name }) => display_name);

beforeAll(() => firstTexts);
beforeEach(async () => {
  resetSession();
  localStorage.clear();
  toasts.mockClear();
  await service.reset();
  storeTokens(await service.signIn());
  useAuthStore.setState({ authed: true, user: { id: 1 } as never });
  runId = (await momentsApi.getMoment(momentId)).moment.summary_run_id!;
  // Nobody has named the two who speak there.
  const map = await mapNow();
  const nameless = map.speakers.map((speaker, index) => ({
    ...speaker,
    display_name: `Speaker ${index + 1}`,
  }));
  await speakerMapApi.updateSpeakerMap(runId, nameless, [], undefined, {
    ...map,
    confirmed_speaker_ids: [],
  });
  // Whether to keep a voice is a question of its own.
  await service.script('GET /suggestions', { status: 200, body: {} }, 99);
});

/** The user has just recorded the moment, and is somewhere else. */
function recordMoment(path: string = appRoutes.timeline) {
  const showToast: ShowToast = (message) => {
    toasts(message);
    return () => {};
  };
  const router = createMemoryRouter([{ path: '*', element: <MomentActivityWatchers /> }], {
    initialEntries: [path],
  });
  renderElement(
    <ToastContext value={showToast}>
      <RouterProvider router={router} />
    </ToastContext>,
  );
  writeRecorder({ lastSavedMomentId: momentId });
  return router;
}

test('whoever spoke in a recording is named, one after the other, wherever the user is', async () => {
  const letUserRead = holdWaits(800);
  recordMoment();
  await expect.element(name).toHaveAttribute('placeholder', 'Speaker 2');
  await page.getByRole('tab', { name: 'Me', exact: true }).click();
  await name.fill('Boris');
  letUserRead();
  await expect.element(confirm).not.toHaveAttribute('aria-disabled');
  await userEvent.keyboard('{Enter}');
  await expect.element(name).toHaveAttribute('placeholder', 'Speaker 1');
  // A late second press is not meant for the next speaker.
  await userEvent.keyboard('{Enter}');
  // One of them is the user, so the next one is somebody else.
  await expect
    .element(page.getByRole('tab', { name: 'Someone else', selected: true }))
    .toBeVisible();
  await expect.element(name).toHaveFocus();
  await userEvent.keyboard('Agnes');
  letUserRead();
  await confirm.click();
  await expect.element(name).not.toBeInTheDocument();
  const { speakers, confirmed_speaker_ids } = await mapNow();
  expect(speakers).toMatchObject([{ display_name: 'Agnes' }, { display_name: 'Boris' }, {}]);
  expect(confirmed_speaker_ids).toHaveLength(3);
});

test('a speaker is heard, also when the whole recording has taken the place of its beginning', async () => {
  const { getMoment } = momentsApi;
  const download_url = `${service.address}/objects/gone`;
  vi.spyOn(momentsApi, 'getMoment').mockImplementationOnce(async (...asked) => {
    const detail = await getMoment(...asked);
    return { ...detail, recording: { ...detail.recording!, download_url } };
  });
  const items = [{ speaker: { speakerId: 'speaker-1', displayName: 'Speaker 1' } }];
  const unheard = { status: 200, body: { prompt: { momentId, reviewId: 'r', items } } };
  await service.script(`GET /moments/${momentId}/speaker-review`, unheard, 99);
  recordMoment();
  // By now they have another name than when the service made its review.
  await expect.element(name).toHaveAttribute('placeholder', 'Speaker 3');
  const sound = () => document.querySelector('audio')?.readyState;
  await expect.poll(sound).toBeGreaterThan(0);
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument();
});

test('who gives up a voiceprint can say another name', async () => {
  const asked = () => useVoiceprintEnrollmentPrompt.getState().prompt;
  recordMoment();
  // Only of their own voice is anybody asked for more.
  await page.getByRole('tab', { name: 'Me', exact: true }).click();
  await name.fill('Agnes');
  await page.getByRole('button', { name: 'Remember this voice' }).click();
  await expect.poll(asked).toMatchObject({ input: { display_name: 'Agnes' } });
  closeVoiceprintEnrollmentPrompt(asked()!.id);
  await name.fill('Alma');
  await page.getByRole('button', { name: 'Remember this voice' }).click();
  await expect.poll(() => asked()?.input.display_name).toBe('Alma');
  closeVoiceprintEnrollmentPrompt(asked()!.id);
});

test('with its speaker, a voice gets its name that the service suggests to keep', async () => {
  await service.reset();
  await service.script('GET /voiceprints/review-capabilities', { status: 200, body: {} }, 9);
  recordMoment();
  const keepsVoice = page.getByRole('checkbox', { name: 'Recognize this voice from now on' });
  await expect.element(page.getByText('Enter a name first')).toBeVisible();
  await expect.element(keepsVoice).not.toBeInTheDocument();
  await name.fill('Boris');
  await expect.element(keepsVoice).toBeChecked();
  await confirm.click();
  const voices = async () =>
    (await voiceprintApi.listVoiceprints()).map(({ display_name }) => display_name);
  await expect.poll(voices).toContain('Boris');
  await expect.poll(() => toasts.mock.calls).toContainEqual(['Added']);
});

test('a name is saved over what others have changed, and the user is told when that fails too', async () => {
  const conflict = { status: 409, body: { code: 'SPEAKER_MAP_CONFLICT' } };
  const change = `PATCH /summary/runs/${runId}/speaker-map`;
  recordMoment();
  await name.fill('Agnes');
  await service.script(change, conflict, 2);
  await confirm.click();
  await expect
    .poll(() => toasts.mock.lastCall)
    .toEqual(['The speakers have changed in the meantime. Check the name and save again.']);
  await expect.element(name).toHaveValue('Agnes');
  await service.script(change, conflict);
  await confirm.click();
  await expect.poll(namesNow).toContain('Agnes');
});

test('a name that somebody else has given meanwhile is replaced only by who has seen it', async () => {
  skipWaits(10_000);
  recordMoment();
  await name.fill('Agnes');
  const map = await mapNow();
  const theirs = map.speakers.map((speaker) => ({ ...speaker, display_name: 'Boris' }));
  await speakerMapApi.updateSpeakerMap(runId, theirs, [], undefined, map);
  // The page finds out, and the speaker under the hand stays the same.
  const question = () => useMomentStore.getState().speakerReviews[momentId];
  await expect.poll(question).toBeUndefined();
  await expect.element(name).toHaveValue('Agnes');
  await confirm.click();
  await expect
    .poll(() => toasts.mock.calls)
    .toContainEqual(['The speakers have changed in the meantime. Check the name and save again.']);
  expect(await namesNow()).not.toContain('Agnes');
  await confirm.click();
  await expect.poll(namesNow).toContain('Agnes');
});

test('a speaker whom the run does not know stays unnamed, and the user knows', async () => {
  const items = [{ speaker: { speakerId: 'ghost' } }];
  const review = { status: 200, body: { prompt: { momentId, reviewId: 'r', items } } };
  await service.script(`GET /moments/${momentId}/speaker-review`, review, 99);
  recordMoment();
  await name.fill('Casper');
  await confirm.click();
  await expect.poll(() => toasts.mock.lastCall).toEqual(['Couldn’t save. Please try again.']);
  await expect.element(name).toHaveValue('Casper');
});

test('nobody is asked in the middle of a sentence', async () => {
  const note = document.body.appendChild(document.createElement('textarea'));
  onTestFinished(() => note.remove());
  await userEvent.type(note, 'We agreed that');
  recordMoment();
  await expect.poll(() => useMomentStore.getState().speakerReviews[momentId]).toBeDefined();
  await userEvent.type(note, ' Boris calls the mill');
  await expect.element(name).not.toBeInTheDocument();
  expect(note.value).toBe('We agreed that Boris calls the mill');
  note.blur();
  await expect.element(name).toBeVisible();
});

test.each([appRoutes.record, appRoutes.conferenceRecord('days', 2)])(
  'a question waits until the user has left the page where they have recorded (%s)',
  async (path) => {
    const router = recordMoment(path);
    await expect.poll(() => useMomentStore.getState().speakerReviews[momentId]).toBeDefined();
    // Long enough for the question to open.
    await new Promise((resolve) => setTimeout(resolve, 600));
    await expect.element(name).not.toBeInTheDocument();
    await router.navigate(appRoutes.timeline);
    await expect.element(name).toHaveValue('');
  },
);

test('nobody is asked before it is known what a confirmation would say', async () => {
  await service.reset();
  await service.hold('GET /suggestions');
  recordMoment();
  await expect.poll(() => useMomentStore.getState().speakerReviews[momentId]).toBeDefined();
  // Long enough for the question to open.
  await new Promise((resolve) => setTimeout(resolve, 600));
  await expect.element(name).not.toBeInTheDocument();
  await service.release();
  await expect.element(name).toBeVisible();
});

test('whoever names nobody has answered, too', async () => {
  recordMoment();
  const skip = page.getByRole('button', { name: 'Skip' });
  await expect.element(name).toHaveAttribute('placeholder', 'Speaker 2');
  await skip.click();
  await expect.element(name).toHaveAttribute('placeholder', 'Speaker 1');
  await skip.click();
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  let isFree = false;
  onTestFinished(waitToOpen(() => (isFree = true)));
  await expect.poll(() => isFree).toBe(true);
});

test('a question about a recording that is deleted elsewhere goes away', async () => {
  skipWaits(10_000);
  recordMoment();
  await expect.element(name).toBeVisible();
  const body = { commonCode: 'COMMON_ERROR_CODE_NOT_FOUND' };
  await service.script(`GET /moments/${momentId}*`, { status: 404, body }, 99);
  await expect.element(name).not.toBeInTheDocument();
});

test('a review that is told its id late goes on, and is not offered a second time', async () => {
  const items = [{ speaker: { speakerId: 'speaker-1', displayName: 'Speaker 1' } }];
  const unnamed = { status: 200, body: { prompt: { momentId, items } } };
  await service.script(`GET /moments/${momentId}/speaker-review`, unnamed, 99);
  recordMoment();
  await name.fill('Agnes');
  const known = useMomentStore.getState().speakerReviews[momentId]!;
  const announce = (review_id: string) =>
    speakerReviewEvents.dispatchEvent(
      new CustomEvent('ready', { detail: { ...known, review_id } }),
    );
  announce('first');
  await expect
    .poll(() => useMomentStore.getState().speakerReviews[momentId]?.review_id)
    .toBe('first');
  await expect.element(name).toHaveValue('Agnes');
  expect(claimSpeakerReviewAutoOpen(momentId, 1, 'first')).toBe(false);
  expect(claimSpeakerReviewAutoOpen(momentId, 1)).toBe(false);
  announce('second');
  await expect.element(name).toHaveAttribute('placeholder', 'Speaker 3');
});

test('whoever was taken for somebody else loses that person and their voice with the name', async () => {
  const { relation_id } = await peopleApi.createProfileRelation({ person_name: 'Anna', roles: [] });
  const map = await mapNow();
  const snapshot = { feature_id: 'voice', display_name_snapshot: 'Anna' };
  const taken = map.speakers.map((speaker) => ({
    ...speaker,
    relation_id,
    voiceprint_resolution: { kind: 'userConfirmed' as const, ...snapshot },
  }));
  await speakerMapApi.updateSpeakerMap(runId, taken, [], undefined, map);
  recordMoment();
  const called = async (display_name: string) => {
    await name.fill(display_name);
    await confirm.click();
    await expect.poll(namesNow).toContain(display_name);
    const { speakers } = await mapNow();
    return speakers.find((speaker) => speaker.display_name === display_name);
  };
  expect(await called('Anna')).toMatchObject({ relation_id, voiceprint_resolution: snapshot });
  await expect.element(name).toHaveAttribute('placeholder', 'Speaker 1');
  expect(await called('Ben')).toMatchObject({
    relation_id: undefined,
    voiceprint_resolution: undefined,
  });
});
