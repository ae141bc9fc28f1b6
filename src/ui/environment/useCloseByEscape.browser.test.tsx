/*
 * Checks which of several open layers Escape closes. Each `Layer` shows its state in
 * `aria-expanded`, and the tests find the buttons by that state.
 */
import { type ReactNode, useState } from 'react';
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { useCloseByEscape } from './useCloseByEscape.ts';

interface LayerProps {
  name: string;
  isOpen?: boolean;
  children?: ReactNode;
}

function Layer({ name, isOpen = false, children }: LayerProps) {
  const [open, setOpen] = useState(isOpen);
  useCloseByEscape(open, () => setOpen(false));
  return (
    <>
      <button type="button" aria-expanded={open} onClick={() => setOpen(true)}>
        {name}
      </button>
      {children}
    </>
  );
}

/**
 * Matches only while the layer is in the given state, so waiting for this button to be visible
 * also checks whether the layer is open.
 */
const layer = (name: string, expanded: boolean) => page.getByRole('button', { name, expanded });

test('closes one layer with each press on Escape, the last opened first', async () => {
  renderElement(
    <>
      <Layer name="Calendar" />
      <Layer name="Review" />
    </>,
  );
  // Opens the layers against their order on the page. Calendar comes first there but gets the
  // higher number, so it has to close first.
  await layer('Review', false).click();
  await layer('Calendar', false).click();
  await userEvent.keyboard('{Escape}');
  await expect.element(layer('Calendar', false)).toBeVisible();
  await expect.element(layer('Review', true)).toBeVisible();
  await userEvent.keyboard('{Escape}');
  await expect.element(layer('Review', false)).toBeVisible();
});

// Both layers take their numbers in the same render, Review before Calendar. Numbers taken in
// effects would be reversed, because effects of children run first, and Escape would close Review.
test('closes a nested layer before the layer around it, even if both open at the same time', async () => {
  renderElement(
    <Layer name="Review" isOpen>
      <Layer name="Calendar" isOpen />
    </Layer>,
  );
  await userEvent.keyboard('{Escape}');
  await expect.element(layer('Calendar', false)).toBeVisible();
  await expect.element(layer('Review', true)).toBeVisible();
});
