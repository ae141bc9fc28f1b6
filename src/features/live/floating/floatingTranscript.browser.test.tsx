/*
 * Renders the floating window in a browser with a double of the desktop shell in place of the real
 * one. `show` plays the part of the main window by emitting frames, and `sentMessages` reads what
 * the window has posted back. The tests thus cover both directions: what a frame makes visible,
 * and which requests the user's actions cause. A fresh double and a fresh window are set up before
 * each test.
 */
import '#base/testing/service.ts';
import '#ui/styles/styles.css';
import { beforeEach, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import type { TranscriptFrame } from '#hosts/desktop/transcriptFrame.ts';
import { installDesktopShell } from '#hosts/doubles/desktop.ts';
import type { HostDouble } from '#hosts/doubles/plugins.ts';
import FloatingTranscriptRoot from './FloatingTranscriptRoot.tsx';

const line = { id: 1, text: 'Hello', speaker: 'Agnes', speakerToneKey: 'a', translations: [] };
const block = { block_id: 'b', block_type: 'point', markdown: 'A point', segment_ids: ['s'] };
/**
 * Has only the fields that these tests need, hence the cast. `lineCount` is 900 with a single line
 * in `lines`, so the test can tell the reported total from the number of lines received.
 */
const frame = {
  phase: 'recording',
  paused: false,
  connectionState: 'connected',
  connectionLabel: 'Transcribing live',
  elapsed: 61,
  lines: [{ ...line, segment_id: 's' }],
  lineCount: 900,
  speakerCount: 3,
  mode: 'transcript',
  summaryBlocks: [block],
  summaryLanguage: 'en-US',
} as unknown as TranscriptFrame;

let host: HostDouble;
/**
 * `change` is spread last, so a test can replace any field, even with undefined to make the frame
 * invalid. `from` names the window that the message seems to come from.
 */
const show = (change: object = {}, from = 'main') => {
  const message = {
    type: 'transcript-frame',
    frame: { ...frame, elapsedUpdatedAtMs: Date.now(), ...change },
  };
  host.emit('Windows', 'message', { from, message });
};
/** Returns the messages that this window has sent to the main window, in short form. */
const sentMessages = () =>
  host.inputsOf('Windows.post').map((mail) => {
    const { to, message } = mail as { to: string; message: { type: string; action?: string } };
    return `${to} ${message.action ?? message.type}`;
  });
const press = (name: string) => page.getByRole('button', { name }).click();
const words = page.getByText('Hello');

beforeEach(async () => {
  // Narrower than the 42.5rem limit for columns, so the tests start with tabs.
  await page.viewport(500, 500);
  host = installDesktopShell({ windowId: 'transcript' });
  renderElement(<FloatingTranscriptRoot />);
  // Waits until the window has reported that it is ready before a test emits frames. This also
  // makes that report the first entry of the list.
  await expect.poll(sentMessages).toEqual(['main transcript-ready']);
});

test('shows the recording of the main window, and ignores invalid frames and those of other windows', async () => {
  await expect.element(page.getByText('Connecting live transcription')).toBeVisible();
  await expect.element(page.getByRole('button', { name: 'Stop recording' })).toBeDisabled();
  // Three frames that must be ignored: one from another window, one with an unexpected phase and
  // one without lines. The same frame without these changes is shown right after, which proves
  // that the changes were the reason.
  show({}, 'vorlane-assistant');
  show({ phase: 'stopping' });
  show({ lines: undefined });
  await expect.element(words).not.toBeInTheDocument();
  show();
  await expect.element(words).toBeVisible();
  // Of a long recording, a frame contains only the newest lines.
  await expect.element(page.getByText('Lines: 900 · Speakers: 3')).toBeVisible();
  // The clock runs by itself. On a busy device it may skip a second.
  await expect.element(page.getByRole('timer')).toHaveTextContent(/^1:(?!01)/);
  // The time stands still during a pause, so 70 seconds can be checked exactly as 1:10, unlike the
  // running clock above.
  show({ paused: true, pauseStatus: 'Paused by you', elapsed: 70 });
  await expect.element(page.getByRole('timer')).toHaveTextContent('1:10');
  await expect.element(page.getByRole('status').first()).toHaveTextContent('Paused by you');
});

test('shows the translation of a line, and a line that is still spoken from its text alone', async () => {
  // `text` holds the translation here and `originalText` the spoken words. The spoken line comes
  // only as the string `interim`, without a segment of its own.
  show({
    transcriptLanguage: 'fr',
    lines: [
      {
        ...line,
        text: 'Bonjour',
        originalText: 'Hello',
        translations: [{ language: 'fr', text: 'Bonjour' }],
      },
    ],
    interim: 'Au revoir',
  });
  await expect.element(page.getByText('Bonjour')).toBeVisible();
  await expect.element(page.getByText('Au revoir')).toBeVisible();
});

test("sends the user's actions to the main window, and does not change the recording itself", async () => {
  show();
  await press('Pause recording');
  await press('Stop recording');
  // The button stays enabled after the click, because only a new frame from the main window can
  // change the phase.
  await expect.element(page.getByRole('button', { name: 'Stop recording' })).toBeEnabled();
  await page.getByRole('tab', { name: 'Live summary' }).click();
  // The frame asks for the transcript after the user has chosen the summary. The summary must
  // stay, as only the first frame sets the pane.
  show({ mode: 'transcript' });
  await expect.element(page.getByText('A point')).toBeVisible();
  await press('Collapse');
  await expect.element(page.getByRole('tab').first()).not.toBeInTheDocument();
  await press('Expand');
  await press('Close the floating transcript');
  // `slice(1)` leaves out the ready message from the setup. The frame with a mode adds no entry,
  // since only the user's own choice is reported.
  expect(sentMessages().slice(1)).toEqual(
    ['pause-toggle', 'done', 'mode-summary', 'collapse', 'expand', 'dismiss'].map(
      (action) => `main ${action}`,
    ),
  );
});

test('opens the transcript from a source of the summary', async () => {
  // This is the first frame of the test, so its mode opens the summary without a click.
  show({ mode: 'summary' });
  await press('Sources');
  await press('Show in the transcript');
  await expect.element(words).toBeVisible();
  // The summary must be hidden again, which shows that the jump has switched the tab.
  await expect.element(page.getByText('A point')).not.toBeVisible();
});

test('a wide window shows both columns', async () => {
  await page.viewport(900, 500);
  show();
  await expect.element(words).toBeVisible();
  await expect.element(page.getByText('A point')).toBeVisible();
});
