/*
 * Renders the live summary column in a real browser and checks what depends on layout, timers or
 * repeated renders. The helpers build small summaries, and `column` puts them into a box of fixed
 * height. Tests that need new data render the column again with a changed summary or transcript.
 */
import '#ui/styles/styles.css';
import { afterEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { LiveSummaryColumn } from './LiveSummaryColumn.tsx';
import {
  emptyLiveSummary,
  type LiveSummaryBlock,
  type LiveSummaryModel,
} from '#models/liveSummary/model.ts';

const block = (
  block_id: string,
  markdown: string,
  more: Partial<LiveSummaryBlock> = {},
): LiveSummaryBlock => ({ block_id, block_type: 'point', markdown, segment_ids: [], ...more });

const heading = block('h', 'Risk and issues', { block_type: 'section_heading' });
const summaryOf = (...blocks: LiveSummaryBlock[]): LiveSummaryModel => ({
  ...emptyLiveSummary,
  blocks,
});
/**
 * The only transcript line at first, so a statement that refers to `s2` has no evidence yet.
 */
const segments = [{ id: 's1', segment_id: 's1', text: 'It rains in', translations: [] }];
const column = (
  summary: LiveSummaryModel,
  onJumpToSegment?: (id: string) => void,
  lines = segments,
) => (
  <div style={{ height: 400 }}>
    <LiveSummaryColumn live summary={summary} segments={lines} onJumpToSegment={onJumpToSegment} />
  </div>
);

// Runs after a failed test too, so fake timers cannot leak into the next one.
afterEach(() => vi.useRealTimers());

test('keeps a section folded while the summary grows', async () => {
  renderElement(column(summaryOf(heading, block('a', 'The roof leaks'))));
  const section = page.getByRole('button', { name: 'Risk and issues' });
  await section.click();
  // Both summaries use the heading id `h`, by which the tree remembers what is folded.
  renderElement(
    column(summaryOf(heading, block('a', 'The roof leaks'), block('b', 'The lift stands'))),
  );
  await expect.element(section).toHaveAttribute('aria-expanded', 'false');
  // The new statement is in the document, but it must lie within the inert content.
  expect(page.getByText('The lift stands').element().closest('[inert]')).not.toBeNull();
});

test('shows the evidence of a statement only if the transcript contains its lines', () => {
  const leaks = block('a', 'The roof leaks', { segment_ids: ['s1'] });
  const unheard = block('b', 'The lift stands', { segment_ids: ['s2'] });
  renderElement(column(summaryOf(leaks, unheard), () => {}));
  // There is no heading and so no button for folding. The one button belongs to the statement that
  // refers to `s1`.
  expect(page.getByRole('button').elements()).toHaveLength(1);

  const late = { ...segments[0]!, id: 's2', segment_id: 's2' };
  // The lookup of `s2` has failed before, so its arrival must render the statement again although
  // the summary has the same content.
  renderElement(column(summaryOf(leaks, unheard), () => {}, [...segments, late]));
  expect(page.getByRole('button').elements()).toHaveLength(2);
});

/**
 * In both kinds of report, input 2 has arrived and only input 1 has been processed.
 */
const byRun = { run_id: 'r', revision: '1', accepted_input_sequence: 2 };
const bySession = { session_id: 's', received_input_revision: 2, processed_input_revision: 1 };

test.each([
  ['progress', bySession],
  ['nativeProgress', { ...byRun, applied_input_sequence: 1, evaluated_input_sequence: 1 }],
])(
  'shows by `%s` that the summary is late, although no new data arrives',
  async (member, progress) => {
    // Has to come before the render, so that the timers of the column and `Date.now` follow the
    // fake clock.
    vi.useFakeTimers();
    const report = { ...progress, state: 'generating', updated_at: Date.now(), incomplete: false };
    renderElement(column({ ...summaryOf(block('a', 'The roof leaks')), [member]: report }));
    expect(page.getByText('Updating the live summary').elements()).toHaveLength(1);
    // Goes beyond the 15 seconds after which a working summary counts as late. Nothing is rendered
    // from here, so the column must notice the time by itself.
    vi.advanceTimersByTime(20_000);
    await expect.element(page.getByText('The live summary is running late')).toBeVisible();
  },
);

test('runs no timer after the recording has ended', () => {
  // With only `setInterval` replaced, the count below is not disturbed by timeouts that rendering
  // may start.
  vi.useFakeTimers({ toFake: ['setInterval'] });
  renderElement(<LiveSummaryColumn live={false} summary={summaryOf(heading)} segments={[]} />);
  expect(vi.getTimerCount()).toBe(0);
});

/**
 * One column for the topic and 12 more. The separator row needs the same 13 cells, or Markdown
 * would not read the text as a table.
 */
const table = `| Topic | ${'Who looks after it | '.repeat(12)}\n|${'---|'.repeat(13)}\n| Roof | ${'Agnes Bell | '.repeat(12)}`;
// Covers the three ways to show a table: blocks without a heading, blocks below a heading, and
// Markdown without blocks.
test.each([
  ['among blocks', summaryOf(block('a', table))],
  ['in a section', summaryOf(heading, block('a', table))],
  ['in a text', { ...emptyLiveSummary, markdown: `Hello\n\n${table}` }],
])('lets a wide table %s scroll by itself', async (_where, summary) => {
  renderElement(<div style={{ width: 320 }}>{column(summary)}</div>);
  await expect.element(page.getByRole('table')).toBeInTheDocument();
  const around = document.querySelector('[tabindex="0"]')!;
  // A larger scroll width would mean that the table widens this element instead of scrolling
  // within its own space.
  expect(around.scrollWidth).toBeLessThanOrEqual(around.clientWidth);
});
