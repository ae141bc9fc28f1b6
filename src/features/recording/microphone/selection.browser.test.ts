/*
 * Checks how a microphone choice is stored and read back, what a session reset does to it, and how
 * devices are listed by name. A reset must close the open question and free the previews, but keep
 * the choice. The listing test registers an engine of its own that opens real browser streams.
 */
import { expect, test, vi } from 'vitest';
import { resetSession } from '#transport/session/generation.ts';
import { listLabelledMicrophones } from './devices.ts';
import { registerMicrophoneEngine } from './engine.ts';
import { onReleaseMicrophonePreviews } from './previews.ts';
import {
  readSavedMicrophone,
  saveMicrophoneSelection,
  useMicrophoneSelectionStore,
} from './selection.ts';

// An empty label is accepted for `default`, but a missing label is not. The `communications`
// device and invalid JSON also read as null instead of throwing.
test.each([
  ['{"deviceId":"default","label":""}', { deviceId: 'default', label: '' }],
  ['{"deviceId":"communications","label":"X"}', null],
  ['{"deviceId":"a1"}', null],
  ['nonsense', null],
])('the stored choice %s reads as %o', (stored, expected) => {
  localStorage.setItem('vorlane.microphone', stored);
  expect(readSavedMicrophone()).toEqual(expected);
});

test('a choice stays on the device, and one that is no microphone is refused', () => {
  saveMicrophoneSelection({ deviceId: 'a1', label: 'Desk' });
  expect(readSavedMicrophone()).toEqual({ deviceId: 'a1', label: 'Desk' });
  expect(() => saveMicrophoneSelection({ deviceId: '', label: 'Desk' })).toThrow();
  resetSession();
  expect(useMicrophoneSelectionStore.getState().selected?.label).toBe('Desk');
});

test('a session reset cancels the open question and frees the microphone', () => {
  // Clears the prompt itself, so that the cancelled question does not stay in the store.
  const cancel = vi.fn(() => useMicrophoneSelectionStore.setState({ prompt: null }));
  const released = vi.fn();
  const stop = onReleaseMicrophonePreviews(released);
  const prompt = { devices: [], suggestedId: 'default', missing: false, accept: vi.fn(), cancel };
  useMicrophoneSelectionStore.setState({ prompt, settingsOpen: true });
  resetSession();
  expect(cancel).toHaveBeenCalledTimes(1);
  expect(released).toHaveBeenCalledTimes(1);
  expect(useMicrophoneSelectionStore.getState()).toMatchObject({ settingsOpen: false });
  // Unregisters the listener, which would otherwise outlast this test.
  stop();
});

test('microphones are listed by name, and let go of afterwards', async () => {
  const streams: MediaStream[] = [];
  // Keeps the opened streams, so that the test can check their tracks after the listing has
  // returned.
  registerMicrophoneEngine(async () => ({
    readRecordingPermissionSnapshot: vi.fn(),
    requestMicrophonePermission: vi.fn(),
    async openMicrophoneStream() {
      streams.push(await navigator.mediaDevices.getUserMedia({ audio: true }));
      return streams[0]!;
    },
  }));
  const microphones = await listLabelledMicrophones(new AbortController().signal);
  expect(microphones.length).toBeGreaterThan(0);
  expect(microphones.every(({ label }) => label !== '')).toBe(true);
  expect(streams.flatMap((stream) => stream.getTracks()).every(isEnded)).toBe(true);
  // A signal that is already aborted must reject the listing instead of giving an empty list.
  await expect(listLabelledMicrophones(AbortSignal.abort())).rejects.toThrow(
    'Microphone selection cancelled',
  );
});

/**
 * May stand below its use, because the test bodies run only after the whole module has been
 * evaluated.
 */
const isEnded = (track: MediaStreamTrack) => track.readyState === 'ended';
