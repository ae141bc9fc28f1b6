/*
 * Tests the dock, the import button and the source picker in a browser. The dock is driven by
 * writing states into the recorder store, while the other two get callbacks as props whose calls
 * are checked. Assertions with `expect.element` are retried until the page has caught up; those on
 * mocks and on `query()` look only once, so they have to follow a step that has already settled.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { ToastProvider } from '#ui/toast/ToastProvider.tsx';
import { writeRecorder } from '#features/recorderState/recorderStore.ts';
import { testTarget } from '#models/conferences/testTarget.ts';
import { RecordingDock } from './RecordingDock.tsx';
import { RecordingImportButton } from './RecordingImportButton.tsx';
import { RecordingSourcePicker } from './RecordingSourcePicker.tsx';

const button = (name: string) => page.getByRole('button', { name });

// Ends the recording, so that it isn't still running when the next test begins.
afterEach(() => {
  writeRecorder({ phase: 'idle' });
});

test('shows the dock during a recording, with buttons that work', async () => {
  const open = vi.fn();
  const stopRecording = vi.fn();
  const pauseRecording = vi.fn();
  // The actions are replaced before the dock renders, because it reads them from the store without
  // subscribing to them.
  writeRecorder({ stopRecording, pauseRecording });
  renderElement(
    <RecordingDock liftedForTabs liftedForComposer={false} onRecordPage={false} onOpen={open} />,
  );
  expect(button('Stop recording').query()).toBeNull();

  // 65 seconds are one minute and five seconds, so the clock reads `1:05`.
  writeRecorder({ phase: 'recording', elapsed: 65 });
  await expect.element(page.getByText('1:05')).toBeVisible();
  // A double click has to count as one, which the loop below checks with `toHaveBeenCalledOnce`.
  await button('Pause recording').dblClick();
  await button('Open the recording').click();
  await button('Stop recording').click();
  for (const act of [open, pauseRecording, stopRecording]) expect(act).toHaveBeenCalledOnce();

  // The dock stays in this phase, but its stop button is disabled, because the phase is neither
  // `recording` nor `paused`.
  writeRecorder({ phase: 'stopping' });
  await expect.element(button('Stop recording')).toBeDisabled();
  writeRecorder({ phase: 'idle' });
  // The dock remains mounted for its exit transition, so its removal has to be awaited.
  await expect.element(button('Stop recording')).not.toBeInTheDocument();
});

test('the dock shows whether the user is heard live, muted or only recorded', async () => {
  const session = { conferenceTarget: testTarget, conferenceAttachStatus: 'attached' } as const;
  writeRecorder({ phase: 'recording', ...session });
  renderElement(
    <RecordingDock
      liftedForTabs
      liftedForComposer={false}
      onRecordPage={false}
      onOpen={() => {}}
    />,
  );
  await expect.element(page.getByText('Live', { exact: true })).toBeVisible();
  writeRecorder({ isMicrophoneOff: true });
  await expect.element(page.getByText('Muted', { exact: true })).toBeVisible();
  // Without a conference target there is no audience, so the label falls back to that of a plain
  // recording.
  writeRecorder({ isMicrophoneOff: false, conferenceTarget: undefined });
  await expect.element(page.getByText('Recording', { exact: true })).toBeVisible();
});

test('a phone shows the dock only after the user has left the live view', async () => {
  // On the record page, the dock appears only if the live view is not visible, which `minimized`
  // brings about here.
  writeRecorder({ phase: 'recording', minimized: true });
  renderElement(
    <RecordingDock mobile onRecordPage liftedForTabs liftedForComposer onOpen={() => {}} />,
  );
  await expect.element(button('Stop recording')).toBeVisible();
  writeRecorder({ minimized: false });
  await expect.element(button('Stop recording')).not.toBeInTheDocument();
});

const sound = (name = 'talk.mp3', size = 1) =>
  new File(['x'.repeat(size)], name, { type: 'audio/mpeg' });

test('imports one audio file after the user has confirmed it', async () => {
  // The mock fills `finish` and `tell` anew on each call, so that the test decides when the latest
  // upload reports progress and how it ends.
  let finish!: (isAccepted: boolean) => void;
  let tell!: (fraction: number) => void;
  const importFile = vi.fn((_: File, onProgress: (fraction: number) => void) => {
    // A progress of 0 must leave the bar without a value, which is checked below by the missing
    // `aria-valuenow`.
    onProgress(0);
    tell = onProgress;
    return new Promise<boolean>((resolve) => (finish = resolve));
  });
  const place = renderElement(
    <ToastProvider>
      <RecordingImportButton onImport={importFile} />
    </ToastProvider>,
  );
  const chooser = page.elementLocator(place.querySelector('input')!);
  // A text file is refused with a message. The next file is accepted but cancelled, so neither
  // reaches `importFile`.
  await userEvent.upload(chooser, new File(['text'], 'notes.txt', { type: 'text/plain' }));
  await expect.element(page.getByText(/^Choose one non-empty audio or video file/)).toBeVisible();
  await userEvent.upload(chooser, sound());
  await button('Cancel').click();
  expect(importFile).not.toHaveBeenCalled();
  await userEvent.upload(chooser, sound());
  await button('Start import').click();
  const progress = page.getByRole('progressbar', { name: 'talk.mp3' });
  await expect.element(progress).not.toHaveAttribute('aria-valuenow');
  tell(0.4);
  await expect.element(progress).toHaveAttribute('aria-valuenow', '40');

  const close = page.getByRole('dialog').getByRole('button', { name: 'Close' });
  // The user can close the dialog during the upload. It stays closed if the upload fails.
  await close.click();
  // With the dialog closed, the button is what still shows the progress.
  await expect.element(button('Import recording 40%')).toBeVisible();
  finish(false);
  // The pattern is anchored at both ends to prove that the percentage is gone, since a name passed
  // to `getByRole` also matches as part of a longer one.
  await expect.element(button('Import recording')).toHaveTextContent(/^Import recording$/);
  expect(button('Start import').query()).toBeNull();
  // If the dialog stays open, the user can try again.
  await userEvent.upload(chooser, sound());
  // This time the dialog stays open while the upload fails, so the same file can be confirmed
  // again without choosing it anew.
  await button('Start import').click();
  finish(false);
  await expect.element(button('Start import')).toBeEnabled();
  await button('Start import').click();
  finish(true);
  await expect.element(button('Start import')).not.toBeInTheDocument();
  // The three calls are the failure with a closed dialog, the failure with an open one and the
  // accepted attempt.
  expect(importFile).toHaveBeenCalledTimes(3);
});

test('the arrow keys wrap around at the ends of the list of sources', async () => {
  const choose = vi.fn();
  renderElement(
    <RecordingSourcePicker open source="microphone" onSelect={choose} onClose={() => {}} />,
  );
  await expect.element(page.getByRole('option', { selected: true })).toHaveFocus();
  // The focus starts on the selected microphone, the first option. ArrowUp therefore wraps to the
  // last one, `mixed`, and Enter chooses it.
  await userEvent.keyboard('{ArrowUp}{Enter}');
  expect(choose).toHaveBeenCalledWith('mixed');
});
