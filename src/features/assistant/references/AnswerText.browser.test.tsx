/*
 * Renders AnswerText in a real browser, because both tests need what only a browser does:
 * measuring layout and passing clicks up to the document. One test guards the width of the text
 * column, the other the choice between the pane and the browser's own handling of a link.
 */
import { MemoryRouter } from 'react-router';
import { expect, onTestFinished, test } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import '#ui/styles/styles.css';
import type { ProfileChatReference } from '../chat/records.ts';
import { OpenBesideContext } from '../reviewPane.ts';
import { AnswerText } from './AnswerText.tsx';

test('keeps the text in its column if the answer contains a long line of code', async () => {
  // An unbroken code line of 500 characters would widen a grid column that may grow with its
  // content.
  const text = `${'Words and words. '.repeat(20)}\n\n\`\`\`\n${'wide '.repeat(100)}\n\`\`\``;
  renderElement(
    <MemoryRouter>
      <div className="grid" style={{ width: 320 }}>
        <AnswerText message={{ text }} onOpenReference={() => undefined} />
      </div>
    </MemoryRouter>,
  );
  const words = page.getByText('Words and words.', { exact: false }).last();
  await expect.element(words).toBeVisible();
  // The column is 320 pixels wide, so the limit leaves 10 pixels of tolerance.
  await expect.poll(() => words.element().getBoundingClientRect().width).toBeLessThan(330);
});

test('opens a linked moment beside the thread, or in a new tab if Ctrl is pressed', () => {
  const opened: unknown[] = [];
  // Runs after React's handlers, as the event reaches the document last. A default that is still
  // allowed means the browser would follow the link, which is recorded and then stopped.
  const leaveToBrowser = (event: MouseEvent) => {
    if (!event.defaultPrevented) opened.push('tab');
    event.preventDefault();
  };
  document.addEventListener('click', leaveToBrowser);
  onTestFinished(() => document.removeEventListener('click', leaveToBrowser));
  const references = [{ source: 'vorlane_moment', external_id: '5' }] as ProfileChatReference[];
  const message = { text: '[Car park](/moments/5)', references };
  const place = renderElement(
    <MemoryRouter>
      <OpenBesideContext value={({ kind }) => opened.push(kind) > 0}>
        <AnswerText message={message} onOpenReference={() => undefined} />
      </OpenBesideContext>
    </MemoryRouter>,
  );
  for (const ctrlKey of [false, true]) {
    const click = new MouseEvent('click', { ctrlKey, bubbles: true, cancelable: true });
    place.querySelector('a')!.dispatchEvent(click);
  }
  expect(opened).toEqual(['moment', 'tab']);
});
