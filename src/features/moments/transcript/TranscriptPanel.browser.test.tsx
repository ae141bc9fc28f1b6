/*
 * Runs the transcript panel in a real browser, because the tests depend on focus, scrolling and
 * which rows are in the DOM. They cover finding passages in long texts, how few rows render again,
 * and renaming a speaker. Rendering again with `renderElement` updates the panel that is already
 * there, so a test can compare elements before and after. Saving is replaced by functions whose
 * result or timing the test controls.
 */
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { revealTranscriptAnchor } from '#ui/textAnchors/transcriptPanels.ts';
import type { EditableTranscript } from '#models/transcripts/editableTranscript.ts';
import { TranscriptPanel } from './TranscriptPanel.tsx';

/**
 * Ids and times follow from the index: segment 222 has the id "s222" and starts at 222000 ms. All
 * segments share one speaker, so each line can offer to rename the same person.
 */
const transcriptOf = (texts: string[], speaker = 'Ada'): EditableTranscript => ({
  run_id: 'run',
  revision: 1,
  etag: '1',
  user_edited: false,
  segments: texts.map((text, index) => ({
    segment_id: `s${index}`,
    text,
    speaker_id: 'speaker_1',
    speaker_display_name: speaker,
    start_ms: index * 1000,
    origin: 'generated',
  })),
});

test("finds a passage of a long transcript that isn't rendered yet", async () => {
  const texts = Array.from({ length: 3000 }, (_, index) => `This is sentence number ${index}.`);
  const editable = transcriptOf(texts);
  // The transcript is first rendered in a hidden tab, which the jump then opens.
  for (const hidden of [true, false]) {
    renderElement(
      <div style={{ height: 400, overflow: 'auto' }}>
        <div hidden={hidden}>
          <TranscriptPanel documentLayout editable={editable} />
        </div>
      </div>,
    );
  }
  // The row must be missing here, or the search below would prove nothing about rows that aren't
  // rendered.
  expect(page.getByText('number 444').query()).toBeNull();
  // The capitals differ from the text on purpose, because a quote is found regardless of case.
  const quote = { kind: 'quote' as const, text: 'sentence NUMBER 444' };
  expect((await revealTranscriptAnchor([quote]))?.textContent).toContain('444');
  const segment = { kind: 'segment' as const, segment_id: 's222' };
  const later = new AbortController();
  const overtaken = revealTranscriptAnchor([segment], { signal: later.signal });
  // Aborts after the search has started but before its result is awaited.
  later.abort();
  expect(await overtaken).toBeUndefined();
  // The same segment is found without the signal, so the undefined above came from the abort.
  expect((await revealTranscriptAnchor([segment]))?.dataset.startMs).toBe('222000');
});

test('renders only the previous and the current line when the playback moves on', () => {
  const editable = transcriptOf(['One.', 'Two.', 'Three.', 'Four.']);
  // The mock is shared by both renders, because a new function would change the props of every
  // memoized row. It returns undefined, so the rows show their own text.
  const renderSpeech = vi.fn<(segment: { text: string }) => undefined>();
  const play = (activeSegmentId: string) =>
    renderElement(
      <TranscriptPanel
        documentLayout
        editable={editable}
        activeSegmentId={activeSegmentId}
        renderSpeech={renderSpeech}
      />,
    );
  play('s0');
  // Forget the calls of the first render, which covered all four lines.
  renderSpeech.mockClear();
  play('s1');
  // "One." stops being the current line and "Two." becomes it. The props of the other two rows
  // stay the same.
  expect(renderSpeech.mock.calls.map(([{ text }]) => text)).toEqual(['One.', 'Two.']);
});

test('renders every line of an ordinary meeting, even while only the first lines are loaded', async () => {
  const twoHours = transcriptOf(Array.from({ length: 1500 }, (_, index) => `Sentence ${index}.`));
  const beginning = { ...twoHours, segments: twoHours.segments.slice(0, 500) };
  const lines = () => document.querySelectorAll('[data-segment-id]');
  // The 500 loaded lines start one second apart, so a length of 1,500,000 ms suggests about 1500
  // lines in the end.
  renderElement(<TranscriptPanel documentLayout editable={beginning} fullLengthMs={1_500_000} />);
  const [first] = lines();
  expect(lines()).toHaveLength(500);
  renderElement(<TranscriptPanel documentLayout editable={twoHours} />);
  expect(lines()).toHaveLength(1500);
  // The same element is still there, so loading the rest didn't build the first rows again.
  expect(lines()[0]).toBe(first);
  const last = lines()[1499];
  const without = { ...twoHours, segments: twoHours.segments.slice(1) };
  renderElement(<TranscriptPanel documentLayout editable={without} />);
  // Without the first line, the last one moves from index 1499 to 1498 but keeps its element, so
  // rows aren't identified by their index.
  expect(lines()[1498]).toBe(last);
  // Unmount the panel, so that the next one starts without any state of this one.
  renderElement(null);
  // The same 500 lines now belong to a recording of ten hours, and only some of them are rendered.
  renderElement(<TranscriptPanel documentLayout editable={beginning} fullLengthMs={36_000_000} />);
  await expect.poll(() => lines().length).toBeLessThan(100);
});

