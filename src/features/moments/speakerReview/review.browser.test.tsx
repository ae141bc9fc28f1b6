/*
 * Tests the review of a recorded moment in a real browser, against a test service whose answers
 * can be scripted, held and released. Before each test, the user is signed in and the speakers of
 * the moment lose their names. A test then calls `recordMoment`, which renders the watchers and
 * reports a saved recording, and works with the dialog as a user would. Results are read from the
 * page, the toasts, the stores or the service. Scripts for the first review have to be set before
 * `recordMoment`.
 */
import { service } from '#base/testing/service.ts';
import { createMemoryRouter } from 'react-router';
import { RouterProvider } from 'react-router/dom';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { holdWaits, skipWaits } from '#base/testing/skipWaits.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { momentsApi } from '#models/moments/api.ts';
import { peopleApi } from '#models/people/api.ts';
import { useMomentStore } from '../momentStore.ts';
import { writeRecorder } from '#features/recorderState/recorderStore.ts';
import { appRoutes } from '#routing/paths.ts';
import { resetSession } from '#transport/session/generation.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import '#ui/styles/styles.css';
import { waitToOpen } from '#ui/dialogQueue/openingTurns.ts';
import { type ShowToast, ToastContext } from '#ui/toast/useToast.ts';
import { speakerMapApi } from '#models/speakers/map/api.ts';
import { MomentActivityWatchers } from './MomentActivityWatchers.tsx';
import { voiceprintReviewApi } from '#features/speakers/review/api.ts';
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

/**
 * Locators search the page anew at each use, so this is the field of whichever speaker is being
 * asked about.
 */
const name = page.getByRole('textbox', { name: 'Name' });
const confirm = page.getByRole('button', { name: 'Confirm' });
const mapNow = () => speakerMapApi.getSpeakerMap(runId);
const namesNow = async () => (await mapNow()).speakers.map(({ display_name }) => display_name);

beforeEach(async () => {
  resetSession();
  // Reviews leave data here, such as names that could not be saved, which must not reach the next
  // test.
  localStorage.clear();
  toasts.mockClear();
  await service.reset();
  storeTokens(await service.signIn());
  // The same user id is passed to `claimSpeakerReviewAutoOpen` further down.
  useAuthStore.setState({ authed: true, user: { id: 1 } as never });
  runId = (await momentsApi.getMoment(momentId)).moment.summary_run_id!;
  // Remove the names of the speakers, so that the service asks about them.
  const map = await mapNow();
  // Gives the speakers numbered names in the order of the map: Speaker 1, Speaker 2 and so on. The
  // dialog shows such a name as a placeholder and leaves the field empty.
  const nameless = map.speakers.map((speaker, index) => ({
    ...speaker,
    display_name: `Speaker ${index + 1}`,
  }));
  await speakerMapApi.updateSpeakerMap(runId, nameless, [], undefined, {
    ...map,
    confirmed_speaker_ids: [],
  });
  // Return no suggestions, because those to create a voiceprint have their own test.
  await service.script('GET /suggestions', { status: 200, body: {} }, 99);
});

/** Simulates a user who has just recorded the moment and is now on another page. */
function recordMoment(path: string = appRoutes.timeline) {
  // Records only the message. A toast function has to return a function, so this one returns one
  // that does nothing.
  const showToast: ShowToast = (message) => {
    toasts(message);
    return () => {};
  };
  // The single route matches every path, so the watchers stay mounted when a test navigates.
  const router = createMemoryRouter([{ path: '*', element: <MomentActivityWatchers /> }], {
    initialEntries: [path],
  });
  renderElement(
    <ToastContext value={showToast}>
      <RouterProvider router={router} />
    </ToastContext>,
  );
  // The watchers get no props. They learn about the moment from the recorder store.
  writeRecorder({ lastSavedMomentId: momentId });
  return router;
}

/** Holds the request that saves the next name. Returns a function that waits for this request and refuses it. */
async function holdNextSave(): Promise<() => Promise<void>> {
  const change = `PATCH /summary/runs/${runId}/speaker-map`;
  const isSent = async () => (await service.requests()).some(({ call }) => call === change);
  // Has to come before the new script, which it would otherwise remove. It also ends the empty
  // answer for suggestions.
  await service.reset();
  await service.script(change, { status: 500, held: true });
  return async () => {
    // Waits for the save to arrive, so that the refusal meets a request that is really under way.
    await expect.poll(isSent).toBe(true);
    await service.release();
  };
}

