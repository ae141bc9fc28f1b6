/*
 * Tests the naming of speakers in a browser, against a test service whose responses can be
 * scripted, held back and inspected. The tests that call the service first reset the session and
 * the service and then sign in, because the later calls need the stored tokens. Responses are held
 * before rendering starts the request, so that a test can type first and release them afterwards.
 * State that a component expects from elsewhere, such as the user, is put straight into its store.
 */
import { service } from '#base/testing/service.ts';
import '#ui/styles/styles.css';
import { useState } from 'react';
import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { momentsApi } from '#models/moments/api.ts';
import { resetSession } from '#transport/session/generation.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { ToastProvider } from '#ui/toast/ToastProvider.tsx';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { speakerMapApi } from '#models/speakers/map/api.ts';
import { voiceprintApi } from '#features/speakers/voiceprints/api.ts';
import { useVoiceprintStore } from '#features/speakers/voiceprints/store.ts';
import { useSpeakerCorrectionStore } from '#features/speakers/speakerCorrectionStore.ts';
import { useLiveSpeakerMap } from '#features/summary/liveView/speakerMapContext.ts';
import { NewVoiceFields, noVoice } from './NewVoiceFields.tsx';
import { SpeakerCorrectionStatus } from './SpeakerCorrectionStatus.tsx';
import { LiveSpeakerCorrectionDialog } from './LiveSpeakerCorrectionDialog.tsx';
import { LiveSpeakerCorrectionProvider } from './LiveSpeakerCorrectionProvider.tsx';

interface CorrectionBody {
  /**
   * In camel case, as the service records the body, whereas the code that sends a correction calls
   * it `expected_speaker_map_revision`.
   */
  expectedSpeakerMapRevision: string;
}

const momentId = 1;
const path = `/moments/${momentId}/speaker-corrections`;

// The map changes while the dialog is open, and the service refuses the first attempt with a 409.
// The dialog has to stay open, take over the newer map and send its revision with the second
// attempt.
test('corrects the newest speaker map after a conflict, and only then closes the dialog', async () => {
  const close = vi.fn<() => void>();
  resetSession();
  await service.reset();
  storeTokens(await service.signIn());
  useAuthStore.setState({ authed: true, user: { id: 1 } as never });
  await voiceprintApi.registerVoiceprint({
    source_kind: 'moment',
    moment_id: 2,
    speaker_id: 'speaker-2',
    display_name: 'Agnes',
    subject: 'other',
  });
  const runId = (await momentsApi.getMoment(momentId)).moment.summary_run_id!;
  const map = await speakerMapApi.getSpeakerMap(runId);
  const { speaker_id } = map.speakers[0]!;
  const segment = { id: 's', text: '', translations: [], speaker_id, speaker: speaker_id };
  renderElement(
    <ToastProvider>
      <LiveSpeakerCorrectionDialog
        open
        segment={segment}
        momentId={momentId}
        runId={runId}
        onClose={close}
      />
    </ToastProvider>,
  );
  await page.getByRole('radio', { name: 'Agnes' }).click();
  // Sends the same speakers back, just to obtain a newer revision than the one the dialog starts
  // from.
  const { speaker_map_revision } = await speakerMapApi.updateSpeakerMap(
    runId,
    map.speakers,
    map.confirmed_speaker_ids,
    undefined,
    map,
  );
  await service.script(`POST ${path}`, { status: 409 });
  // A locator finds its button anew on each use, so it serves for both clicks.
  const confirm = page.getByRole('button', { name: 'Confirm' });
  await confirm.click();
  // The second click must wait for the newer map in the store. Before that, the dialog would send
  // the old revision again.
  await expect
    .poll(() => useSpeakerCorrectionStore.getState().maps[runId]?.revision)
    .toBe(speaker_map_revision);
  // Checked only after the map has been replaced, when the refusal has had its effect. Right after
  // the click, this would pass too early to prove anything.
  expect(close).not.toHaveBeenCalled();
  await confirm.click();
  await expect.poll(() => close).toHaveBeenCalledOnce();
  const revisions = async () =>
    (await service.requests())
      .filter(({ call }) => call === `POST ${path}`)
      .map(({ body }) => (body as CorrectionBody).expectedSpeakerMapRevision);
  // One request for each click, in order: the first with the revision from before the update, the
  // second with the one after it.
  await expect.poll(revisions).toEqual([map.revision, speaker_map_revision]);
});