test('keeps a new name in the form until it is saved, and saves only a changed one', async () => {
  const asked: string[] = [];
  // `push` returns the new length, so the first call gives 1 > 1, which is a failed save, and the
  // second gives 2 > 1, which succeeds.
  const rename = async (id: string, name: string) => asked.push(`${id} ${name}`) > 1;
  renderElement(
    <TranscriptPanel editable={transcriptOf(['Hello', 'Bye'])} onRenameSpeaker={rename} />,
  );
  const edit = page.getByRole('button', { name: 'Edit Ada' }).first();
  const name = page.getByRole('textbox', { name: 'Name' });
  const save = page.getByRole('button', { name: 'Save' });
  await edit.click();
  // The name is unchanged, so the form closes without asking to save.
  await save.click();
  await expect.element(name).not.toBeInTheDocument();
  expect(asked).toEqual([]);
  await edit.click();
  await expect.element(page.getByText('in all lines')).toBeVisible();
  await name.fill('  ');
  await expect.element(save).toBeDisabled();
  await name.fill(' Ada Lovelace ');
  await save.click();
  // After the failed save the form still holds the text as typed, with its spaces.
  await expect.element(name).toHaveValue(' Ada Lovelace ');
  await save.click();
  await expect.element(name).not.toBeInTheDocument();
  // Both attempts pass on the name without the outer spaces.
  expect(asked).toEqual(Array(2).fill('speaker_1 Ada Lovelace'));
});

test('leaves the focus in the next name while an earlier one is being saved', async () => {
  // Replaced when `rename` is called, so that the test decides when saving ends.
  let finishSaving = (_isSaved: boolean) => {};
  const rename = () => new Promise<boolean>((resolve) => (finishSaving = resolve));
  renderElement(
    <TranscriptPanel editable={transcriptOf(['Hello', 'Bye'])} onRenameSpeaker={rename} />,
  );
  const name = page.getByRole('textbox', { name: 'Name' });
  await page.getByRole('button', { name: 'Edit Ada' }).first().click();
  await name.fill('Ada Lovelace');
  await page.getByRole('button', { name: 'Save' }).click();
  // The first line shows its form instead of the button, so this finds only the button of the
  // second line.
  await page.getByRole('button', { name: 'Edit Ada' }).click();
  finishSaving(true);
  // Two forms are open until the first one closes after saving.
  await expect.poll(() => name.elements()).toHaveLength(1);
  await expect.element(name).toHaveFocus();
});

test("doesn't scroll back to a name that is saved after the user has scrolled on", async () => {
  let finishSaving = (_isSaved: boolean) => {};
  const rename = () => new Promise<boolean>((resolve) => (finishSaving = resolve));
  // The page is three windows high, so it can scroll down by a whole window.
  renderElement(
    <div style={{ height: 3 * innerHeight }}>
      <TranscriptPanel editable={transcriptOf(['Hello'])} onRenameSpeaker={rename} />
    </div>,
  );
  const edit = page.getByRole('button', { name: 'Edit Ada' });
  await edit.click();
  // The field selects its text on focus, so typing replaces "Ada".
  await userEvent.keyboard('Bo{Enter}');
  scrollTo(0, innerHeight);
  finishSaving(true);
  await expect.element(edit).toHaveFocus();
  // The button gets the focus back although it is out of view, and the page must not move to it.
  expect(scrollY).toBe(innerHeight);
});

test('renders a text with headings as Markdown, and finds quotes in it', async () => {
  // The `markdown` prop isn't set, so the panel has to recognize the heading by itself.
  renderElement(<TranscriptPanel transcript={'# Notes\n\n- the ship sails at noon'} />);
  await expect.element(page.getByRole('heading', { name: 'Notes' })).toBeVisible();
  const found = await revealTranscriptAnchor([{ kind: 'quote', text: 'The ship sails' }]);
  expect(found?.textContent).toContain('ship');

  const day = (_: unknown, index: number) => `## Day ${index}\n\nThe log of day ${index}.\n\n`;
  renderElement(<TranscriptPanel transcript={Array.from({ length: 2000 }, day).join('')} />);
  // Match exactly, because "Day 1" is also part of "Day 10".
  await expect.element(page.getByRole('heading', { name: 'Day 1', exact: true })).toBeVisible();
  const late = await revealTranscriptAnchor([{ kind: 'quote', text: 'log of day 1900' }]);
  expect(late?.textContent).toContain('1900');
  // Jumping to day 1900 must not leave all the headings before it rendered.
  expect(document.querySelectorAll('h2').length).toBeLessThan(100);
});
