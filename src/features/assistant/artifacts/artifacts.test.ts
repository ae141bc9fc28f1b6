/*
 * Checks the pure helpers behind the artifact panel: file kinds and sizes, panel widths, slide
 * splitting and the policy put into framed pages.
 */
import { expect, test } from 'vitest';
import { artifactKind, artifactSize } from './artifactKind.ts';
import { withFramePolicy } from '#ui/common/contentSecurityPolicy.ts';
import { panelWidths } from './panelWidth.ts';
import { splitSlides } from './splitSlides.ts';

// The extension counts in any case, and parameters after the media type are ignored.
test.each([
  ['Plan.DOCX', 'application/octet-stream', 'docx'],
  ['notes.markdown', '', 'md'],
  ['page', 'text/html; charset=utf-8', 'html'],
  ['report.txt', 'text/plain', 'file'],
])('treats %s of type "%s" as %s', (name, media_type, kind) =>
  expect(artifactKind({ name, media_type })).toBe(kind),
);

test('rounds sizes from 10 KB on to whole kilobytes', () =>
  expect([0, 1023, 2048, 10_240, 1_572_864].map(artifactSize)).toEqual([
    '',
    '1023 B',
    '2.0 KB',
    '10 KB',
    '1.5 MB',
  ]));

// The chat takes 380 pixels, the smallest panel 360 and the gap 32, so 772 is the first width that
// splits. There the usual 520 is cut to 772 - 380 = 392. At 2000 the share of 0.42 gives 840.
test.each([
  [771, undefined, { split: false }],
  [772, undefined, { split: true, width: 392 }],
  [1200, undefined, { width: 520 }],
  [2000, undefined, { width: 840 }],
  [1400, 5000, { width: 960 }],
  [0, undefined, { split: false, width: 360 }],
])('divides %i pixels between the chat and the panel', (available, wanted, place) =>
  expect(panelWidths(available, wanted)).toMatchObject(place),
);

test('inserts the content security policy before anything that a page could load', () => {
  const page = '  <!DOCTYPE html><script src="https://elsewhere.example"></script>';
  expect(withFramePolicy(page)).toMatch(/^ {2}<!DOCTYPE html><meta http-equiv[^>]+><script/);
  expect(withFramePolicy('<p>')).toMatch(/^<meta[^>]+default-src 'none'[^>]+><p>$/);
});

// The fenced `# no` and the level 3 heading stay in the first slide, so only `## B` starts
// another.
test('begins a slide at each heading of level 1 or 2, but not inside code', () => {
  expect(splitSlides('# A\ntext\n```\n# no\n```\n### a\n## B')).toEqual([
    '# A\ntext\n```\n# no\n```\n### a',
    '## B',
  ]);
  expect(splitSlides('\n')).toEqual([]);
});
