/*
 * Checks how the chosen microphone is stored, validated and shared between windows, and what
 * signing out closes. The tests work on the real `localStorage` entry and the shared store without
 * resetting them, so each one sets the values that it needs.
 */
import { expect, test, vi } from 'vitest';
import { resetSession } from '#transport/session/generation.ts';
import { onReleaseMicrophonePreviews } from './previews.ts';
import {
  readSavedMicrophone,
  saveMicrophoneSelection,
  useMicrophoneSelectionStore,
} from './selection.ts';

// Only the first entry has a string label and an id that may be chosen. The others have a refused
// id, no label, or text that isn't JSON, and are read as no choice instead of throwing.
test.each([
  ['{"deviceId":"default","label":""}', { deviceId: 'default', label: '' }],
  ['{"deviceId":"communications","label":"X"}', undefined],
  ['{"deviceId":"a1"}', undefined],
  ['nonsense', undefined],
])('reads the stored choice %s as %o', (stored, expected) => {
  localStorage.setItem('vorlane.microphone', stored);
  expect(readSavedMicrophone()).toEqual(expected);
});

test('keeps a choice when the user signs out, and refuses an invalid microphone', () => {
  saveMicrophoneSelection({ deviceId: 'a1', label: 'Desk' });
  expect(readSavedMicrophone()).toEqual({ deviceId: 'a1', label: 'Desk' });
  expect(() => saveMicrophoneSelection({ deviceId: '', label: 'Desk' })).toThrow();
  resetSession();
  expect(useMicrophoneSelectionStore.getState().selected?.label).toBe('Desk');
});

test('takes over a microphone that the user chooses in another window', () => {
  localStorage.setItem('vorlane.microphone', '{"deviceId":"a2","label":"Room"}');
  // Browsers send this event only to the other windows, not to the one that wrote the value, so
  // the test sends it itself.
  window.dispatchEvent(new StorageEvent('storage', { key: 'vorlane.microphone' }));
  expect(useMicrophoneSelectionStore.getState().selected?.label).toBe('Room');
});

test('closes the dialog and the microphone when the user signs out', () => {
  // Removes the prompt from the store, so that later resets find nothing to cancel.
  const cancel = vi.fn(() => useMicrophoneSelectionStore.setState({ prompt: undefined }));
  const released = vi.fn();
  const stop = onReleaseMicrophonePreviews(released);
  const [refresh, accept] = [vi.fn(), vi.fn()];
  const prompt = { devices: [], suggestedId: 'default', missing: false, refresh, accept, cancel };
  useMicrophoneSelectionStore.setState({ prompt, settingsOpen: true });
  resetSession();
  expect(cancel).toHaveBeenCalledTimes(1);
  expect(released).toHaveBeenCalledTimes(1);
  expect(useMicrophoneSelectionStore.getState()).toMatchObject({ settingsOpen: false });
  // Removes the listener, which would otherwise stay registered for later resets.
  stop();
});
