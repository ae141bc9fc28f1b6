/*
 * Checks the PDF writer by decoding its bytes as text and counting the rows drawn, each of which
 * begins with BT.
 */
import { expect, test } from 'vitest';
import type { Block } from './blocks.ts';
import { inPdf } from './pdf.ts';

const blocks = (count: number, kind: Block['kind'], text: string): Block[] =>
  Array.from({ length: count }, () => ({ kind, text, depth: 0 }));

test('what follows on a full page is drawn on the next', () => {
  // These rows end at y = 56 + 44 + 6 × 30 + 22 × 22 = 764. The next would be at 786, exactly one
  // text height of 730 below the margin.
  const full = [
    ...blocks(1, 'title', 'Tea'),
    ...blocks(6, 'heading', 'To do'),
    ...blocks(22, 'item', 'Milk'),
  ];
  const file = new TextDecoder().decode(inPdf([...full, ...blocks(1, 'item', '茶 €')]));
  expect(file.match(/^BT /gm)).toHaveLength(30);
  // The bullet is 95 and the euro sign 80 in the western font; the Chinese letter between them
  // needs font 1.
  expect(file).toContain('/F0 11 Tf <9520> Tj /F1 11 Tf <8336> Tj /F0 11 Tf <2080> Tj');
});

test('a word too long for a row goes on in the next', () => {
  // A row holds floor(483 / 11 / 0.52) = 84 narrow letters, so 100 make rows of 84 and 16.
  const file = new TextDecoder().decode(inPdf(blocks(1, 'line', 'a'.repeat(100))));
  expect(file.match(/^BT /gm)).toHaveLength(2);
});