// An empty list makes the dialog choose the new voice by itself and focus its name field. The
// known voice arrives only after the typing, and must not undo that choice.
test('lets the user name a new voice at once, and keeps the name when known voices arrive', async () => {
  resetSession();
  await service.reset();
  storeTokens(await service.signIn());
  await voiceprintApi.registerVoiceprint({
    source_kind: 'moment',
    moment_id: 2,
    speaker_id: 'speaker-1',
    display_name: 'Bela',
    subject: 'other',
  });
  // An empty array means that the voices are known and there are none. With null, the dialog would
  // still count as loading and wouldn't offer the name field by itself.
  useVoiceprintStore.setState({ items: [] });
  await service.hold('GET /voiceprints');
  renderElement(
    <ToastProvider>
      <LiveSpeakerCorrectionDialog
        open
        segment={{ id: 's', text: '', translations: [], speaker_id: 'speaker-1' }}
        momentId={momentId}
        runId="run"
        onClose={() => {}}
      />
    </ToastProvider>,
  );
  const name = page.getByRole('textbox', { name: 'Name' });
  await expect.element(name).toHaveFocus();
  await name.fill('Nora');
  await service.release();
  // Waits until the new list is on the screen, because the name would trivially be unchanged
  // before that.
  await expect.element(page.getByRole('radio', { name: 'Bela' })).toBeVisible();
  await expect.element(name).toHaveValue('Nora');
});

// While the capabilities are held back, the provider opens the rename dialog, whose name field is
// a combobox. Their arrival must not swap it for the other dialog, which would discard the typed
// name.
test('keeps the typed name when a late response says that voices can be learnt', async () => {
  resetSession();
  await service.reset();
  storeTokens(await service.signIn());
  const runId = (await momentsApi.getMoment(momentId)).moment.summary_run_id!;
  const { speaker_id } = (await speakerMapApi.getSpeakerMap(runId)).speakers[0]!;
  const segment = { id: 's', text: '', translations: [], speaker_id, speaker: speaker_id };
  await service.hold('GET /voiceprints/speaker-correction-capabilities');
  // Opens the dialog through the context, as the children of the provider do.
  const Speaker = () => {
    const speakers = useLiveSpeakerMap();
    return <button onClick={() => speakers?.edit?.(segment)}>Who is it?</button>;
  };
  renderElement(
    <ToastProvider>
      <LiveSpeakerCorrectionProvider momentId={momentId} runId={runId}>
        <Speaker />
      </LiveSpeakerCorrectionProvider>
    </ToastProvider>,
  );
  await page.getByRole('button', { name: 'Who is it?' }).click();
  const name = page.getByRole('combobox', { name: 'Name' });
  await expect.element(name).not.toHaveValue('');
  await name.fill('Agnes');
  await service.release();
  // Makes sure that the response has reached the store before the name is checked.
  await expect.poll(() => useSpeakerCorrectionStore.getState().capabilities?.enabled).toBe(true);
  await expect.element(name).toHaveValue('Agnes');
});

test('lets the user dismiss a correction that the service has refused', async () => {
  resetSession();
  await service.reset();
  storeTokens(await service.signIn());
  useAuthStore.setState({ authed: true, user: { id: 1 } as never });
  const { submit } = useSpeakerCorrectionStore.getState();
  await service.script(`POST ${path}`, { status: 400 });
  await submit('run', {
    moment_id: momentId,
    speaker_id: 'speaker-1',
    idempotency_key: 'key',
    expected_speaker_map_revision: '1',
    restore_separate_speaker: true,
  });
  // Reads the entry by the idempotency key used above, which is literally 'key'. Once the entry is
  // dismissed, the selector gives undefined and the status renders nothing, hence the empty text
  // below.
  const Status = () => (
    <SpeakerCorrectionStatus entry={useSpeakerCorrectionStore(({ entries }) => entries.key)} />
  );
  const place = renderElement(<Status />);
  await page.getByRole('button', { name: 'Close' }).click();
  await expect.poll(() => place.textContent).toBe('');
});

test('fills in the name of the user if a new voice is their own', async () => {
  const declared_profile = { display_name: 'Sam Lee' };
  useAuthStore.setState({ authed: true, user: { id: 1, declared_profile } as never });
  // Holds the value, because `NewVoiceFields` keeps no state and would otherwise not show a
  // change.
  const Voice = () => {
    const [voice, setVoice] = useState(noVoice);
    return (
      <NewVoiceFields
        voice={voice}
        onChange={setVoice}
        relations={[]}
        disabled={false}
        hasFocus={false}
      />
    );
  };
  renderElement(<Voice />);
  const name = page.getByRole('textbox', { name: 'Name' });
  await page.getByText('Me', { exact: true }).click();
  await expect.element(name).toHaveValue('Sam Lee');
  await page.getByText('Someone else', { exact: true }).click();
  // The name was filled in for the user, so it must not remain for someone else.
  await expect.element(name).toHaveValue('');
});
