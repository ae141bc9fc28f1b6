/*
 * Runs the floating transcript adapter against a double of the desktop shell. The tests act as the
 * page in the window by emitting messages, and as the user by calling the window plugin directly,
 * then compare the inputs that the plugin received. Much of the adapter's work is asynchronous, so
 * many checks poll.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { installDesktopShell } from '../doubles/desktop.ts';
import type { HostDouble } from '../doubles/plugins.ts';
import type { TranscriptWindowAdapter } from './adapters.ts';
import type { TranscriptFrame } from './transcriptFrame.ts';
import { getTranscriptWindowAdapter } from './transcriptWindow.ts';

const frame = { phase: 'recording', lines: [] as object[] } as TranscriptFrame;
let host: HostDouble;
let transcript: TranscriptWindowAdapter;

const say = (message: object, from = 'transcript') =>
  host.emit('Windows', 'message', { from, message });
const act = (action: unknown) => say({ type: 'transcript-action', action });
const newest = (method: string) => host.inputsOf(`Windows.${method}`).at(-1);

// The shell must be installed first, because the adapter is looked up from its plugins.
beforeEach(() => {
  host = installDesktopShell();
  transcript = getTranscriptWindowAdapter()!;
});
afterEach(() => transcript.close());

test('sends frames to the window once it is ready, and closes the window with the recording', async () => {
  expect(await transcript.open(frame)).toBe(true);
  transcript.update(frame);
  expect(host.inputsOf('Windows.post')).toEqual([]);
  // A ready message from another window must not start the frames.
  say({ type: 'transcript-ready' }, 'vorlane-assistant');
  expect(host.inputsOf('Windows.post')).toEqual([]);
  say({ type: 'transcript-ready' });
  expect(newest('post')).toEqual({
    to: 'transcript',
    message: { type: 'transcript-frame', frame },
  });

  transcript.close();
  await expect.poll(() => transcript.getVisible()).toBe(false);
});

test('closes a window that opens without a recording', async () => {
  say({ type: 'transcript-ready' });
  expect(newest('close')).toEqual({ id: 'transcript' });
});

test('a collapsed window keeps its lower right corner, and gets its size back when it is expanded', async () => {
  await transcript.open(frame);
  const place = host.plugins.Windows!.setBounds as (window: object) => Promise<void>;
  await place({ id: 'transcript', bounds: { x: 100, y: 100, width: 760, height: 520 } });
  act('collapse');
  // The lower right corner is at 100 + 760 = 860 and 100 + 520 = 620. Minus the collapsed size of
  // 360 × 76, that gives 500 and 544.
  const collapsed = { x: 500, y: 544, width: 360, height: 76 };
  await expect
    .poll(() => newest('setBounds'))
    .toMatchObject({ bounds: collapsed, resizable: false });
  act('expand');
  const expanded = { x: 100, y: 100, width: 760, height: 520 };
  await expect.poll(() => newest('setBounds')).toMatchObject({ bounds: expanded, resizable: true });
});

test("an open window stays where the user has moved it, and doesn't grow beyond the screen", async () => {
  await transcript.open(frame);
  act('collapse');
  // Wait for the collapse to finish, or its own `setBounds` could undo the move below.
  await expect.poll(() => newest('setBounds')).toMatchObject({ resizable: false });
  const place = host.plugins.Windows!.setBounds as (window: object) => Promise<void>;
  await place({ id: 'transcript', bounds: { x: 0, y: 30, width: 360, height: 76 } });
  expect(await transcript.open(frame)).toBe(true);
  expect(host.inputsOf('Windows.open')).toHaveLength(1);
  act('expand');
  // Keeping the corner would give x = 0 + 360 - 760 = -400 and y = 30 + 76 - 520 = -414. Both are
  // raised to 0, since the window began at no negative position.
  const bounds = { x: 0, y: 0, width: 760, height: 520 };
  await expect.poll(() => newest('setBounds')).toMatchObject({ bounds });
});

test('a new main page closes the window that a crashed page has left open', async () => {
  host = installDesktopShell();
  const windows = host.plugins.Windows as Record<string, (window: object) => Promise<void>>;
  // Opened past the adapter, so the one created next finds a window that it doesn't know. Closing
  // it must not count as a dismissal, or `open` would return false below.
  await windows.open!({ id: 'transcript', bounds: { width: 760, height: 520 } });
  transcript = getTranscriptWindowAdapter()!;
  await expect.poll(() => transcript.getVisible()).toBe(false);
  expect(await transcript.open(frame)).toBe(true);
  expect(await transcript.getVisible()).toBe(true);
});

test('a dismissed window opens again only at the request of the user', async () => {
  await transcript.open(frame);
  const visible = vi.fn();
  transcript.onVisibilityChange(visible);
  act('dismiss');
  await expect.poll(() => visible).toHaveBeenCalledWith(false);
  expect(await transcript.open(frame)).toBe(false);
  expect(await transcript.open(frame, { userInitiated: true })).toBe(true);
});

test('a window that was closed with a system shortcut stays closed until the next recording', async () => {
  await transcript.open(frame);
  const close = host.plugins.Windows!.close as (window: object) => Promise<void>;
  // Closing through the plugin leaves the adapter's `isOpen` set, which is how it recognizes that
  // the user closed the window.
  await close({ id: 'transcript' });
  expect(await transcript.open(frame)).toBe(false);
  // Ends the recording, which lifts the dismissal.
  transcript.close();
  expect(await transcript.open(frame)).toBe(true);
  // This time the adapter itself closes an open window. That isn't a dismissal, so the next
  // recording can open it at once.
  transcript.close();
  expect(await transcript.open(frame)).toBe(true);
  expect(await transcript.getVisible()).toBe(true);
});

test('passes on only known actions, and shows the main window before the recording ends', async () => {
  const actions = vi.fn();
  transcript.onAction(actions);
  // Neither this unknown action nor the language that isn't a string may reach the listener.
  act('stop');
  act({ type: 'transcript-language', language: 4 });
  act({ type: 'transcript-language', language: 'en' });
  act('done');
  await expect.poll(() => actions).toHaveBeenCalledTimes(2);
  expect(actions.mock.calls).toEqual([[{ type: 'transcript-language', language: 'en' }], ['done']]);
  // One call in total: `done` brings up the main window, a change of language doesn't.
  expect(host.inputsOf('SystemShell.mainWindow')).toEqual([{ action: 'show' }]);
});