test('asks for the name of each speaker in turn, on any page', async () => {
  // Holds the pause during which a name can't be confirmed yet. The test ends it below with
  // `letUserRead`.
  const letUserRead = holdWaits(800);
  recordMoment();
  // Speaker 2 comes first because the order depends on speaking time, not on the numbers in the
  // names.
  await expect.element(name).toHaveAttribute('placeholder', 'Speaker 2');
  await page.getByRole('tab', { name: 'Me', exact: true }).click();
  await name.fill('Boris');
  letUserRead();
  await expect.element(confirm).not.toHaveAttribute('aria-disabled');
  await userEvent.keyboard('{Enter}');
  await expect.element(name).toHaveAttribute('placeholder', 'Speaker 1');
  // A second press of Enter must not confirm the next speaker.
  await userEvent.keyboard('{Enter}');
  // The first speaker is the user, so the next one must be somebody else.
  await expect
    .element(page.getByRole('tab', { name: 'Someone else', selected: true }))
    .toBeVisible();
  // The keyboard input below goes to whatever has the focus, so the field must have it without a
  // click.
  await expect.element(name).toHaveFocus();
  await userEvent.keyboard('Agnes{Enter}');
  await expect.element(name).not.toBeInTheDocument();
  const { speakers, confirmed_speaker_ids } = await mapNow();
  // The map keeps its own order, so Agnes comes first although she was named second. The empty
  // object matches any third speaker.
  expect(speakers).toMatchObject([{ display_name: 'Agnes' }, { display_name: 'Boris' }, {}]);
  // The user has confirmed two speakers. The third counts as reviewed because the service doesn't
  // ask about it.
  expect(confirmed_speaker_ids).toHaveLength(3);
});

test('a second press of Enter does not confirm the next speaker, even if the service suggests the same name', async () => {
  // The pause is not ended in this test, so the second Enter falls into it.
  holdWaits(800);
  // Index 0 gives speaker-2 with the name "Speaker 2", and index 1 gives speaker-1 with the name
  // "Boris".
  const items = ['Speaker 2', 'Boris'].map((displayName, index) => ({
    speaker: { speakerId: `speaker-${2 - index}`, displayName },
  }));
  const review = { status: 200, body: { prompt: { momentId, reviewId: 'r', items } } };
  await service.script(`GET /moments/${momentId}/speaker-review`, review, 99);
  recordMoment();
  await name.fill('Boris');
  await userEvent.keyboard('{Enter}{Enter}');
  await expect.poll(async () => (await mapNow()).confirmed_speaker_ids).toContain('speaker-2');
  // This is the name that the service suggests for speaker-1. The field would be gone if the
  // second Enter had confirmed it.
  await expect.element(name).toHaveValue('Boris');
  await expect.element(name).not.toHaveAttribute('readonly');
});

test('plays the voice of a speaker after the URL of the recording has changed', async () => {
  // Kept from before the spy replaces it, because the mock needs the real function. Only the first
  // call gets the outdated URL, so loading the moment again yields one that works.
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
  // The service has renamed the speaker since it created the review.
  await expect.element(name).toHaveAttribute('placeholder', 'Speaker 3');
  // The value rises above 0 once the browser has read the metadata of the audio, which takes a URL
  // that works.
  const sound = () => document.querySelector('audio')?.readyState;
  await expect.poll(sound).toBeGreaterThan(0);
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument();
});

test('accepts another name after the user has cancelled a voiceprint', async () => {
  const asked = () => useVoiceprintEnrollmentPrompt.getState().prompt;
  recordMoment();
  // The service needs more samples only for the user's own voice, so only then does the dialog for them open.
  await page.getByRole('tab', { name: 'Me', exact: true }).click();
  await name.fill('Agnes');
  await page.getByRole('button', { name: 'Remember this voice' }).click();
  await expect.poll(asked).toMatchObject({ input: { display_name: 'Agnes' } });
  // Closing the prompt cancels the enrollment. `addVoiceprint` then forgets its request, so the
  // next click builds one with "Alma" instead of repeating "Agnes".
  closeVoiceprintEnrollmentPrompt(asked()!.id);
  await name.fill('Alma');
  await page.getByRole('button', { name: 'Remember this voice' }).click();
  await expect.poll(() => asked()?.input.display_name).toBe('Alma');
  closeVoiceprintEnrollmentPrompt(asked()!.id);
});

