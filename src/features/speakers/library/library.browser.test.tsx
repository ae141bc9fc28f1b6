/*
 * Tests the voiceprint settings in a browser: `VoiceprintSection` runs in a memory router against
 * a test service whose answers can be scripted, held back and inspected. Before each test the
 * service is brought to the same state, with Sofia as the user's own voiceprint and Agnes as
 * another person's. The tests act through the page, then check what it shows, the recorded toasts,
 * or the data and requests at the service. One test works on the store directly, because it
 * depends on the exact order of two responses.
 */
import { comeBackLater } from '#base/testing/comeBackLater.ts';
import { service } from '#base/testing/service.ts';
import { skipWaits } from '#base/testing/skipWaits.ts';
import { createMemoryRouter } from 'react-router';
import { RouterProvider } from 'react-router/dom';
import { beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { encodePcmWav } from '#features/microphone/audio/wav.ts';
import { durableJobPollInterval } from '#transport/calls/durableJobs.ts';
import { resetSession } from '#transport/session/generation.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import '#ui/styles/styles.css';
import { type ShowToast, ToastContext } from '#ui/toast/useToast.ts';
import { voiceprintApi } from '../voiceprints/api.ts';
import { useVoiceprintStore } from '../voiceprints/store.ts';
import { VoiceprintSection } from '../voiceprints/VoiceprintSection.tsx';

const toasts = vi.fn();
/**
 * Records the message only, so that tests can count toasts and read the last one. No toast is
 * drawn, so the returned function has nothing to do.
 */
const showToast: ShowToast = (message) => {
  toasts(message);
  return () => {};
};

const register = (display_name: string, subject: 'self' | 'other', speaker_id: string) =>
  voiceprintApi.registerVoiceprint({
    source_kind: 'moment',
    moment_id: 2,
    speaker_id,
    display_name,
    subject,
  });

function open(address = '/settings/recording') {
  const router = createMemoryRouter([{ path: '*', element: <VoiceprintSection /> }], {
    initialEntries: [address],
  });
  renderElement(
    <ToastContext value={showToast}>
      <RouterProvider router={router} />
    </ToastContext>,
  );
  return router;
}

const row = (name: string) => page.getByRole('listitem').filter({ hasText: name });
const actions = (name: string) => row(name).getByRole('button', { name: 'More actions' });
const choose = (action: string) => page.getByRole('menuitem', { name: action }).click();
/**
 * Maps each name to its subject as the service has it, independent of what the page shows.
 */
const subjects = async () =>
  Object.fromEntries(
    (await voiceprintApi.listVoiceprints()).map(({ display_name, subject }) => [
      display_name,
      subject,
    ]),
  );

beforeEach(async () => {
  // Skips the wait between polls of a job. This comes first, because the registrations at the end
  // of this setup can already depend on it.
  skipWaits(durableJobPollInterval);
  resetSession();
  toasts.mockClear();
  await service.reset();
  // The API calls below need a signed-in user, so the tokens are stored after the reset and before
  // the first of these calls.
  storeTokens(await service.signIn());
  // Removes the voiceprints that exist after the reset, so that Sofia and Agnes are the only ones.
  for (const { feature_id } of await voiceprintApi.listVoiceprints())
    await voiceprintApi.deleteVoiceprint(feature_id);
  await Promise.all([
    register('Sofia', 'self', 'speaker-1'),
    register('Agnes', 'other', 'speaker-2'),
  ]);
});

test('marks another voiceprint as the user’s own, and undoes the change if a step fails', async () => {
  open();
  const agnes = (await voiceprintApi.listVoiceprints()).find(
    (each) => each.display_name === 'Agnes',
  );
  // Fails the step that makes Agnes the user's own voice. Sofia has already become 'other' by
  // then, so finding her as 'self' afterwards shows that the earlier step was undone.
  await service.script(`PUT /voiceprints/${agnes!.feature_id}/subject`, { status: 500 });
  await actions('Agnes').click();
  await choose('This is my voice');
  // The toast marks the end of the failed attempt. Without this wait the subjects could be read
  // before anything has changed, and the check would pass without proving the undo.
  await expect.poll(() => toasts.mock.calls.length).toBe(1);
  expect(await subjects()).toEqual({ Sofia: 'self', Agnes: 'other' });

  await actions('Agnes').click();
  await choose('This is my voice');
  await expect.poll(() => toasts.mock.lastCall).toEqual(['Saved as your voice']);
  expect(await subjects()).toEqual({ Sofia: 'other', Agnes: 'self' });
});

test('repeats the identical request if the response to a merge was lost', async () => {
  open();
  // A function, because the requests must be read after both attempts have been made.
  const merges = async () =>
    (await service.requests()).filter(({ call }) => call === 'POST /voiceprint-merge-jobs');
  await actions('Sofia').click();
  await choose('Merge with another voice');
  await page.getByRole('button', { name: 'Choose the voice to add' }).click();
  await page.getByRole('menuitemradio', { name: 'Agnes' }).click();
  const merge = page.getByRole('button', { name: 'Merge', exact: true });
  // Agnes is another person and Sofia is the user, so the merge has to be confirmed with the
  // checkbox first.
  await expect.element(merge).toBeDisabled();
  await page.getByRole('checkbox').click();
  await service.script('POST /voiceprint-merge-jobs', { status: 503 });
  await merge.click();
  await page.getByRole('button', { name: 'Retry' }).click();
  await expect.element(row('Agnes')).not.toBeInTheDocument();
  // One sample of Sofia plus one of Agnes gives 2.
  await expect.element(row('Sofia')).toHaveTextContent('Samples: 2');
  // The whole bodies are compared, so a value generated anew for the second attempt would make
  // this fail.
  const [first, second] = await merges();
  expect(second!.body).toEqual(first!.body);
});

test('resets the merge form after a merge was cancelled or has failed', async () => {
  open();
  const begin = async () => {
    await actions('Sofia').click();
    await choose('Merge with another voice');
  };
  const chooser = page.getByRole('button', { name: 'Choose the voice to add' });
  await begin();
  await chooser.click();
  await page.getByRole('menuitemradio', { name: 'Agnes' }).click();
  await page.getByRole('checkbox').click();
  // Cancels a form that is completely filled in but hasn't been sent.
  await userEvent.keyboard('{Escape}');
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();

  await begin();
  await chooser.click();
  await page.getByRole('menuitemradio', { name: 'Agnes' }).click();
  await page.getByRole('checkbox').click();
  await service.script('POST /voiceprint-merge-jobs', { status: 503 });
  await page.getByRole('button', { name: 'Merge', exact: true }).click();
  // Waits until the failed attempt has ended, so that Escape is pressed on an idle form and not
  // during a merge.
  await expect
    .element(page.getByRole('button', { name: 'Retry' }))
    .not.toHaveAttribute('aria-busy');
  await userEvent.keyboard('{Escape}');
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  await begin();
  // The chooser is back under its initial label and the checkbox is gone, so neither the chosen
  // voice nor the confirmation has survived.
  await expect.element(chooser).toBeVisible();
  await expect.element(page.getByRole('checkbox')).not.toBeInTheDocument();
});

test('a link opens the sheet for a new voiceprint only once', async () => {
  const router = open('/settings/recording?voiceprint=new');
  await expect.element(page.getByRole('dialog', { name: 'New voice' })).toBeVisible();
  // The parameter is removed from the address, so it can't open the sheet a second time. The check
  // polls, because the address may change only after the dialog has appeared.
  await expect.poll(() => router.state.location.search).toBe('');
});

async function chooseFile() {
  await page.getByRole('button', { name: 'New voice' }).click();
  // 8000 zero samples at 8000 Hz make one second of silence.
  const file = new File([encodePcmWav([new Int16Array(8000)], 8000)], 'boris.wav', {
    type: 'audio/wav',
  });
  await userEvent.upload(document.querySelector('input[type="file"]')!, file);
}

test('asks before discarding an upload if the user has already chosen whose voice it is', async () => {
  // The choice between the user and someone else is offered only while the user has no voiceprint
  // of their own, so Sofia has to go.
  for (const { feature_id } of await voiceprintApi.listVoiceprints())
    await voiceprintApi.deleteVoiceprint(feature_id);
  open();
  await chooseFile();
  await page.getByRole('tab', { name: 'Someone else' }).click();
  // No name has been typed: the changed subject alone must be enough to trigger the question.
  await userEvent.keyboard('{Escape}');
  await expect.element(page.getByRole('button', { name: 'Discard' })).toBeVisible();
});

test('creates a voiceprint from a file, even if the first attempt fails', async () => {
  // Simulate a service that doesn't check voice samples.
  await service.script('GET /voiceprints/review-capabilities', { status: 200, body: {} }, 9);
  await service.script('POST /voiceprint-registration-jobs', { status: 503 });
  open();
  await chooseFile();
  await page.getByRole('textbox', { name: 'Whose voice is it?' }).fill('Boris');
  const save = page.getByRole('button', { name: 'Save' });
  await save.click();
  // The first attempt must have failed before the second click, or that click would meet a save
  // still in progress.
  await expect.poll(() => toasts.mock.calls.length).toBe(1);
  await save.click();
  await expect.element(row('Boris')).toBeVisible();
  // Nobody chose a subject here. Sofia is already the user's own voice, so the form starts with
  // 'other'.
  expect(await subjects()).toMatchObject({ Boris: 'other' });
  const sent = (await service.requests()).filter(({ call }) => call.startsWith('POST'));
  const registrations = sent.filter(({ path }) => path === '/voiceprint-registration-jobs');
  // Counted from the end, because the setup has also registered Sofia and Agnes through the
  // service. Equal bodies mean that the retry repeated the first request.
  expect(registrations.at(-1)!.body).toEqual(registrations.at(-2)!.body);
});

test('keeps the typed name and the focus if neither saving the name nor reloading the list works', async () => {
  open();
  await row('Agnes')
    .getByRole('button', { name: /^Agnes/ })
    .click();
  await row('Agnes').getByRole('button', { name: 'Edit' }).click();
  const field = page.getByRole('textbox', { name: 'Edit' });
  await field.fill('Agnès');
  // Both calls are made to fail, so the page can neither save the new name nor fetch the old one
  // again.
  await service.script('PUT /voiceprints/*', { status: 400 });
  await service.script('GET /voiceprints', { status: 400 });
  await userEvent.keyboard('{Enter}');
  await expect.element(page.getByRole('alert')).toBeVisible();
  // Typed without clicking the field first, so the character arrives only if the field has kept
  // the focus.
  await userEvent.keyboard('!');
  await expect.element(field).toHaveValue('Agnès!');
});

test('a new name can be typed while another change to the voiceprint is being saved', async () => {
  open();
  await row('Agnes').getByRole('button', { name: 'Agnes' }).click();
  await row('Agnes').getByRole('button', { name: 'Edit' }).click();
  // Keeps the change of the relation unfinished until `release`, so the name is typed while it is
  // being saved.
  await service.hold('PUT /voiceprints/*/relation');
  await page.getByRole('button', { name: 'Nobody' }).click();
  await page.getByRole('menuitemradio').nth(1).click();
  const name = page.getByRole('textbox', { name: 'Edit' });
  await name.click();
  await userEvent.keyboard(' Bell');
  // Checked before the release, since afterwards it wouldn't show that typing works during the
  // save.
  await expect.element(name).toHaveValue('Agnes Bell');
  await service.release();
  await page.getByRole('button', { name: 'Save' }).click();
  await expect.poll(subjects).toHaveProperty('Agnes Bell');
});

test("an outdated response doesn't restore the old name of a voiceprint", async () => {
  const { load, upsert } = useVoiceprintStore.getState();
  const items = await voiceprintApi.listVoiceprints();
  await service.script('GET /voiceprints', { status: 200, body: {}, held: true });
  // Not awaited yet: this request has to be under way when the name changes, so that its response
  // is older than the change.
  const look = load({ force: true });
  upsert(await voiceprintApi.setVoiceprintDisplayName(items[0]!.feature_id, 'Renamed'));
  // The held response arrives only now, after `upsert`. If the store accepted it, the new name
  // would be lost.
  await service.release();
  await look;
  const names = useVoiceprintStore.getState().items!.map(({ display_name }) => display_name);
  expect(names).toContain('Renamed');
});

test('shows changes from other devices when the user returns to the page', async () => {
  open();
  // Waits for the first list. Otherwise the page might load only after the changes below, and
  // would show them without any refresh.
  await expect.element(row('Sofia')).toBeVisible();
  // These calls bypass the store of the page, as changes from another device would.
  for (const { feature_id, display_name } of await voiceprintApi.listVoiceprints())
    if (display_name === 'Sofia') await voiceprintApi.deleteVoiceprint(feature_id);
    else await voiceprintApi.setVoiceprintDisplayName(feature_id, 'Agnes Bell');
  comeBackLater();
  await expect.element(row('Agnes Bell')).toBeVisible();
  await expect.element(row('Sofia')).not.toBeInTheDocument();
});
