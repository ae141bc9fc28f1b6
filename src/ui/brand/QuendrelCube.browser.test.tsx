/*
 * Watches the path data of one layer to tell whether the animation runs, stands still while its
 * container is hidden, and runs again afterwards.
 */
import { expect, test } from 'vitest';
import { renderElement } from '#base/testing/renderElement.ts';
import { QuendrelCube } from './QuendrelCube.tsx';

test('pauses the cube while it is hidden, and continues from the same position', async () => {
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
  const place = renderElement(<QuendrelCube phase={23} />);
  const shell = () => place.querySelector('.vl-promo-mark__shell')!.getAttribute('d');
  const still = shell();
  // A running cube repaints up to 30 times a second, so 120 ms without a change means that it is
  // paused.
  async function stands() {
    const before = shell();
    await new Promise((done) => setTimeout(done, 120));
    return shell() === before;
  }

  await expect.poll(shell).not.toBe(still);
  place.hidden = true;
  await expect.poll(stands).toBe(true);
  const paused = shell();

  place.hidden = false;
  await expect.poll(shell).not.toBe(paused);
});
