/*
 * Runs the source jump in a real browser on a transcript of 10,000 lines, inside a scroll area of
 * its own. `Reader` joins the hook and the panel through one ref, so the line is searched for only
 * within that element. Both tests start with `jump`, then check where the line comes to rest or
 * that scrolling by the user ends the movement.
 */
import { useRef } from 'react';
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import '#ui/styles/styles.css';
import { TranscriptPanel } from '../transcript/TranscriptPanel.tsx';
import { useSourceJump } from './useSourceJump.ts';

const lastLine = 's9999';
/**
 * The repeated sentence occurs 4, 8, 12, 16 or 20 times, so rows differ in length. Index 9999
 * gives 4 + 4 * 4 = 20, which makes the target one of the longest lines.
 */
const transcript = {
  run_id: 'run',
  revision: 1,
  etag: '1',
  user_edited: false,
  segments: Array.from({ length: 10_000 }, (_, index) => ({
    segment_id: `s${index}`,
    text: `Line ${index}. ${'The tide comes in twice a day. '.repeat(4 + (index % 5) * 4)}`,
    start_ms: index * 1000,
    origin: 'generated' as const,
  })),
};

function Reader() {
  const view = useRef<HTMLDivElement>(null);
  const jump = useSourceJump({ enabled: true, ready: true, reveal: () => {}, scopeRef: view });
  return (
    <div ref={view}>
      <button onClick={() => jump!([{ kind: 'segment', segment_id: lastLine }])}>Source</button>
      <div data-testid="around" style={{ height: 700, overflowY: 'auto' }}>
        <TranscriptPanel documentLayout editable={transcript} />
      </div>
    </div>
  );
}

/** Presses the source button, and returns the line as soon as it is highlighted. */
async function jump(): Promise<HTMLElement> {
  await page.viewport(390, 844);
  renderElement(<Reader />);
  await userEvent.click(page.getByRole('button', { name: 'Source' }));
  const lit = `[data-segment-id="${lastLine}"][data-seg-flash]`;
  // A null result keeps the wait going, for ten seconds at most.
  return vi.waitUntil(() => document.querySelector<HTMLElement>(lit), 10_000);
}

const after = (time: number) => new Promise((resolve) => setTimeout(resolve, time));
/** Enough time for the list to measure the rows around the line, which moves the rows below. */
const settlesMs = 500;

test('jumps to the last line of a long transcript, shows all of it and focuses it', async () => {
  const line = await jump();
  expect(document.activeElement).toBe(line);
  // Pressing a key makes the browser mark the focused element.
  await userEvent.keyboard('{Shift}');
  expect(getComputedStyle(line).outlineStyle).toBe('none');
  await after(settlesMs);
  const view = page.getByTestId('around').element().getBoundingClientRect();
  // The one pixel of tolerance here and below allows for fractional positions.
  await expect.poll(() => line.getBoundingClientRect().bottom).toBeLessThan(view.bottom + 1);
  expect(line.getBoundingClientRect().top).toBeGreaterThan(view.top - 1);
});

test('stops scrolling to the source when the user scrolls', async () => {
  await jump();
  const around = page.getByTestId('around').element();
  // A dispatched wheel event doesn't scroll anything by itself, so the test moves the area to the
  // top separately.
  around.dispatchEvent(new WheelEvent('wheel', { bubbles: true }));
  await after(100);
  around.scrollTop = 0;
  await after(settlesMs);
  expect(around.scrollTop).toBe(0);
});