test('lets the user name the next speaker while a name is being saved, and returns to a name that was not saved', async () => {
  recordMoment();
  await name.fill('Boris');
  // Set up after the name is filled in and before it is confirmed, so that this very save is held.
  const refuse = await holdNextSave();
  await confirm.click();
  await expect.element(name).toHaveAttribute('placeholder', 'Speaker 1');
  await userEvent.keyboard('Agnes');
  // `dispatchEvent` returns false if a listener has prevented the default, which is how a page
  // asks the user to stay.
  const asksToStay = () => !dispatchEvent(new Event('beforeunload', { cancelable: true }));
  expect(asksToStay()).toBe(true);
  await refuse();
  await expect.poll(() => toasts.mock.lastCall).toEqual(['Couldn’t save. Please try again.']);
  await expect.poll(asksToStay).toBe(false);
  // The refusal arrives while the user is naming Speaker 1 and must not disturb what they have
  // typed.
  await expect.element(name).toHaveValue('Agnes');
  await confirm.click();
  // Once Speaker 1 is confirmed, the dialog goes back to Speaker 2 and still has the name that was
  // refused.
  await expect.element(name).toHaveValue('Boris');
  await confirm.click();
  await expect.poll(namesNow).toEqual(['Agnes', 'Boris', 'Speaker 3']);
});

test('keys meant for the next speaker do not replace the last name if saving it fails just then', async () => {
  recordMoment();
  await name.fill('Boris');
  const refuse = await holdNextSave();
  await userEvent.keyboard('{Enter}');
  await expect.element(name).toHaveAttribute('placeholder', 'Speaker 1');
  await refuse();
  await expect.poll(() => toasts.mock.lastCall).toEqual(['Couldn’t save. Please try again.']);
  // The refusal is known before these keys are pressed, yet they are meant for Speaker 1, whom the
  // user sees.
  await userEvent.keyboard('Agnes{Enter}');
  await expect.element(name).toHaveValue('Boris');
  // Agnes was saved for Speaker 1. Boris is back in the field but not in the service, which still
  // has "Speaker 2".
  await expect.poll(namesNow).toEqual(['Agnes', 'Speaker 2', 'Speaker 3']);
});

test('offers a name that was not saved to a user who has closed the review', async () => {
  recordMoment();
  await name.fill('Boris');
  const refuse = await holdNextSave();
  await confirm.click();
  await expect.element(name).toHaveAttribute('placeholder', 'Speaker 1');
  await page.getByRole('button', { name: 'Cancel' }).click();
  await expect.element(name).not.toBeInTheDocument();
  await refuse();
  // Checks only that the name is stored somewhere, whatever the key is.
  await expect.poll(() => Object.values(localStorage).join()).toContain('Boris');
});

test('creates the suggested voiceprint after the speaker is confirmed, while the user names the next one', async () => {
  // Removes the empty answer for suggestions, so that the service returns its own.
  await service.reset();
  await service.script('GET /voiceprints/review-capabilities', { status: 200, body: {} }, 9);
  recordMoment();
  const keepsVoice = page.getByRole('checkbox', { name: 'Recognize this voice from now on' });
  await expect.element(page.getByText('Enter a name first')).toBeVisible();
  await expect.element(keepsVoice).not.toBeInTheDocument();
  await name.fill('Boris');
  await expect.element(keepsVoice).toBeChecked();
  // Keeps the voiceprint of Boris unfinished while the user names the next speaker.
  await service.hold('POST /suggestions:accept');
  await confirm.click();
  await name.fill('Agnes');
  // Clears the checkbox for Agnes, so only the voice of Boris is to be kept.
  await keepsVoice.click();
  await confirm.click();
  await expect.poll(namesNow).toContain('Agnes');
  await service.release();
  const voices = async () =>
    (await voiceprintApi.listVoiceprints()).map(({ display_name }) => display_name);
  await expect.poll(voices).toContain('Boris');
  // Searches all toasts, since this one need not be the last.
  await expect.poll(() => toasts.mock.calls).toContainEqual(['Added']);
});

