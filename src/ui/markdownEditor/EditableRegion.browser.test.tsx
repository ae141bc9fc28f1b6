/*
 * Checks in the browser how a click, Enter or early typing leads from a shown text into its
 * editor: where the caret lands, what ends the editing, and who gets words typed while the editor
 * loads. The first tests render the region alone and look at what `onEdit` receives. `Text`
 * connects the region with `Editing` and hands the reported target over as state. Several later
 * tests call `holdTouchKeyboard` themselves, then render an editor or click elsewhere to see where
 * the words go.
 */
import { useEffect, useState } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import { cdp, page, userEvent } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { resetSession } from '#transport/session/generation.ts';
import '#ui/styles/styles.css';
import type { CaretTarget } from './caretTarget.ts';
import { EditableRegion } from './EditableRegion.tsx';
import { focusEditorAtCaret } from './focusEditorAtCaret.ts';
import { inlineEditorDismissHandlers } from './inlineEditorDismissHandlers.ts';
import { holdTouchKeyboard, releaseKeyboardHolds } from './keyboardHold.ts';
import { MarkdownEditor } from './MarkdownEditor.tsx';
import { useMarkdownEditor } from './useMarkdownEditor.ts';

const onEdit = vi.fn<(target?: CaretTarget) => void>();
beforeEach(() => onEdit.mockClear());

/** Clicks right after a part of the text in an element. */
async function clickAfter(element: Element, part: string): Promise<void> {
  const range = document.createRange();
  // The element must begin with a text node that contains the whole part, because only this node
  // is searched.
  const text = element.firstChild as Text;
  const end = text.data.indexOf(part) + part.length;
  // Measures just the last character of the part. A click 1 px inside its right edge is nearer to
  // the place after the character than to the place before it.
  range.setStart(text, end - 1);
  range.setEnd(text, end);
  const character = range.getBoundingClientRect();
  const around = element.getBoundingClientRect();
  const position = {
    x: character.right - around.left - 1,
    y: (character.top + character.bottom) / 2 - around.top,
  };
  await userEvent.click(element, { position });
}

test('reports where in the text the user has clicked', async () => {
  renderElement(
    <EditableRegion onEdit={onEdit}>
      <p>a b c</p>
      <ul>
        <li>same</li>
        <li>same</li>
      </ul>
      <div style={{ height: 40 }} data-testid="empty" />
    </EditableRegion>,
  );
  await clickAfter(page.getByText('a b c').element(), 'a b');
  // `text` and `offset` leave out blanks, so "a b" counts as 2, while `exactOffset` includes the
  // blank and is 3.
  expect(onEdit.mock.lastCall![0]).toMatchObject({
    text: 'abc',
    occurrence: 0,
    offset: 2,
    exactOffset: 3,
  });
  await clickAfter(page.getByText('same').last().element(), 'sa');
  // Both items have the same text, so only `occurrence`, counted from 0, tells them apart.
  expect(onEdit.mock.lastCall![0]).toMatchObject({ text: 'same', occurrence: 1, offset: 2 });
  await page.getByTestId('empty').click();
  expect(onEdit.mock.lastCall![0]).toMatchObject({ text: '' });
});

test('keeps links, buttons and selections in the text working, and starts the editing on Enter', async () => {
  const press = vi.fn();
  renderElement(
    <EditableRegion onEdit={onEdit} label="Title">
      Some words <a href="#there">there</a> <button onClick={press}>Ana</button>
    </EditableRegion>,
  );
  const region = page.getByRole('group', { name: 'Title' });
  await page.getByRole('link').click();
  await page.getByRole('button').click();
  await region.click({ modifiers: ['Shift'], position: { x: 5, y: 5 } });
  document.getSelection()!.selectAllChildren(region.element());
  // A real click would first collapse the selection, so the event is dispatched directly. Its
  // `detail` is 0, and below 2 the region checks for a selection. It must bubble to reach React's
  // listener.
  region.element().dispatchEvent(new MouseEvent('click', { bubbles: true }));
  expect(press).toHaveBeenCalledOnce();
  expect(location.hash).toBe('#there');
  expect(onEdit).not.toHaveBeenCalled();

  // Enter is ignored when it comes from an element inside the region, such as the button, so the
  // region itself needs the focus.
  region.element().focus();
  await userEvent.keyboard('{Enter}');
  expect(onEdit).toHaveBeenCalledExactlyOnceWith();
});

