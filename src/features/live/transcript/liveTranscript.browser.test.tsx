/*
 * Renders the transcript pane in a real browser, in a box 400 pixels high, and checks which lines
 * are in the document and which of them are in sight. Column connects the pane to its scroll state
 * and hands out the handle for jumps. Several tests render again with more lines to imitate a
 * growing conversation, and rely on the second rendering keeping the state of the first. Smooth
 * scrolling takes time, so positions after it are polled.
 */
import '#ui/styles/styles.css';
import { useRef } from 'react';
import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import type { LiveTranscriptSegment } from '#models/transcripts/liveTranscriptSegment.ts';
import { useScrollFollow } from '#ui/list/useScrollFollow.ts';
import { LiveSpeakerMapContext } from '#features/summary/liveView/speakerMapContext.ts';
import { LiveTranscriptPane } from './LiveTranscriptPane.tsx';
import type { LiveTranscriptHandle } from './useLiveTranscript.ts';

const lineOf = (
  number: number,
  more: Partial<LiveTranscriptSegment> = {},
): LiveTranscriptSegment => ({
  id: `s${number}`,
  segment_id: `s${number}`,
  text: `Line ${number}`,
  translations: [],
  start_ms: number * 61_000,
  speaker: `${number % 2}`,
  speaker_id: `${number % 2}`,
  ...more,
});
const lines = (count: number) => Array.from({ length: count }, (_, number) => lineOf(number));

interface ColumnProps {
  segments: LiveTranscriptSegment[];
  partial?: LiveTranscriptSegment;
  language?: string;
}

/**
 * Filled by the ref callback in Column, so a test must render before it uses the handle.
 */
let transcript: LiveTranscriptHandle | null = null;

function Column({ segments, partial, language }: ColumnProps) {
  const scrollRef = useRef<HTMLDivElement>(null);
  const follow = useScrollFollow(scrollRef, segments.length === 0);
  return (
    <div style={{ height: 400 }}>
      <LiveTranscriptPane
        live
        ref={(handle) => {
          transcript = handle;
        }}
        segments={segments}
        partialSegment={partial}
        language={language}
        scrollRef={scrollRef}
        follow={follow}
        empty="Nobody has spoken"
      />
    </div>
  );
}

/**
 * Takes the ids from the document, so lines out of sight and the partial line are included.
 */
const drawn = () =>
  page
    .getByRole('listitem')
    .elements()
    .map((line) => line.getAttribute('data-segment-id'));
const press = (name: string) => page.getByRole('button', { name }).click();
/**
 * The whole height of the line must lie within the pane. A line that is not rendered counts as out
 * of sight.
 */
const isInSight = (id: string): boolean => {
  const line = document.querySelector(`[data-segment-id="${id}"]`)?.getBoundingClientRect();
  const pane = page.getByRole('region').element().getBoundingClientRect();
  return line !== undefined && line.top >= pane.top && line.bottom <= pane.bottom;
};

test('follows a long conversation, and can show its earlier lines', async () => {
  renderElement(<Column segments={lines(1000)} partial={lineOf(1000, { partial: true })} />);
  // The window holds 240 finished lines, 760 to 999, and the partial line is added to them.
  expect(drawn()).toHaveLength(241);
  expect(isInSight('s1000')).toBe(true);

  await press('Earlier lines');
  expect(drawn()[0]).toBe('s640');
  await expect.poll(() => isInSight('s760')).toBe(true);

  renderElement(<Column segments={lines(1001)} />);
  expect(drawn()[0]).toBe('s640');
  await press('Newest lines');
  await expect.poll(() => isInSight('s1000')).toBe(true);
  renderElement(<Column segments={lines(1001)} partial={lineOf(1001, { partial: true })} />);
  await expect.poll(() => isInSight('s1001')).toBe(true);
});

test('new lines do not move the earlier lines that the user is reading', async () => {
  renderElement(<Column segments={lines(1000)} />);
  await expect.poll(() => isInSight('s999')).toBe(true);
  document.querySelector('[data-segment-id="s770"]')!.scrollIntoView({ block: 'start' });
  await expect.element(page.getByRole('button', { name: 'Back to latest' })).toBeVisible();
  renderElement(<Column segments={lines(1050)} />);
  // The range still begins at 760 while the user reads, so it grows to 1050 - 760 = 290 lines
  // instead of dropping lines at the top.
  expect(drawn()).toHaveLength(290);
  expect(isInSight('s771')).toBe(true);

  await press('Back to latest');
  await expect.poll(() => isInSight('s1049')).toBe(true);
  expect(drawn()).toHaveLength(240);
});

test('jumps to a line that is not rendered, and back to the newest one', async () => {
  renderElement(<Column segments={lines(1000)} />);
  // An unknown id returns before the view changes, so the range still begins at 760.
  transcript!.jumpToSegment('unheard-of');
  expect(drawn()[0]).toBe('s760');
  transcript!.jumpToSegment('s200');
  await expect.poll(() => isInSight('s200')).toBe(true);
  await expect.element(page.getByText('Line 200', { exact: true })).toBeInTheDocument();
  expect(document.querySelector('.vl-seg-flash')?.getAttribute('data-segment-id')).toBe('s200');

  await press('Back to latest');
  await expect.poll(() => isInSight('s999')).toBe(true);
});

test('adds new lines after a jump, but does not scroll to them', async () => {
  renderElement(<Column segments={lines(3)} />);
  // Three lines fit into one window, so the jump keeps the newest lines rendered and only stops
  // the following.
  transcript!.jumpToSegment('s0');
  await expect.poll(() => document.querySelector('.vl-seg-flash')).not.toBeNull();
  renderElement(<Column segments={lines(30)} partial={lineOf(30, { partial: true })} />);
  expect(drawn().at(-1)).toBe('s30');
  expect(isInSight('s0')).toBe(true);
  await press('Back to latest');
  await expect.poll(() => isInSight('s30')).toBe(true);
});

test('hides lines that have no translation into the chosen language', () => {
  const translations = [{ language: 'de', text: 'Zeile 1' }];
  // Both lines have speaker 1, so the name must appear on the translated line although the hidden
  // one comes first.
  const segments = [lineOf(1), lineOf(1, { id: 'late', translations, start_ms: 62_000 })];
  renderElement(<Column segments={segments} language="de" />);
  expect(page.getByRole('listitem').elements()).toHaveLength(1);
  expect(page.getByText('Speaker 1').elements()).toHaveLength(1);
  expect(page.getByText('Zeile 1').element().getAttribute('lang')).toBe('de');
});

// Ann's line belongs to the run of the context. Ben's belongs to another one. Cem's has no scope
// and would pass as part of the run, but it is still partial.
test('offers to name only speakers of the same run, and only in finished lines', () => {
  const edit = vi.fn();
  renderElement(
    <LiveSpeakerMapContext value={{ edit, runId: 'run', status: null }}>
      <Column
        segments={[
          lineOf(0, { speaker: 'Ann', speaker_scope_id: 'run' }),
          lineOf(1, { speaker: 'Ben', speaker_scope_id: 'another run' }),
        ]}
        partial={lineOf(2, { speaker: 'Cem', partial: true })}
      />
    </LiveSpeakerMapContext>,
  );
  const names = page.getByRole('button').elements();
  expect(names.map((name) => name.textContent)).toEqual(['Ann']);
});
