import { useRef } from 'react';
import { flushSync } from 'react-dom';
import { expect, test } from 'vitest';
import { renderElement } from '#base/testing/renderElement.ts';
import { page } from 'vitest/browser';
import type { ScrollEdge } from './scrollFollower.ts';
import { useScrollFollow } from './useScrollFollow.ts';

/** A growing text of rows of 50 px in a window of 200 px. */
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

async function nextFrames() {
  for (let frame = 0; frame < 2; frame++) await new Promise(requestAnimationFrame);
}

async function show(rows: number, edge?: ScrollEdge) {
  renderElement(<LiveText rows={rows} edge={edge} />);
  await nextFrames();
}

const list = () => page.getByTestId('list').element();
const newest = page.getByRole('button', { name: 'Newest' });
/** Turns the wheel once the scrolling so far has been told. */
async function wheel(deltaY: number) {
  await nextFrames();
  flushSync(() => list().dispatchEvent(new WheelEvent('wheel', { deltaY, bubbles: true })));
}

test('a growing text stays at its end until the user turns away, and again from there on', async () => {
  await show(0);
  await show(10);
  expect(list().scrollTop).toBe(300);
  await show(12);
  expect(list().scrollTop).toBe(400);

  await wheel(-10);
  await expect.element(newest).toBeVisible();
  await show(14);
  expect(list().scrollTop).toBe(400);

  await wheel(10);
  await show(15);
  expect(list().scrollTop).toBe(400);
  list().scrollTop = 530;
  await expect.element(newest).not.toBeInTheDocument();
  await show(16);
  expect(list().scrollTop).toBe(600);
});

test('a growing text stands still while something in it is marked', async () => {
  await show(10);
  getSelection()!.selectAllChildren(list());
  await show(12);
  expect(list().scrollTop).toBe(300);
  await expect.element(newest).toBeVisible();
  getSelection()!.removeAllRanges();
  await show(13);
  expect(list().scrollTop).toBe(450);
  expect(newest.query()).toBeNull();

  getSelection()!.selectAllChildren(list());
  await show(14);
  await newest.click();
  await expect.poll(() => show(15).then(() => list().scrollTop)).toBe(550);
});

test('a text that grows and shrinks faster than it is drawn is followed all the same', async () => {
  await show(10);
  for (let rows = 10; rows < 60; rows += 1) {
    renderElement(<LiveText rows={rows % 3 ? rows : rows - 2} />);
    await new Promise((resolve) => setTimeout(resolve, 5));
  }
  await expect.poll(() => list().scrollTop).toBe(59 * 50 - 200);
  expect(newest.query()).toBeNull();
});

test('whoever scrolls away slowly is not taken back', async () => {
  await show(10);
  await wheel(-4);
  list().scrollTop -= 4;
  await wheel(-4);
  await show(12);
  expect(list().scrollTop).toBe(296);
  await expect.element(newest).toBeVisible();
});

test('the way back to the newest row arrives there although the text grows meanwhile', async () => {
  await show(100);
  list().scrollTop = 0;
  await expect.element(newest).toBeVisible();
  // In one go, for on a busy machine the way may be over before anything else happens.
  flushSync(() => (newest.element() as HTMLElement).click());
  renderElement(<LiveText rows={110} />);
  expect(list().scrollTop).toBeLessThan(4000);
  expect(newest.query()).toBeNull();
  await expect.poll(() => list().scrollTop).toBe(5300);
  await expect.poll(() => show(120).then(() => list().scrollTop)).toBe(5800);
});

test('a list with its newest rows at the top is held there', async () => {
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

test('what fits counts as followed, whatever the wheel does', async () => {
  await show(3);
  await wheel(-10);
  expect(newest.query()).toBeNull();
});

/** Twenty rows of a text that goes on. */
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

test('a text whose oldest rows go is still followed', async () => {
  for (const first of [0, 1, 2]) {
    renderElement(<NewestRows first={first} />);
    // Somebody measures the page before it is drawn.
    expect(list().scrollHeight).toBe(1000);
    await nextFrames();
    await nextFrames();
  }
  expect(list().scrollTop).toBe(800);
  await expect.element(newest).not.toBeInTheDocument();
});