/**
 * Forty paragraphs are higher than the 300 px box in `Text`, so a line in the middle can only be
 * reached by scrolling.
 */
const lines = Array.from({ length: 40 }, (_, index) => `Line ${index} of a long text`);

function Editing({ at, onFinish }: { at?: CaretTarget; onFinish: () => void }) {
  const editor = useMarkdownEditor({ initialMarkdown: lines.join('\n\n'), label: 'Text' });
  useEffect(() => {
    // The editor may not exist yet in the first render, so the caret is set as soon as there is
    // one.
    if (editor) focusEditorAtCaret(editor, at);
  }, [editor, at]);
  // The padding puts the text 90 px lower than in the region, so a line would jump if the scroll
  // position weren't adjusted.
  return (
    <div
      style={{ paddingTop: 90 }}
      {...inlineEditorDismissHandlers({ finish: onFinish, stay() {} })}
    >
      <MarkdownEditor editor={editor} />
    </div>
  );
}

function Text({ onFinish }: { onFinish: () => void }) {
  // The target is wrapped in an object, so that editing without a target still differs from not
  // editing.
  const [editing, setEditing] = useState<{ at?: CaretTarget }>();
  return (
    <>
      <div style={{ height: 300, overflowY: 'auto' }}>
        {editing ? (
          <Editing at={editing.at} onFinish={onFinish} />
        ) : (
          <EditableRegion onEdit={(at) => setEditing({ at })}>
            {lines.map((line) => (
              <p key={line}>{line}</p>
            ))}
          </EditableRegion>
        )}
      </div>
      <button>Elsewhere</button>
    </>
  );
}

test('opens the editor with the caret in the clicked word, and keeps the line in place on the screen', async () => {
  renderElement(<Text onFinish={() => {}} />);
  const line = page.getByText('Line 20 of');
  line.element().scrollIntoView({ block: 'center' });
  // Measured before the click, because the editor then replaces this paragraph.
  const { top } = line.element().getBoundingClientRect();
  await clickAfter(line.element(), 'Line 20');
  await expect.element(page.getByRole('textbox')).toHaveFocus();
  // The typed sign shows where the caret is: it must land directly after "20".
  await userEvent.keyboard('!');
  const changed = page.getByText('Line 20! of a long text');
  await expect.element(changed).toBeInViewport();
  expect(Math.abs(changed.element().getBoundingClientRect().top - top)).toBeLessThan(8);
});

test('ends the editing when the user leaves the editor, but not when they use its tools', async () => {
  const finish = vi.fn();
  renderElement(<Text onFinish={finish} />);
  await page.getByText('Line 1 of').click();
  await expect.element(page.getByRole('textbox')).toHaveFocus();
  // This Escape follows a slash and must not end the editing, unlike the Escape further down.
  await userEvent.keyboard('{Enter}/{Escape}');
  expect(finish).not.toHaveBeenCalled();
  // Selects the slash, which is alone on the new line, so that the link is put on it.
  await userEvent.keyboard('{Shift>}{Home}{/Shift}');
  await page.getByRole('button', { name: 'Link' }).click();
  await userEvent.keyboard('example.org{Enter}');
  // A missing call can't be polled for, so a delayed `finish` gets 50 ms to show up.
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect(finish).not.toHaveBeenCalled();

  await userEvent.keyboard('!{Escape}');
  await expect.element(page.getByText('/!')).toBeVisible();
  expect(finish).toHaveBeenCalledTimes(1);
  await page.getByRole('button', { name: 'Elsewhere' }).click();
  // The mock doesn't close the editor, so leaving it after Escape counts as a second call.
  await expect.poll(() => finish.mock.calls.length).toBe(2);
});

