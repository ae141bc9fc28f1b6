import { expect, test } from 'vitest';
import { draw } from '#base/testing/draw.ts';
import { QuendrelCube } from './QuendrelCube.tsx';

test('the cube moves while it can be seen, and goes on from where it paused', async () => {
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
  const place = draw(<QuendrelCube phase={23} />);
  const shell = () => place.querySelector('.vl-promo-mark__shell')!.getAttribute('d');
  const still = shell();
  const frames = (milliseconds: number) => new Promise((done) => setTimeout(done, milliseconds));

  await expect.poll(shell).not.toBe(still);
  place.hidden = true;
  await frames(60);
  const paused = shell();
  await frames(120);
  expect(shell()).toBe(paused);

  place.hidden = false;
  await expect.poll(shell).not.toBe(paused);
});
