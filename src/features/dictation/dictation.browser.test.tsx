/*
 * Runs the dictation button in a real browser against a test service, from the click or key press
 * to the text in the field. `Panel` renders `Note`, whose text state is shared by a textarea and
 * the button, and tells the button through a context whether the field can be seen. Before each
 * test the service is reset, a new user session is stored and the panel is rendered, so the tests
 * start from the text "Note: ". Some tests replace timers, the microphone stream or
 * `WebSocket.prototype.send`, and have to restore them because these are shared by the whole page.
 */
import { service } from '#base/testing/service.ts';
import { useRef, useState } from 'react';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { writeRecorder } from '#features/recorderState/recorderStore.ts';
import { resetSession } from '#transport/session/generation.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { ToastProvider } from '#ui/toast/ToastProvider.tsx';
import { FieldsSeenContext } from './fieldsSeen.ts';
import { loadDictationCapabilities } from './capabilities.ts';
import { VoiceDictationButton } from './VoiceDictationButton.tsx';

/**
 * Holds the values that the dictation button writes, in order. What the user types goes straight
 * to `setText` and isn't recorded.
 */
const writes: string[] = [];

function Note() {
  const [text, setText] = useState('Note: ');
  function write(value: string): void {
    writes.push(value);
    setText(value);
  }
  const field = useRef<HTMLTextAreaElement>(null);
  return (
    <ToastProvider>
      <textarea ref={field} value={text} onChange={({ target }) => setText(target.value)} />
      <VoiceDictationButton scene="note" value={text} onChange={write} inputRef={field} />
    </ToastProvider>
  );
}

function Panel() {
  const [isOpen, setIsOpen] = useState(true);
  return (
    <FieldsSeenContext value={isOpen}>
      <Note />
      <button onClick={() => setIsOpen(false)}>Close</button>
    </FieldsSeenContext>
  );
}

const field = page.getByRole('textbox');
const button = (name: string) => page.getByRole('button', { name });
/**
 * The field's text without its initial "Note: ", so an empty string means that nothing has been
 * dictated.
 */
const spoken = () => (field.element() as HTMLTextAreaElement).value.replace('Note: ', '');

beforeEach(async () => {
  writes.length = 0;
  await service.reset();
  storeTokens(await service.signIn());
  resetSession();
  renderElement(<Panel />);
  await expect.element(button('Dictate')).toBeVisible();
  await field.click();
});

test('writes the spoken words, polishes them, and can restore the exact words', async () => {
  // The second click of the double click must not finish the dictation that the first one has
  // started.
  await button('Dictate').dblClick();
  await expect.element(page.getByText('Listening…')).toBeInTheDocument();
  await expect.poll(spoken).not.toBe('');
  await button('Finish dictation').click();
  await expect.element(button('Back to the exact words')).toBeVisible();
  const polished = spoken();
  expect(polished).toMatch(/^[A-Z].*[.?]$/);
  // The text must never become shorter, because the connection may close at any time.
  const lengths = writes.map((text) => text.length);
  // Sorting by length changes nothing if no write is shorter than the one before it: 6, 9, 9
  // passes, 6, 9, 8 fails. This has to be checked before the exact words are restored, since they
  // lack the punctuation and are shorter.
  expect(lengths).toEqual(lengths.toSorted((one, other) => one - other));

  await button('Back to the exact words').click();
  expect(spoken()).toBe(polished.toLowerCase().replaceAll(/[.,?]/g, ''));
  // Polls because the feedback request may reach the service some time after the click.
  await expect
    .poll(async () => (await service.requests()).map(({ call }) => call))
    .toContain('POST /dictation/feedback');
});

test.each<[string, () => unknown]>([
  ['the field is no longer visible', () => button('Close').click()],
  ['a recording starts', () => writeRecorder({ phase: 'starting' })],
])('stops and keeps the text when %s', async (_when, happen) => {
  // The recorder's state outlives the rendered panel, so it is set back for the tests that follow.
  onTestFinished(() => writeRecorder({ phase: 'idle' }));
  await button('Dictate').click();
  await expect.poll(spoken).not.toBe('');
  await happen();
  // The offer of the exact words shows that the dictation was finished with a result, and not
  // thrown away.
  await expect.element(button('Back to the exact words')).toBeVisible();
  await expect.element(button('Dictate')).toHaveAttribute('aria-pressed', 'false');
  expect(spoken()).not.toBe('');
});

test('stops offering the exact words when the user clears the field', async () => {
  await button('Dictate').click();
  await expect.poll(spoken).not.toBe('');
  await button('Finish dictation').click();
  await expect.element(button('Back to the exact words')).toBeVisible();
  await field.clear();
  await expect.element(button('Back to the exact words')).not.toBeInTheDocument();
});

test('restores the previous text if another key is pressed while the dictation key is held', async () => {
  await userEvent.keyboard('{AltRight>}');
  await expect.element(button('Release to finish')).toBeVisible();
  await expect.poll(spoken).not.toBe('');
  // Presses x while AltRight is still down, and only then releases AltRight.
  await userEvent.keyboard('x{/AltRight}');
  await expect.element(button('Dictate')).toBeVisible();
  // The dictated words must be gone. The x itself may or may not reach the field, because it is
  // typed with Alt held.
  expect(spoken()).toMatch(/^x?$/);
});