test('saves a name again after a conflict, and shows a message if that fails, too', async () => {
  const conflict = { status: 409, body: { code: 'SPEAKER_MAP_CONFLICT' } };
  const change = `PATCH /summary/runs/${runId}/speaker-map`;
  recordMoment();
  await name.fill('Agnes');
  // Two conflicts: one for the first attempt and one for the automatic second attempt. Only then
  // does the user see the message.
  await service.script(change, conflict, 2);
  await confirm.click();
  await expect
    .poll(() => toasts.mock.lastCall)
    .toEqual(['The speakers have changed in the meantime. Check the name and save again.']);
  // The dialog has moved on, so the user returns through the tab, which shows the typed name
  // although it was not saved.
  await page.getByRole('tab', { name: 'Agnes' }).click();
  await expect.element(name).toHaveValue('Agnes');
  // With a single conflict, the automatic second attempt succeeds and no further click is needed.
  await service.script(change, conflict);
  await confirm.click();
  await expect.poll(namesNow).toContain('Agnes');
});

test('shows a message if the run does not contain the speaker', async () => {
  // No speaker of the run has this id, so the name can't be stored in the map.
  const items = [{ speaker: { speakerId: 'ghost' } }];
  const review = { status: 200, body: { prompt: { momentId, reviewId: 'r', items } } };
  await service.script(`GET /moments/${momentId}/speaker-review`, review, 99);
  recordMoment();
  await name.fill('Casper');
  await confirm.click();
  await expect.poll(() => toasts.mock.lastCall).toEqual(['Couldn’t save. Please try again.']);
  await expect.element(name).toHaveValue('Casper');
});

test('a moment that this page last saw being processed is up to date when its review arrives', async () => {
  const detail = await momentsApi.getMoment(momentId);
  const store = () => useMomentStore.getState();
  // Puts an outdated copy into the store, while the service already has the moment as done.
  store().acceptObservedMoment({ ...detail, moment: { ...detail.moment, status: 'processing' } });
  expect(store().moments[0]!.status).toBe('processing');
  recordMoment();
  await expect.poll(() => store().moments[0]!.status).toBe('done');
});

test('does not open while the user is typing', async () => {
  const note = document.body.appendChild(document.createElement('textarea'));
  // Removes the field even if the test fails, so that its focus can't keep later reviews closed.
  onTestFinished(() => note.remove());
  await userEvent.type(note, 'We agreed that');
  recordMoment();
  // Once the review is in the store, a missing dialog can't be explained by a review that hasn't
  // arrived.
  await expect.poll(() => useMomentStore.getState().speakerReviews[momentId]).toBeDefined();
  await userEvent.type(note, ' Boris calls the mill');
  await expect.element(name).not.toBeInTheDocument();
  expect(note.value).toBe('We agreed that Boris calls the mill');
  // Leaving the field ends the typing, and the review that was held back may open.
  note.blur();
  await expect.element(name).toBeVisible();
});

test.each([appRoutes.record, appRoutes.conferenceRecord('days', 2)])(
  'opens only after the user has left the recording page (%s)',
  async (path) => {
    const router = recordMoment(path);
    // The review must have arrived before the wait starts. Otherwise, the check below would pass
    // too early.
    await expect.poll(() => useMomentStore.getState().speakerReviews[momentId]).toBeDefined();
    // Enough time for the review to open.
    await new Promise((resolve) => setTimeout(resolve, 600));
    await expect.element(name).not.toBeInTheDocument();
    await router.navigate(appRoutes.timeline);
    await expect.element(name).toHaveValue('');
  },
);

test('does not follow the user to the next page if the moment was open when its review arrived', async () => {
  const router = recordMoment(appRoutes.moment(momentId));
  const items = [{ speaker: { speakerId: 'speaker-1', displayName: 'Speaker 1' } }];
  const other = { status: 200, body: { prompt: { momentId: 2, reviewId: 'r', items } } };
  await service.script('GET /moments/2/speaker-review', other, 99);
  const review = await voiceprintReviewApi.getMomentSpeakerReview(momentId);
  // Delivers the review while the page of its moment is open, without waiting for the watchers to
  // load it.
  useMomentStore.getState().setSpeakerReview(review!);
  // The moment that was recorded first would be asked about first.
  writeRecorder({ activeMomentId: 2 });
  await router.navigate(appRoutes.timeline);
  const { title } = (await momentsApi.getMoment(2)).moment;
  // The title tells which moment the dialog is about. If the review of moment 1 had followed the
  // user, its title would be here.
  await expect.element(page.getByRole('dialog').getByText(title)).toBeVisible();
});

test('opens only after the suggestions have loaded', async () => {
  await service.reset();
  // Has to follow the reset, and replaces the immediate empty answer with one that the test
  // releases itself.
  await service.hold('GET /suggestions');
  recordMoment();
  await expect.poll(() => useMomentStore.getState().speakerReviews[momentId]).toBeDefined();
  // Enough time for the review to open.
  await new Promise((resolve) => setTimeout(resolve, 600));
  await expect.element(name).not.toBeInTheDocument();
  await service.release();
  await expect.element(name).toBeVisible();
});

