/*
 * Runs the two pickers of the broadcast console in a real browser against a scripted test service.
 * The scripts set what the service can do, and the tests then check which choices the pickers
 * offer and what they tell the organizer. Small wrapper components hold the chosen value, because
 * the pickers only report a change through `onChange`.
 */
import { service } from '#base/testing/service.ts';
import '#ui/styles/styles.css';
import { useState } from 'react';
import { beforeEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { resetSession } from '#transport/session/generation.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { ToastProvider } from '#ui/toast/ToastProvider.tsx';
import { ConferenceModePicker } from './ConferenceModePicker.tsx';
import { ConferenceTranslationPicker } from './ConferenceTranslationPicker.tsx';

// The sign-in is complete before the service is reset, so each test begins with a signed-in user
// and scripts its own answers.
beforeEach(async () => {
  resetSession();
  storeTokens(await service.signIn());
  await service.reset();
});

/**
 * Starts with two languages, which is already the limit that the test below sets.
 */
function Translations() {
  const [languages, choose] = useState(['fr', 'ja']);
  return <ConferenceTranslationPicker value={languages} onChange={choose} />;
}

test('lets the organizer choose as many languages as the service can translate into', async () => {
  const supportedOutputLanguages = ['en', 'fr', 'ja', 'ko'];
  await service.script('GET /summary/capabilities', {
    body: { supportedOutputLanguages, maxOutputLanguages: 2 },
  });
  renderElement(<Translations />);
  await page.getByRole('button', { name: 'Français, 日本語' }).click();
  const korean = page.getByRole('menuitemcheckbox', { name: '한국어' });
  // With two of two languages chosen, a third can't be added. Removing Japanese makes room for
  // Korean.
  await expect.element(korean).toBeDisabled();
  await page.getByRole('menuitemcheckbox', { name: '日本語' }).click();
  await korean.click();
  await expect.element(korean).toBeChecked();
  // The menu is closed first, so that the button can be found by the names of the new selection.
  await userEvent.keyboard('{Escape}');
  await expect.element(page.getByRole('button', { name: 'Français, 한국어' })).toBeInTheDocument();
});

function Mode() {
  const [mode, choose] = useState<'diarized' | 'multilingual'>('diarized');
  return (
    <ToastProvider>
      <ConferenceModePicker value={mode} onChange={choose} />
    </ToastProvider>
  );
}

test('warns that speakers are not told apart when the multilingual mode is chosen', async () => {
  // The service fails to report its capabilities, and the warning has to appear all the same.
  await service.script('GET /realtime/recordings:capabilities', { status: 503 });
  renderElement(<Mode />);
  const several = page.getByRole('radio').last();
  await several.click();
  await expect.element(several).toBeChecked();
  // The filter skips status elements without text, so only a real message satisfies the test.
  await expect.element(page.getByRole('status').filter({ hasText: /\S/ })).toBeVisible();
});

// The picker is shown unlocked, locked and unlocked again, like before, during and after a
// broadcast.
test('asks before each broadcast whether the service can tell speakers apart', async () => {
  const show = (locked: boolean) =>
    renderElement(
      <ToastProvider>
        <ConferenceModePicker value="diarized" onChange={() => {}} locked={locked} />
      </ToastProvider>,
    ).innerHTML;
  // This answer denies the support, so the text expected at the end requires a new answer after
  // the unlocking.
  const capabilities = { protocolVersion: 1, multilingualSpeakerSupported: false };
  await service.script('GET /realtime/recordings:capabilities', { body: capabilities });
  show(false);
  // Waits for the first request, so that the picker isn't locked before it has asked.
  await expect.poll(() => service.requests()).toHaveLength(1);
  show(true);
  // The answer arrives later, so the picker is rendered repeatedly until its text has changed.
  await expect.poll(() => show(false)).toContain('and tells speakers apart');
});
