/*
 * Checks in a browser how the evidence popover opens, closes and leads to its sources, and how a
 * quote is found in a text that is rendered in parts. The popover tests render it with three
 * sources, open it through the shared trigger, and then look for the region that holds the
 * evidence.
 */
import { createMemoryRouter } from 'react-router';
import { RouterProvider } from 'react-router/dom';
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { revealTranscriptAnchor } from '#ui/textAnchors/transcriptPanels.ts';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import '#ui/styles/styles.css';
import { EvidencePopover } from './EvidencePopover.tsx';
import { SourceJumpProvider } from './SourceJumpProvider.tsx';
import { WindowedMarkdown } from '#ui/markdown/WindowedMarkdown.tsx';

const jumpButtons = page.getByRole('button', { name: 'Show in the transcript' });
/**
 * The name contains the number of sources, so a test that uses this locator must render exactly
 * three.
 */
const trigger = page.getByRole('button', { name: 'Sources: 3' });

test('shows a single button or link for each source that can be opened', async () => {
  const jumps: unknown[] = [];
  const sources = [
    { text: 'Long enough to be found', speaker: 'Ann' },
    { text: 'Short', speaker: '' },
    { text: 'This one has a page', speaker: 'Ben' },
  ];
  // The jump function only records its argument, so the test sees which anchors the popover asks
  // for without needing a transcript.
  const element = (
    <SourceJumpProvider jump={(anchors) => jumps.push(anchors)}>
      <EvidencePopover sources={sources} sourceLinks={['', '', '/chat']} />
    </SourceJumpProvider>
  );
  renderElement(<RouterProvider router={createMemoryRouter([{ path: '*', element }])} />);
  await trigger.click();
  // The third source has an address and gets a link instead of a jump button. "Short" gets
  // neither, which leaves one button for three sources.
  expect(jumpButtons.elements()).toHaveLength(1);
  await expect.element(page.getByRole('link')).toHaveAttribute('href', '/chat');
  await jumpButtons.click();
  // One press makes one call, with a list that holds a single anchor. The speaker is not part of
  // the anchor.
  expect(jumps).toEqual([[{ kind: 'quote', text: 'Long enough to be found' }]]);
  await expect.element(page.getByRole('region')).not.toBeInTheDocument();
});

test('shows neither a speaker nor a time for the lines of a written note', async () => {
  // The locator has the kind of a recording but a start and duration of 0, which must not appear
  // as a time.
  const locator = { kind: 'transcript' as const, segment_id: '1', start_ms: 0, duration_ms: 0 };
  renderElement(
    <EvidencePopover sources={Array(3).fill({ text: 'Buy tea.', speaker: '', locator })} />,
  );
  await trigger.click();
  // The pattern is anchored at both ends, so a speaker or a time before, between or after the
  // three texts would make it fail.
  await expect.element(page.getByRole('region')).toHaveTextContent(/^Sources: 3(Buy tea\.){3}$/);
});

test('closes the popover on Escape, but not the dialog around it', async () => {
  const sources = Array(3).fill({ text: '', speaker: 'Ann' });
  renderElement(
    <FloatingSheet open title="Window" onClose={() => {}}>
      <EvidencePopover sources={sources} />
    </FloatingSheet>,
  );
  await trigger.click();
  await expect.element(page.getByText('Part of the conversation').first()).toBeVisible();
  // Both the popover and the sheet around it could react to this key. One press may close only the
  // inner one, and the focus must return to the trigger.
  await userEvent.keyboard('{Escape}');
  await expect.element(page.getByRole('region')).not.toBeInTheDocument();
  await expect.element(trigger).toHaveFocus();
  await expect.element(page.getByRole('dialog')).toBeVisible();
});

test('keeps the popover open when its text is pressed, so that the text can be selected', async () => {
  // Pressing plain text moves the focus to the nearest ancestor that can take it. With a focusable
  // `main`, that can be an element outside the popover, which must not count as leaving it.
  renderElement(
    <main tabIndex={-1}>
      <EvidencePopover sources={Array(3).fill({ text: 'By parts of the day' })} />
    </main>,
  );
  await trigger.click();
  const quote = page.getByText('By parts of the day').first();
  await quote.click();
  await expect.element(quote).toBeVisible();
});

test('closes the popover when the focus moves to another element', async () => {
  renderElement(
    <>
      <EvidencePopover sources={Array(3).fill({ text: '', speaker: 'Ann' })} />
      <button>Next</button>
    </>,
  );
  await trigger.click();
  // These sources offer nothing to focus, so a single Tab goes from the trigger straight to the
  // next button.
  await userEvent.keyboard('{Tab}');
  await expect.element(page.getByRole('button', { name: 'Next' })).toHaveFocus();
  await expect.element(page.getByRole('region')).not.toBeInTheDocument();
});

test('finds a quote in a part of a long text that was not rendered yet', async () => {
  const paragraphs = Array.from(
    { length: 1000 },
    (_, index) => `Paragraph ${index} of a long report.`,
  );
  const place = renderElement(<WindowedMarkdown>{paragraphs.join('\n\n')}</WindowedMarkdown>);
  const text = 'Paragraph 640 of a long report.';
  // The space after the number keeps "Paragraph 30" from matching. Waiting for an early paragraph
  // shows that rendering has begun.
  await expect.poll(() => place.textContent).toContain('Paragraph 3 ');
  // Without this check the test could pass although the whole text was rendered from the start,
  // and the search had nothing to do.
  expect(place.textContent).not.toContain(text);
  const found = await revealTranscriptAnchor([{ kind: 'quote', text }]);
  expect(found?.textContent).toBe(text);
});
