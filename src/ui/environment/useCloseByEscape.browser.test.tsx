import { useState } from 'react';
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { useCloseByEscape } from './useCloseByEscape.ts';

function Layer({ name }: { name: string }) {
  const [open, setOpen] = useState(false);
  useCloseByEscape(open, () => setOpen(false));
  return (
    <button type="button" aria-expanded={open} onClick={() => setOpen(true)}>
      {name}
    </button>
  );
}

test('Escape closes what was opened last, and one thing at a time', async () => {
  renderElement(
    <>
      <Layer name="Calendar" />
      <Layer name="Review" />
    </>,
  );
  const layer = (name: string, expanded: boolean) => page.getByRole('button', { name, expanded });
  await layer('Review', false).click();
  await layer('Calendar', false).click();
  await userEvent.keyboard('{Escape}');
  await expect.element(layer('Calendar', false)).toBeVisible();
  await expect.element(layer('Review', true)).toBeVisible();
  await userEvent.keyboard('{Escape}');
  await expect.element(layer('Review', false)).toBeVisible();
});
