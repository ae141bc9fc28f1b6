/*
 * Drives a small controlled input with typed keys and with a composition sent over the browser's
 * debugging protocol, to check the caret and the moment of cleaning.
 */
import { useState } from 'react';
import { expect, test } from 'vitest';
import { renderElement } from '#base/testing/renderElement.ts';
import { cdp, page, userEvent } from 'vitest/browser';
import { cleanTyping } from './cleanTyping.ts';

function Field() {
  const [value, setValue] = useState('');
  const upperCase = (typed: string) => typed.trim().toUpperCase();
  return <input aria-label="Code" value={value} {...cleanTyping(upperCase, setValue)} />;
}

test('cleans typed text without moving the caret, and waits for the end of a composition', async () => {
  renderElement(<Field />);
  const field = page.getByLabelText('Code');
  await userEvent.click(field);
  // The left arrow puts the caret between A and D. After `b` is cleaned the caret must stand at 2,
  // or `c` would land after D and give ABDC.
  await userEvent.keyboard('ad{ArrowLeft}bc');
  await expect.element(field).toHaveValue('ABCD');

  const session = cdp() as unknown as {
    send(method: string, inputs: Record<string, unknown>): Promise<unknown>;
  };
  for (const text of ['x', 'xy'])
    await session.send('Input.imeSetComposition', { text, selectionStart: 2, selectionEnd: 2 });
  await session.send('Input.insertText', { text: 'xy' });
  await expect.element(field).toHaveValue('ABCXYD');
});
