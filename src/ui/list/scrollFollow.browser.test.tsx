/*
 * Checks the scroll follower against real browser layout, where 50 px rows in a 200 px view put
 * the lower end at rows × 50 − 200. The tests change the row count, scroll position, wheel or
 * selection, then compare `scrollTop` and the presence of the Newest button, which appears while
 * the hook reports that the newest rows are out of reach. The follower keeps its state between
 * renders, so the order of steps within a test matters.
 */
import { useRef } from 'react';
import { flushSync } from 'react-dom';
import { expect, test } from 'vitest';
import { renderElement } from '#base/testing/renderElement.ts';
import { page } from 'vitest/browser';
import type { ScrollEdge } from './scrollFollower.ts';
import { useScrollFollow } from './useScrollFollow.ts';

/** Renders rows of 50 px in a list with a height of 200 px. */
function LiveText({ rows, edge }: { rows: number; edge?: ScrollEdge }) {
  const list = useRef<HTMLDivElement>(null);
  const { atBottom, scrollToBottom, onScroll, onWheelCapture } = useScrollFollow(
    list,
    rows === 0,
    edge,
  );
  return (
    <>
      <div
        ref={list}
        data-testid="list"
        style={{ height: 200, overflowY: 'auto', overflowAnchor: 'none' }}
        onScroll={onScroll}
        onWheelCapture={onWheelCapture}
      >
        <div style={{ height: rows * 50 }}>Rows</div>
      </div>
      {!atBottom && <button onClick={scrollToBottom}>Newest</button>}
    </>
  );
}

/**
 * The follower jumps in a frame callback, and the browser fires the resulting scroll event in the
 * frame after it. Two frames cover both.
 */
async function nextFrames() {
  for (let frame = 0; frame < 2; frame++) await new Promise(requestAnimationFrame);
}

async function show(rows: number, edge?: ScrollEdge) {
  renderElement(<LiveText rows={rows} edge={edge} />);
  await nextFrames();
}

const list = () => page.getByTestId('list').element();
const newest = page.getByRole('button', { name: 'Newest' });
/** Turns the mouse wheel after the browser has fired the events of earlier scrolling. */
async function wheel(deltaY: number) {
  await nextFrames();
  // A dispatched event runs the handlers but doesn't scroll, so `scrollTop` stays where it was.
  flushSync(() => list().dispatchEvent(new WheelEvent('wheel', { deltaY, bubbles: true })));
}

test('follows a growing text until the user scrolls away, and again after they have scrolled back to its end', async () => {
  await show(0);
  await show(10);
  expect(list().scrollTop).toBe(300);
  await show(12);
  expect(list().scrollTop).toBe(400);

  await wheel(-10);
  await expect.element(newest).toBeVisible();
  await show(14);
  expect(list().scrollTop).toBe(400);

  // Turning the wheel towards the end isn't enough to follow again, so the position stays at 400.
  await wheel(10);
  await show(15);
  expect(list().scrollTop).toBe(400);
  // With 15 rows, the end is at 550. A position of 530 is 20 px away, within the 30 px that count
  // as near, so following resumes.
  list().scrollTop = 530;
  await expect.element(newest).not.toBeInTheDocument();
  await show(16);
  expect(list().scrollTop).toBe(600);
});

test("doesn't scroll a growing text while the user has selected some of it", async () => {
  await show(10);
  getSelection()!.selectAllChildren(list());
  await show(12);
  expect(list().scrollTop).toBe(300);
  await expect.element(newest).toBeVisible();
  // The selection only held back the scrolling and didn't end the following, so the next growth
  // jumps to 13 × 50 − 200 = 450.
  getSelection()!.removeAllRanges();
  await show(13);
  expect(list().scrollTop).toBe(450);
  expect(newest.query()).toBeNull();

  getSelection()!.selectAllChildren(list());
  await show(14);
  await newest.click();
  await expect.poll(() => show(15).then(() => list().scrollTop)).toBe(550);
});

test('follows a text that grows and shrinks faster than it is rendered', async () => {
  await show(10);
  for (let rows = 10; rows < 60; rows += 1) {
    // Multiples of three render two rows fewer, so the counts run 10, 11, 10, 13 and end at 59.
    renderElement(<LiveText rows={rows % 3 ? rows : rows - 2} />);
    await new Promise((resolve) => setTimeout(resolve, 5));
  }
  await expect.poll(() => list().scrollTop).toBe(59 * 50 - 200);
  expect(newest.query()).toBeNull();
});

test("doesn't scroll back while the user slowly scrolls away", async () => {
  await show(10);
  await wheel(-4);
  // The list is now 4 px from its end, which counts as near, but a movement away from the end must
  // not resume the following.
  list().scrollTop -= 4;
  await wheel(-4);
  await show(12);
  expect(list().scrollTop).toBe(296);
  await expect.element(newest).toBeVisible();
});

test('scrolls to the newest row although the text grows during the smooth scroll', async () => {
  await show(100);
  list().scrollTop = 0;
  await expect.element(newest).toBeVisible();
  // Click and render without waiting. On a busy machine, the smooth scroll could otherwise end before the text grows.
  flushSync(() => (newest.element() as HTMLElement).click());
  renderElement(<LiveText rows={110} />);
  // A position below 4000 shows that the growth didn't replace the smooth scroll with a jump.
  expect(list().scrollTop).toBeLessThan(4000);
  expect(newest.query()).toBeNull();
  await expect.poll(() => list().scrollTop).toBe(5300);
  await expect.poll(() => show(120).then(() => list().scrollTop)).toBe(5800);
});

test('follows the upper edge of a list whose newest rows are at the top', async () => {
  await show(10, 'start');
  list().scrollTop = 200;
  await expect.element(newest).toBeVisible();
  await show(11, 'start');
  expect(list().scrollTop).toBe(200);
  list().scrollTop = 20;
  await expect.element(newest).not.toBeInTheDocument();
  await show(12, 'start');
  expect(list().scrollTop).toBe(0);
});

test('keeps following a text that fits into the view, even if the user turns the wheel', async () => {
  await show(3);
  // Rows of 150 px in a view of 200 px leave nothing to scroll away from.
  await wheel(-10);
  expect(newest.query()).toBeNull();
});

/** Renders 20 rows of a text. A higher `first` removes the oldest rows and adds new ones. */
function NewestRows({ first }: { first: number }) {
  const list = useRef<HTMLDivElement>(null);
  const { atBottom, onScroll } = useScrollFollow(list, false);
  return (
    <div
      ref={list}
      data-testid="list"
      style={{ height: 200, overflowY: 'auto' }}
      onScroll={onScroll}
    >
      {Array.from({ length: 20 }, (_, row) => (
        <div key={first + row} style={{ height: 50 }}>
          {first + row}
        </div>
      ))}
      {!atBottom && <button>Newest</button>}
    </div>
  );
}

test('keeps following a text whose oldest rows are removed', async () => {
  for (const first of [0, 1, 2]) {
    // Each step removes the top row and adds one at the bottom, so the height stays at 1000 and
    // the end at 800. Scroll anchoring could move the position up by the 50 px removed.
    renderElement(<NewestRows first={first} />);
    // Force a layout before the next frame, as any component does that reads a size.
    expect(list().scrollHeight).toBe(1000);
    await nextFrames();
    await nextFrames();
  }
  expect(list().scrollTop).toBe(800);
  await expect.element(newest).not.toBeInTheDocument();
});
