/*
 * Sends made-up touch sequences to a small page and checks which of them are reported as swipes.
 * Each test starts with a fresh page, an empty list and a new listener, which is removed
 * afterwards.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { followHorizontalSwipes, type SwipeDirection } from './horizontalSwipe.ts';

let surface: HTMLElement;
let reported: SwipeDirection[];
let stop = () => {};

beforeEach(() => {
  reported = [];
  document.body.innerHTML = `
    <main>
      <p>Text</p>
      <input />
      <div style="width: 100px; overflow-x: auto"><i style="display: block; width: 300px">Wide</i></div>
    </main>`;
  surface = document.querySelector('main')!;
  stop = followHorizontalSwipes(surface, (direction) => reported.push(direction));
});
afterEach(() => stop());

type Point = [x: number, y: number];

/**
 * Swipes from one point to another with one finger. `by` lists the points of the moves in between,
 * and `lasting` is the time in milliseconds.
 */
function swipe(from: Point, to: Point, { on = 'p', lasting = 200, by = [to] } = {}) {
  const target = document.querySelector(on)!;
  const send = (type: string, [clientX, clientY]: Point, time: number) => {
    const finger = new Touch({ identifier: 1, target, clientX, clientY });
    const touches = type === 'touchend' ? [] : [finger];
    const event = new TouchEvent(type, { touches, changedTouches: [finger], bubbles: true });
    // The duration is the difference of the time stamps, so fixed values make it exact without
    // waiting.
    Object.defineProperty(event, 'timeStamp', { value: time });
    target.dispatchEvent(event);
  };
  send('touchstart', from, 0);
  for (const point of by) send('touchmove', point, lasting / 2);
  send('touchend', to, lasting);
}

// The cases sit close to the limits: 64 px is enough and 63 is not, and 701 ms is too long. The
// steep swipe covers 100 px across, less than 1.5 * 70 = 105. The scroll case ends level, but its
// move went 20 px down first.
test.each<[string, Point, Point, object, SwipeDirection[]]>([
  ['to the left', [200, 50], [136, 50], {}, ['forward']],
  ['to the right', [100, 50], [200, 80], {}, ['back']],
  ['too short', [200, 50], [137, 50], {}, []],
  ['too slow', [200, 50], [100, 50], { lasting: 701 }, []],
  ['too steep', [200, 50], [100, 120], {}, []],
  ['after a scroll', [200, 50], [100, 50], { by: [[200, 70]] }, []],
  ['from the edge of the screen', [20, 50], [120, 50], {}, []],
  ['in a field', [200, 50], [100, 50], { on: 'input' }, []],
  ['in a strip that scrolls', [200, 50], [100, 50], { on: 'i' }, []],
])(
  'reports only fast horizontal swipes that nothing else handles: %s',
  (_, from, to, manner, expected) => {
    swipe(from, to, manner);
    expect(reported).toEqual(expected);
  },
);

test('ignores swipes while a dialog is open or text is selected', () => {
  surface.insertAdjacentHTML('beforeend', '<div role="dialog"></div>');
  swipe([200, 50], [100, 50]);
  document.querySelector('[role="dialog"]')!.remove();
  document.getSelection()!.selectAllChildren(surface.querySelector('p')!);
  swipe([200, 50], [100, 50]);
  document.getSelection()!.removeAllRanges();
  expect(reported).toEqual([]);
  // The same swipe now counts, which shows that the dialog and the selection blocked the earlier
  // ones.
  swipe([200, 50], [100, 50]);
  expect(reported).toEqual(['forward']);
});