test('closes after the user has skipped each speaker, so that other dialogs can open', async () => {
  recordMoment();
  const skip = page.getByRole('button', { name: 'Skip' });
  // Only two speakers are asked about, so skipping Speaker 2 and Speaker 1 ends the review.
  await expect.element(name).toHaveAttribute('placeholder', 'Speaker 2');
  await skip.click();
  await expect.element(name).toHaveAttribute('placeholder', 'Speaker 1');
  await skip.click();
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  let isFree = false;
  // Joins the queue of dialogs as another dialog would. The callback runs only when the review no
  // longer occupies its turn.
  onTestFinished(waitToOpen(() => (isFree = true)));
  await expect.poll(() => isFree).toBe(true);
});

test('closes if the moment is deleted elsewhere', async () => {
  skipWaits(10_000);
  recordMoment();
  await expect.element(name).toBeVisible();
  // The answer has to say that the moment is gone. `useLostMoment` ignores a check that merely
  // fails, and the dialog would stay open.
  const body = { commonCode: 'COMMON_ERROR_CODE_NOT_FOUND' };
  await service.script(`GET /moments/${momentId}*`, { status: 404, body }, 99);
  await expect.element(name).not.toBeInTheDocument();
});

test('continues when the id of the review arrives late, and does not open again', async () => {
  const items = [{ speaker: { speakerId: 'speaker-1', displayName: 'Speaker 1' } }];
  // Without an id, the opened review is remembered under the common name for reviews that have
  // none.
  const unnamed = { status: 200, body: { prompt: { momentId, items } } };
  await service.script(`GET /moments/${momentId}/speaker-review`, unnamed, 99);
  recordMoment();
  await name.fill('Agnes');
  const known = useMomentStore.getState().speakerReviews[momentId]!;
  // Announces the same review under a given id, as an event that the watchers receive.
  const announce = (review_id: string) =>
    speakerReviewEvents.dispatchEvent(
      new CustomEvent('ready', { detail: { ...known, review_id } }),
    );
  announce('first');
  await expect
    .poll(() => useMomentStore.getState().speakerReviews[momentId]?.review_id)
    .toBe('first');
  await expect.element(name).toHaveValue('Agnes');
  // The mark has moved to the new id, so the review counts as opened under it.
  expect(claimSpeakerReviewAutoOpen(momentId, 1, 'first')).toBe(false);
  // A review without an id counts as opened if any review of the moment has, and "first" has.
  expect(claimSpeakerReviewAutoOpen(momentId, 1)).toBe(false);
  announce('second');
  // Another id means another review, so the name typed before is gone. "Speaker 3" is the name
  // from the transcript, which is preferred to the numbered one in the prompt.
  await expect.element(name).toHaveAttribute('placeholder', 'Speaker 3');
});

test('removes the linked person and voiceprint when a speaker gets a different name', async () => {
  const { relation_id } = await peopleApi.createProfileRelation({ person_name: 'Anna', roles: [] });
  const map = await mapNow();
  const snapshot = { feature_id: 'voice', display_name_snapshot: 'Anna' };
  // Links every speaker to Anna, so it doesn't matter who is asked about first.
  const taken = map.speakers.map((speaker) => ({
    ...speaker,
    relation_id,
    voiceprint_resolution: { kind: 'userConfirmed' as const, ...snapshot },
  }));
  await speakerMapApi.updateSpeakerMap(runId, taken, [], undefined, map);
  recordMoment();
  // Names the current speaker, waits until the service has the name, and returns the speaker as
  // stored there.
  const called = async (display_name: string) => {
    await name.fill(display_name);
    await confirm.click();
    await expect.poll(namesNow).toContain(display_name);
    const { speakers } = await mapNow();
    return speakers.find((speaker) => speaker.display_name === display_name);
  };
  // The name equals that of the linked person, so the link and the voiceprint stay.
  expect(await called('Anna')).toMatchObject({ relation_id, voiceprint_resolution: snapshot });
  // Without this wait, "Ben" could be typed into the field of the speaker who was just confirmed.
  await expect.element(name).toHaveAttribute('placeholder', 'Speaker 1');
  expect(await called('Ben')).toMatchObject({
    relation_id: undefined,
    voiceprint_resolution: undefined,
  });
});
