/*
 * Checks morphing icons in the browser by reading the `d` attribute of the drawn path. Animation
 * frames are mocked: requested callbacks wait in `frames`, and `runFrames` calls them with a clock
 * that advances by a sixtieth of a second. An animation therefore moves only when a test asks for
 * it, and the shape between two frames can be compared exactly.
 */
import { act, createRef } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { renderElement, undraw } from '#base/testing/renderElement.ts';
import type { IconNodes } from './icon.ts';
import { iconPathData } from './iconCache.ts';
import { MorphIcon, type MorphIconHandle, type MorphIconProps } from './MorphIcon.tsx';

const up: IconNodes = [['path', { d: 'M18 15l-6-6-6 6' }]];
const down: IconNodes = [['path', { d: 'M6 9l6 6 6-6' }]];
const circle: IconNodes = [['circle', { cx: 12, cy: 12, r: 10 }]];

let frames: FrameRequestCallback[];
let now: number;

beforeEach(() => {
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
  frames = [];
  now = 1000;
  // `push` returns the new length of the list, which serves as a frame id that is never 0.
  vi.spyOn(window, 'requestAnimationFrame').mockImplementation((frame) => frames.push(frame));
  // Drops all waiting frames, whichever id is given.
  vi.spyOn(window, 'cancelAnimationFrame').mockImplementation(() => void (frames = []));
});
afterEach(() => {
  undraw();
  vi.restoreAllMocks();
  document.body.replaceChildren();
});

const show = (props: MorphIconProps) => act(async () => renderElement(<MorphIcon {...props} />));
const drawn = () => document.querySelector('path')!.getAttribute('d')!;
/**
 * The y ends at the first "L" or "C", because no space has to stand before the next command.
 */
const firstPoint = () => /^M(\S+) ([^LC]+)/.exec(drawn())!.slice(1).map(Number) as [number, number];

/**
 * `splice(0)` empties the list before the callbacks run, so a frame that a callback requests waits
 * for the next round. The loop ends early once no frame is waiting: 300 is an upper limit of five
 * seconds.
 */
function runFrames(count: number) {
  for (; count > 0 && frames.length > 0; count--) {
    now += 1000 / 60;
    for (const frame of frames.splice(0)) frame(now);
  }
}

test('continues from the visible shape if a morph is reversed halfway, and ends with the exact icon', async () => {
  await show({ icon: down, spring: 'smooth' });
  expect(drawn()).toBe(iconPathData(down));

  await show({ icon: circle, spring: 'smooth' });
  runFrames(8);
  const halfWay = firstPoint();
  const path = drawn();
  expect(path).not.toContain('C');

  await show({ icon: up, spring: 'smooth' });
  // Rendering alone must not move the outline, only the next frame may.
  expect(drawn()).toBe(path);
  runFrames(1);
  const next = firstPoint();
  // The limit is 3 of the 24 units of the view box, so that one frame makes a step and not a jump.
  expect(Math.hypot(next[0] - halfWay[0], next[1] - halfWay[1])).toBeLessThan(3);

  runFrames(300);
  expect(drawn()).toBe(iconPathData(up));
  expect(frames).toEqual([]);
});

test('starts from the first icon if another morph replaces the current one before its first frame', async () => {
  await show({ icon: down });
  await show({ icon: circle });
  await show({ icon: up });
  runFrames(1);
  // No frame has run between the renders, so the outline still begins where `down` does, at "M6
  // 9".
  expect(firstPoint()).toEqual([6, 9]);
});

test('shows the new icon at once with reduced motion', async () => {
  await show({ icon: down, reducedMotion: 'always' });
  await show({ icon: up, reducedMotion: 'always' });
  expect(drawn()).toBe(iconPathData(up));
  expect(frames).toEqual([]);
});

test('shows the blend of two icons at each progress, exact at both ends, and can morph to another icon afterwards', async () => {
  for (const [progress, exact] of [
    [0, down],
    [0.5, undefined],
    [1, up],
    [0.5, undefined],
  ] as const) {
    // The last pass stops at 0.5, so the morph to `circle` below begins with a blend and not with
    // an exact icon.
    await show({ from: down, to: up, progress });
    if (exact) expect(drawn()).toBe(iconPathData(exact));
    else expect(drawn()).toMatch(/^M\S+ \S+L/);
  }
  await show({ icon: circle });
  runFrames(300);
  expect(drawn()).toBe(iconPathData(circle));
});

test('changes the icon through the ref, without a render', async () => {
  const ref = createRef<MorphIconHandle>();
  await show({ icon: down, ref });
  // `set` has to draw synchronously, since no frame runs before the check.
  ref.current!.set(up);
  expect(drawn()).toBe(iconPathData(up));
  ref.current!.morphTo(circle);
  runFrames(300);
  expect(drawn()).toBe(iconPathData(circle));
});

test('keeps the width of the line at any size, and uses the label as accessible name', async () => {
  await show({ icon: down, size: 48, absoluteStrokeWidth: true, label: 'Open' });
  const svg = document.querySelector('svg')!;
  // The default width of 2 becomes 2 * 24 / 48 = 1.
  expect(svg.getAttribute('stroke-width')).toBe('1');
  expect(svg.getAttribute('role')).toBe('img');
  expect(svg.querySelector('title')!.textContent).toBe('Open');
});