test.each([
  ['AltGraph', 'AltGraph', undefined],
  ['Alt with another key', 'Alt', 'KeyL'],
])('does not start with a key that types special characters: %s', async (_what, key, other) => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  const press = (keys: KeyboardEventInit) =>
    field.element().dispatchEvent(new KeyboardEvent('keydown', { ...keys, bubbles: true }));
  const expectSilence = async (milliseconds: number) => {
    await vi.advanceTimersByTimeAsync(milliseconds);
    await expect.element(button('Dictate')).toHaveAttribute('aria-pressed', 'false');
  };
  // Both cases press the same physical key. They differ in `key`, which is "AltGraph" on layouts
  // where it types special characters.
  press({ code: 'AltRight', key });
  await expectSilence(300);
  // The other key comes 300 ms after the first, when dictation hasn't started yet, and must
  // prevent the start for good. The AltGraph case has no other key and just goes on waiting.
  if (other) press({ code: other, key: '@' });
  await expectSilence(1000);
});

test('ends at the time limit, and says so until the user dictates again', async () => {
  const { max_duration_ms: limit } = (await loadDictationCapabilities())!;
  // The timers have to be replaced before the click, because the session sets its time limit with
  // `setTimeout` once the recording begins. The session stops itself slightly before `limit`, so
  // advancing by the whole limit is enough.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  (button('Dictate').element() as HTMLElement).click();
  await expect.element(button('Finish dictation')).toBeVisible();
  await vi.advanceTimersByTimeAsync(limit);
  vi.useRealTimers();
  const notice = page.getByText('Dictation has reached its time limit and ended.');
  await expect.element(notice).toBeVisible();
  await button('Dictate').click();
  await expect.element(notice).not.toBeInTheDocument();
});

test('stops and shows an error when the connection closes', async () => {
  // The session treats any close of the socket as a lost connection, whatever its code. No text
  // has arrived by then, so the field must stay as it was.
  await service.script('GET /ws/dictation', { close: 1011 });
  await button('Dictate').click();
  await expect.element(page.getByText('The connection was lost.')).toBeVisible();
  await expect.element(button('Dictate')).toBeEnabled();
  expect(spoken()).toBe('');
});

test('stops when the microphone is unplugged, and reports that no voice was heard', async () => {
  // Nothing is connected to this destination, so its stream is a working microphone that delivers
  // silence.
  const { stream } = new AudioContext().createMediaStreamDestination();
  const opening = vi.spyOn(navigator.mediaDevices, 'getUserMedia').mockResolvedValue(stream);
  const sending = vi.spyOn(WebSocket.prototype, 'send');
  onTestFinished(() => [opening, sending].forEach((spy) => spy.mockRestore()));
  await button('Dictate').click();
  // Counts the audio messages, each with a quarter of a second.
  const blocks = () =>
    sending.mock.calls.filter(([frame]) => (frame as Uint8Array).byteLength > 8000).length;
  // A block has 4096 samples of 2 bytes, so its message exceeds 8000 bytes, unlike the start and
  // stop messages. Eleven blocks at 16,000 Hz last about 2.8 seconds, which is longer than the 2
  // seconds up to which an empty result is accepted without an error.
  await expect.poll(blocks, { timeout: 20_000 }).toBeGreaterThan(10);
  // Browsers don't fire `ended` when a script stops a track, so the event of an unplugged
  // microphone is dispatched by hand.
  stream.getTracks()[0]!.dispatchEvent(new Event('ended'));
  await expect.element(page.getByText('No voice was heard.')).toBeVisible();
  await expect.element(button('Dictate')).toBeEnabled();
});

test('stops after a timeout if the service does not respond, and keeps the text', async () => {
  await button('Dictate').click();
  await expect.poll(spoken).not.toBe('');
  const { send } = WebSocket.prototype;
  // Swallows what is sent on the dictation socket, so the stop message never reaches the service,
  // while other sockets keep working. It is a `function` because it needs the socket as `this`.
  const lost = vi.spyOn(WebSocket.prototype, 'send').mockImplementation(function (
    this: WebSocket,
    data,
  ) {
    if (!this.url.includes('/ws/dictation')) send.call(this, data);
  });
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  // The response timeout is set during this click, so the fake timers must be in place already.
  // The clock is then advanced synchronously, which leaves no chance for a message to arrive and
  // restart the timeout.
  (button('Finish dictation').element() as HTMLElement).click();
  vi.advanceTimersByTime(10_000);
  vi.useRealTimers();
  await expect.element(page.getByText('The connection was lost.')).toBeVisible();
  await expect.element(button('Dictate')).toBeEnabled();
  expect(spoken()).not.toBe('');
  lost.mockRestore();
});

test('requests the capabilities again after a failed request', async () => {
  resetSession();
  // The first load fails and the second succeeds, which shows that a failed result isn't kept for
  // later calls.
  await service.script('GET /dictation/capabilities', { status: 500 });
  expect(await loadDictationCapabilities()).toBeUndefined();
  expect(await loadDictationCapabilities()).toBeDefined();
});
