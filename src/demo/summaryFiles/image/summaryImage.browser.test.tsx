/*
 * Exports a small summary that contains the cases the exporter has to handle: two columns, a
 * folded section, controls, brief pictures, a wide scrolling area and a tree. SVG results are
 * parsed and checked by their text and elements, and the PNG result is checked by its pixels.
 */
import '#ui/styles/styles.css';
import { expect, test } from 'vitest';
import { renderElement } from '#base/testing/renderElement.ts';
import { elementImageBlob, elementSvgBlob } from './summaryImage.ts';
import { pixelRatioOf } from './pixelRatio.ts';

const pixel = 'data:image/gif;base64,R0lGODlhAQABAIAAAP8AAP///yH5BAAAAAAALAAAAAABAAEAAAICRAEAOw==';

/**
 * The section with index 1 is hidden, as if the user had folded it.
 */
const Section = ({ id, index, children }: { id: string; index: number; children: string }) => (
  <section data-section-id={id} data-section-index={index}>
    <button data-vl-export-hide="">Edit</button>
    <div className="vl-final-summary-section-content" hidden={index === 1}>
      {children}
    </div>
  </section>
);

/**
 * The columns hold One and Three, then Two, so the order in the document differs from the order of
 * the indexes. `wide` sets the width of a red bar inside a scrolling box; with 0 the bar takes up
 * no width.
 */
const summary = (briefs: string[], wide = 0) =>
  renderElement(
    <article style={{ width: 1200 }}>
      <nav className="vl-final-summary-toc">Contents</nav>
      <div className="vl-final-summary-columns" style={{ display: 'grid' }}>
        <div>
          <div data-section-id="__leading">
            {briefs.map((address) => (
              <div key={address} className="vl-executive-brief">
                Brief
                <img src={address} alt="" loading="lazy" />
              </div>
            ))}
          </div>
          <Section id="a" index={0}>
            One
          </Section>
          <Section id="c" index={2}>
            Three
          </Section>
        </div>
        <div>
          <Section id="b" index={1}>
            Two
          </Section>
        </div>
      </div>
      <div style={{ overflowX: 'auto' }}>
        <div style={{ width: wide, height: 40, background: 'rgb(255, 0, 0)' }} />
      </div>
      <div data-vl-tree="flow" style={{ position: 'relative' }}>
        <p data-vl-tree="root">Root</p>
        <div data-vl-tree="branches" style={{ paddingLeft: 24 }}>
          <div data-vl-tree="section" style={{ paddingLeft: 40 }}>
            <p data-vl-tree="heading">Branch</p>
          </div>
        </div>
      </div>
    </article>,
  ).firstElementChild as HTMLElement;

async function readSvg(file: Blob) {
  const svg = new DOMParser().parseFromString(await file.text(), 'image/svg+xml').documentElement;
  expect(svg.querySelector('foreignObject > div')).toBeTruthy();
  return { svg, text: svg.textContent.replace(/\s+/g, ' ') };
}

test('an SVG image shows all sections in one column, without controls', async () => {
  const { svg, text } = await readSvg(await elementSvgBlob(summary([pixel, '/gone.png'])));
  // Two comes after Three in the source, so this order appears only if the columns are joined by
  // section index.
  expect(text).toContain('BriefOneTwoThreeRootBranch');
  expect(text).not.toMatch(/Edit|Contents/);
  expect(svg.getAttribute('width')).toBe('744');
  // Paths show that the painted tree lines were replaced with SVG lines.
  expect(svg.querySelectorAll('[data-vl-tree] path').length).toBeGreaterThan(0);
  // The temporary copy must be gone from the page after the export.
  expect(document.querySelector('.vl-summary-stage')).toBeNull();
});

test('a branded image is as wide as its widest table', async () => {
  const file = await elementImageBlob(summary([], 900), true);
  const picture = await createImageBitmap(file);
  // The bar of 900 pixels has a margin of 32 on each side, which makes 964 CSS pixels, or 1928
  // image pixels at a ratio of 2.
  expect(picture.width).toBe(2 * (32 + 900 + 32));
  const canvas = new OffscreenCanvas(picture.width, picture.height);
  const context = canvas.getContext('2d')!;
  context.drawImage(picture, 0, 0);
  // Reads one column of pixels at CSS position 900. The bar reaches from 32 to 932, so this lies
  // near its right end, which would be missing if the scrolling box were still cut off.
  const { data } = context.getImageData(2 * 900, 0, 1, picture.height);
  // Each pixel has four bytes, of which the first three are compared and alpha is dropped. The bar
  // is 40 CSS pixels high, so 80 rows must be red.
  const red = Array.from({ length: picture.height }, (_, y) => data.slice(4 * y, 4 * y + 3).join());
  expect(red.filter((color) => color === '255,0,0')).toHaveLength(80);
});

test('refuses to export an invisible element', async () => {
  // An element that isn't displayed has no size, and a size of zero makes `snapshot` throw before
  // anything is drawn.
  const hidden = renderElement(<div style={{ display: 'none' }} />)
    .firstElementChild as HTMLElement;
  await expect(elementImageBlob(hidden)).rejects.toThrow('Summary is not visible');
});

// Each row meets a different limit. At 744 by 3000 both limits exceed 2, so 2 remains. At 744 by
// 12000 the longest side decides: 8192 / 12000 = 0.683. At 4000 by 4000 the number of pixels
// decides: the root of 16000000 / 16000000 is 1, less than 8192 / 4000 = 2.048.
test.each([
  [744, 3000, 2],
  [744, 12_000, 0.683],
  [4000, 4000, 1],
])('an element of %d by %d pixels gets a pixel ratio of %d', (width, height, ratio) => {
  expect(pixelRatioOf(width, height)).toBeCloseTo(ratio, 3);
});
