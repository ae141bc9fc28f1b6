/*
 * Renders statements in a real browser and checks the resulting HTML: speaker chips, bold text
 * beside Chinese and Japanese letters, links and pictures. `annotate` builds the annotation from a
 * text with raw speaker ids, while the components receive the text with names already filled in,
 * and `chips` reads back what was highlighted.
 */
import { expect, test } from 'vitest';
import { renderElement } from '#base/testing/renderElement.ts';
import type { SpeakerMentionIdentity } from '#models/speakers/speakerMentions.ts';
import { AnnotatedInlineText } from './AnnotatedInlineText.tsx';
import { AnnotatedMarkdown } from './AnnotatedMarkdown.tsx';
import { InlineSummaryText } from './InlineSummaryText.tsx';

/** Returns an annotation that gives each "speaker-1" in the text the name Ann. */
function annotate(text: string): SpeakerMentionIdentity {
  const id = 'speaker-1';
  // Offsets count UTF-8 bytes, not string positions. In "给 **speaker-1**" the id is at string
  // index 4, but its offset is 3 + 1 + 2 = 6.
  const mentions = [...text.matchAll(/speaker-1/g)].map(({ index }) => ({
    startOffset: new TextEncoder().encode(text.slice(0, index)).length,
    length: id.length,
    speakerId: id,
  }));
  return { text, mentions, names: { [id]: 'Ann' }, runId: 'run' };
}

const chips = (place: HTMLElement) =>
  [...place.querySelectorAll<HTMLElement>('.vl-speaker-mention')].map((chip) => ({
    name: chip.textContent,
    inside: chip.parentElement?.localName,
    run: chip.dataset.speakerRunId,
  }));

test('highlights speakers in Markdown, also in bold text and links', () => {
  // Three mentions but two chips: the one in the link's title is an attribute, which can't hold an
  // element, so it becomes the bare name.
  const annotation = annotate('给 **speaker-1** 看 [speaker-1 的笔记](/notes "speaker-1")');
  const shown = annotation.text.replaceAll('speaker-1', 'Ann');
  const place = renderElement(<AnnotatedMarkdown text={shown} annotation={annotation} />);
  expect(chips(place)).toEqual([
    { name: 'Ann', inside: 'strong', run: 'run' },
    { name: 'Ann', inside: 'a', run: 'run' },
  ]);
  expect(place.querySelector('a')?.title).toBe('Ann');
});

test('shows a mentioned speaker without the at sign', () => {
  const annotation = annotate('Ask @speaker-1 today');
  const place = renderElement(
    <AnnotatedInlineText text="Ask @Ann today" annotation={annotation} />,
  );
  expect(place.textContent).toBe('Ask Ann today');
  expect(chips(place)).toHaveLength(1);
});

// The annotation's text with names filled in would be "Ann", which doesn't match "Ben", so no chip
// may appear.
test('ignores an annotation that belongs to another text', () => {
  const place = renderElement(
    <AnnotatedInlineText text="Ben" annotation={annotate('speaker-1')} />,
  );
  expect(place.innerHTML).toBe('Ben');
});

// The second case ends beside a letter of two UTF-16 units, and the third has one asterisk too
// many at the start. In the last two, block signs such as "24." and "#" must stay visible as text.
test.each([
  ['我们**决定：**搬家', '我们<strong>决定：</strong>搬家'],
  ['住在**吉野（町）**𠮷野', '住在<strong>吉野（町）</strong>𠮷野'],
  ['***Plan** A', '<strong>Plan</strong> A'],
  ['24. May *or* #3', '24. May <em>or</em> #3'],
  ['# ~~Tuesday~~', '# <del>Tuesday</del>'],
])('renders the statement %s', (text, html) => {
  expect(renderElement(<InlineSummaryText text={text} />).innerHTML).toBe(html);
});

// The picture is expected as a link that shows its alternative text, so nothing is fetched from
// the other site.
test('opens links in a new tab, and loads no images from other sites', () => {
  const text = 'See ![chart](https://elsewhere.example/a.png) and **[notes](https://a.example)**';
  const place = renderElement(<InlineSummaryText text={text} />);
  expect(
    [...place.querySelectorAll('a')].map(({ target, text: words }) => [target, words]),
  ).toEqual([
    ['_blank', 'chart'],
    ['_blank', 'notes'],
  ]);
  expect(place.querySelector('img')).toBeNull();
});