test('adds text that was typed before the editor has loaded', async () => {
  holdTouchKeyboard(100, () => {});
  await userEvent.keyboard('First{Enter}Next');
  renderElement(<Editing onFinish={() => {}} />);
  // Without a target the caret goes to the end: "First" joins the last line, and the typed Enter
  // starts a new paragraph for "Next".
  await expect.element(page.getByText('Line 39 of a long textFirst')).toBeVisible();
  await expect.element(page.getByText('Next', { exact: true })).toBeVisible();
  expect(document.querySelector('[data-vl-keyboard-hold]')).toBeNull();
});

test('keeps what is typed after a double click on a word while the editor is still loading', async () => {
  renderElement(
    <EditableRegion onEdit={onEdit} label="Title">
      Some words
    </EditableRegion>,
  );
  await page.getByRole('group', { name: 'Title' }).dblClick({ position: { x: 5, y: 5 } });
  await userEvent.keyboard('Here');
  // `onEdit` is a mock and opens no editor, so the words are read straight from the hold.
  expect(releaseKeyboardHolds()).toBe('Here');
});

test('offers text that was typed for an editor if the user goes elsewhere before the editor has loaded', async () => {
  const offerText = vi.fn();
  renderElement(<input aria-label="Elsewhere" />);
  holdTouchKeyboard(100, offerText);
  await userEvent.keyboard('First');
  await page.getByRole('textbox', { name: 'Elsewhere' }).click();
  await userEvent.keyboard('Next');
  // Only words typed before the click are offered. Those typed afterwards belong to the field.
  expect(offerText).toHaveBeenCalledExactlyOnceWith('First');
  await expect.element(page.getByRole('textbox', { name: 'Elsewhere' })).toHaveValue('Next');
});

test("doesn't offer the text to the next user after a sign-out", async () => {
  const offerText = vi.fn();
  renderElement(<input aria-label="Elsewhere" />);
  holdTouchKeyboard(100, offerText);
  await userEvent.keyboard('Secret');
  // Must come before the click, which would otherwise offer the text as in the test above.
  resetSession();
  await page.getByRole('textbox', { name: 'Elsewhere' }).click();
  expect(document.querySelector('[data-vl-keyboard-hold]')).toBeNull();
  expect(offerText).not.toHaveBeenCalled();
});

test("an editor that has loaded late doesn't take the focus from a field in which the user is writing", async () => {
  renderElement(<input aria-label="Elsewhere" />);
  const elsewhere = page.getByRole('textbox', { name: 'Elsewhere' });
  await elsewhere.click();
  renderElement(
    <>
      <input aria-label="Elsewhere" />
      <Editing onFinish={() => {}} />
    </>,
  );
  // Typing before the editor has appeared would prove nothing about the focus.
  await expect.element(page.getByText('Line 39 of a long text')).toBeInTheDocument();
  await userEvent.keyboard('Here');
  await expect.element(elsewhere).toHaveValue('Here');
});

test('adds the whole word if an input method was composing the word while the editor loaded', async () => {
  // The browser's debugging protocol can leave a composition unfinished, which plain key presses
  // can't.
  const keyboard = cdp() as unknown as {
    send: (method: string, input: Record<string, unknown>) => Promise<void>;
  };
  const compose = (text: string) =>
    keyboard.send('Input.imeSetComposition', {
      text,
      selectionStart: 0,
      selectionEnd: text.length,
    });
  holdTouchKeyboard(100, () => {});
  await compose('nih');
  renderElement(<Editing onFinish={() => {}} />);
  // The editor has to appear in the middle of the composition, while "nih" is still provisional.
  await expect.element(page.getByText('Line 39 of a long text')).toBeVisible();
  await compose('nihao');
  // Commits the word in place of the provisional letters. The exact match below fails if any of
  // "nihao" stays behind.
  await keyboard.send('Input.insertText', { text: '你好' });
  await expect.element(page.getByText('Line 39 of a long text你好', { exact: true })).toBeVisible();
});
