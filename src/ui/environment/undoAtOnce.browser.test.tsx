/*
 * Types into a textarea and an input, and expects a single undo to empty each field.
 */
import { useState } from 'react';
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { undoAtOnce } from './undoAtOnce.ts';

/**
 * Both fields are controlled, so React writes to them after each letter, which is the situation
 * that `undoAtOnce` handles.
 */
function Fields() {
  const [text, setText] = useState('');
  const [title, setTitle] = useState('');
  return (
    <>
      <textarea value={text} onChange={({ target }) => setText(target.value)} />
      <input aria-label="Title" value={title} onChange={({ target }) => setTitle(target.value)} />
    </>
  );
}

test('undoes a whole typed text at once', async () => {
  // Must run before the clicks below, because a field is prepared only when it receives the focus.
  undoAtOnce();
  renderElement(<Fields />);
  for (const field of [page.getByRole('textbox').first(), page.getByLabelText('Title')]) {
    await field.click();
    await userEvent.keyboard('A word');
    await expect.element(field).toHaveValue('A word');
    await userEvent.keyboard('{ControlOrMeta>}z{/ControlOrMeta}');
    await expect.element(field).toHaveValue('');
  }
});
