/*
 * Renders animated icons inside real buttons and counts the animations the browser reports for
 * them. A refresh icon is followed through a press, a repeated turn and the end of its busy state,
 * and a delete icon through a hover.
 */
import { act, type ReactNode } from 'react';
import { beforeEach, expect, test } from 'vitest';
import { renderElement } from '#base/testing/renderElement.ts';
import { Trash2 } from '#ui/icons/icons.ts';
import { AnimatedIcon } from './AnimatedIcon.tsx';

beforeEach(() => {
  // React expects this flag in an environment that uses `act`, and warns without it.
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
});

const show = (content: ReactNode) => act(async () => renderElement(content));
const button = () => document.querySelector('button')!;
/**
 * The animations run on the icon inside the button, so they are found only with `subtree`.
 */
const movements = () => button().getAnimations({ subtree: true });

async function finishTurn() {
  const [turn] = movements();
  // The browser sends the `finish` event asynchronously, so waiting for it lets its handlers run
  // before the next check.
  const finished = new Promise((done) => turn!.addEventListener('finish', done));
  turn!.finish();
  await finished;
}

test('turns a refresh icon when its button is pressed, and again after each full turn while busy', async () => {
  const refresh = (busy: boolean) => (
    <button type="button">
      <AnimatedIcon kind="refresh" busy={busy} />
    </button>
  );
  await show(refresh(true));
  expect(movements()).toEqual([]);

  button().click();
  await finishTurn();
  expect(movements()).toHaveLength(1);

  await show(refresh(false));
  expect(movements()).toHaveLength(1);
  await finishTurn();
  expect(movements()).toEqual([]);
});

test.each([
  [false, 2],
  [true, 0],
])(
  'lifts the lid of a delete icon on hover: disabled %s, moving parts %i',
  async (disabled, parts) => {
    await show(
      <button type="button" aria-disabled={disabled}>
        <AnimatedIcon kind="delete" icon={Trash2} />
      </button>,
    );
    // `pointerenter` doesn't bubble, so it is sent to the button itself.
    button().dispatchEvent(new PointerEvent('pointerenter'));
    expect(movements()).toHaveLength(parts);
  },
);
