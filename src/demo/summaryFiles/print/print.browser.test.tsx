/*
 * Runs both print functions in a real browser, but replaces the print dialog, which a test could
 * not close. The helper catches the hidden frame as it loads, keeps its HTML when printing begins,
 * and passes that HTML to the printedPages command. The tests then check the number, size and text
 * of the resulting pages. After success and failure alike, no frame may remain in the document.
 */
import '#ui/styles/styles.css';
import { expect, onTestFinished, test } from 'vitest';
import { commands } from 'vitest/browser';
import type { PrintedPage } from '../../../../tools/plugins/printedPages.ts';
import { renderElement } from '#base/testing/renderElement.ts';
import { elementSvgBlob } from '../image/summaryImage.ts';
import { printImageAsPdf, sliceHeights } from './printImageAsPdf.ts';
import { averageColor, paperFor, printSvgAsPdf } from './printSvgAsPdf.ts';

declare module 'vitest/browser' {
  interface BrowserCommands {
    printedPages: (html: string) => Promise<PrintedPage[]>;
  }
}

/** Returns the HTML and the pages that would be printed. The test closes the print dialog at once. */
async function printed(print: () => Promise<void>) {
  let html = '';
  const watch = ({ target }: Event) => {
    const view = (target as HTMLIFrameElement).contentWindow!;
    view.print = () => {
      // The HTML must be read before afterprint is sent, because printPage removes the frame in
      // response to that event.
      html = view.document.documentElement.outerHTML;
      view.dispatchEvent(new Event('afterprint'));
    };
  };
  // Load events don't bubble, so the document has to listen in the capture phase. There it also
  // runs before the frame's own load listener, so print is replaced before printPage calls it.
  document.addEventListener('load', watch, true);
  onTestFinished(() => document.removeEventListener('load', watch, true));
  await print();
  expect(document.querySelector('iframe')).toBeNull();
  return { html, pages: await commands.printedPages(html) };
}

const millimetres = (points: number) => (points * 25.4) / 72;

test('prints a whole summary on one page of its own size', async () => {
  const summary = renderElement(
    <div>
      {Array.from({ length: 60 }, (_, line) => (
        <p key={line}>Line {line}</p>
      ))}
      <span
        className="vl-avatar--tinted"
        style={{ backgroundImage: 'linear-gradient(rgb(0, 0, 0), rgb(100, 51, 200))' }}
      />
    </div>,
  ).firstElementChild as HTMLElement;
  const svg = await elementSvgBlob(summary);
  const { html, pages } = await printed(() => printSvgAsPdf('Plans', svg));
  expect(html).toContain('<title>Plans</title>');
  expect(html).toContain('background: rgb(50, 26, 100)');
  expect(pages).toHaveLength(1);
  // This is the paper for 744 pixels: 744 × 25.4 / 96 = 196.85 mm, plus two margins of 18 mm. With
  // precision 0, the width may differ by less than 0.5 mm.
  expect(millimetres(pages[0]!.width)).toBeCloseTo(232.85, 0);
  expect(pages[0]!.text).toMatch(/Line 0.*Line 59/s);
});

test('splits a long image into several pages', async () => {
  const canvas = new OffscreenCanvas(100, 300);
  canvas.getContext('2d')!.fillRect(0, 0, 100, 300);
  const picture = await canvas.convertToBlob();
  const { pages } = await printed(() => printImageAsPdf('Plans', picture));
  expect(pages).toHaveLength(3);
  expect(sliceHeights(100, 300)).toEqual([260, 260, 2]);
});

test("reports why a file can't be printed, and removes the hidden page", async () => {
  // This SVG has no div in a foreignObject, so it fails before a frame exists. The unreadable
  // picture below fails while the frame is being filled, so there printPage has to clean up.
  await expect(printSvgAsPdf('Plans', new Blob(['<svg/>']))).rejects.toThrow(
    'PDF content is unavailable',
  );
  await expect(printImageAsPdf('Plans', new Blob(['x']))).rejects.toThrow();
  expect(() => paperFor(744, 19_100)).toThrow('Summary exceeds the PDF page limit; use SVG');
  expect(paperFor(744, 18_000)).toBe('232.85mm 4798.50mm');
  expect(averageColor('none')).toBeUndefined();
  expect(document.querySelector('iframe')).toBeNull();
});
