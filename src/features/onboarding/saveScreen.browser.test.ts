/*
 * Runs the wizard against the test service, through the same functions that the screens call. The
 * first test is one long walk in which each part starts from the state that the part before it
 * left, so its steps can't be reordered. The second covers a recorder's report that arrives late.
 */
import { service } from '#base/testing/service.ts';
import { expect, test } from 'vitest';
import { accountApi } from '#features/account/api.ts';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { loadWizard } from './loadWizard.ts';
import { saveScreen } from './saveScreen.ts';
import { changeValues, createWizardStore, goBack, noteVoice, showScreen } from './wizardStore.ts';

test('keeps all later answers when the user goes back and changes an answer', async () => {
  await useAuthStore.getState().signIn({ email: 'new@example.com', password: 'sample-pass-1' });
  const store = createWizardStore();
  await loadWizard(store);
  changeValues(store, { display_name: ' Nia ' });
  // Only 'welcome' sends an answer. The other two rounds just move on, which leaves the wizard at
  // 'work'.
  for (const _ of ['welcome', 'voice', 'summary']) await saveScreen(store);
  changeValues(store, { occupation: 'Engineer', industry: 'Media' });
  await saveScreen(store);
  changeValues(store, { interest_topics: ['travel_life'] });
  await saveScreen(store);

  changeValues(store, { personal_context: 'Not sent yet' });
  const reloaded = createWizardStore();
  await loadWizard(reloaded);
  expect(reloaded.getState().values.personal_context).toBe('Not sent yet');
  // Twice back leads from 'about' over 'interests' to 'work'. Saving there returns directly to
  // 'about', the step that the service waits for.
  goBack(store);
  goBack(store);
  changeValues(store, { occupation: 'Sailor' });
  await saveScreen(store);
  expect(store.getState()).toMatchObject({
    screen: 'about',
    values: { display_name: 'Nia', occupation: 'Sailor', personal_context: 'Not sent yet' },
  });
  // The text that wasn't sent must not slip into the profile along with the new occupation.
  expect(await accountApi.getMe()).toMatchObject({
    declared_profile: { occupation: 'Sailor', industry: 'Media', personal_context: '' },
    onboarding_step: 'personal_context',
  });

  // The user skips the screen, and then presses "Done". Only the first press counts.
  await Promise.all([saveScreen(store, { skipping: true }), saveScreen(store)]);
  expect(store.getState()).toMatchObject({ screen: 'complete', values: { personal_context: '' } });
  const answers = (await service.requests()).filter(({ path }) => path.endsWith('/answers'));
  // One each for welcome, work, interests and the skipped text. 'Sailor' isn't among them, because
  // it changed a step that was already answered.
  expect(answers).toHaveLength(4);

  goBack(store);
  changeValues(store, { personal_context: 'I sail.' });
  await saveScreen(store);
  goBack(store);
  changeValues(store, { personal_context: 'I sail and sing.' });
  // Leaves the edited text unsaved and saves 'interests' instead. The wizard keeps the edit, but
  // the service still has 'I sail.'.
  goBack(store);
  await saveScreen(store);
  expect(store.getState()).toMatchObject({
    screen: 'complete',
    values: { personal_context: 'I sail and sing.' },
  });

  goBack(store);
  // Skipping now drops the unsaved edit and brings back the saved text.
  await saveScreen(store, { skipping: true });
  expect(store.getState()).toMatchObject({
    screen: 'complete',
    values: { personal_context: 'I sail.' },
  });
  expect(await accountApi.getMe()).toMatchObject({
    declared_profile: { personal_context: 'I sail.' },
  });
});

test('ignores a recorder that finishes loading after the user has left its screen', async () => {
  const store = createWizardStore();
  showScreen(store, 'voice');
  await saveScreen(store);
  noteVoice(store, { phase: 'recorded', busy: true, ready: false });
  await saveScreen(store);
  expect(store.getState().screen).toBe('work');
});
