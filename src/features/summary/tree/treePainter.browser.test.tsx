/*
 * Runs the tree painter on real elements in a browser, because its lines depend on layout and
 * computed styles. The first test waits for the canvas, which is painted only after a frame. The
 * others call `toSvg`, which measures at once and shows the lines as countable paths. Each test
 * destroys its painter, which also stops its observers.
 */
import { expect, test } from 'vitest';
import { renderElement } from '#base/testing/renderElement.ts';
import { attachTreePainter } from './attachTreePainter.ts';

/**
 * The paddings leave room for the lines: with default styles the trunk runs 19 pixels from the
 * left and headings begin at 40, so a bend gets its full radius of 11. The seed must not be grey,
 * or all branches would have the same colour. An empty title renders no root element.
 */
const tree = (branches: string[], title = 'Title') => (
  <div
    data-vl-tree="flow"
    data-vl-tree-key="key"
    style={{ position: 'relative', width: 300, '--vl-tree-seed': '#0a7' }}
  >
    {title && <p data-vl-tree="root">{title}</p>}
    <div data-vl-tree="branches">
      {branches.map((branch) => (
        <div key={branch} data-vl-tree="section" style={{ paddingLeft: 40 }}>
          <p data-vl-tree="heading">{branch}</p>
          <div data-vl-tree="content" style={{ paddingLeft: 40 }}>
            <p data-vl-tree="row">Row</p>
          </div>
        </div>
      ))}
    </div>
  </div>
);
const flowIn = (place: HTMLElement) => place.firstElementChild as HTMLElement;
/**
 * An unpainted canvas is fully transparent, with every channel 0, so one channel above 0 proves
 * that something was drawn.
 */
const isPainted = (flow: HTMLElement): boolean => {
  const canvas = flow.querySelector('canvas')!;
  const { width, height } = canvas;
  const pixels = canvas.getContext('2d')!.getImageData(0, 0, width, height).data;
  return pixels.some((channel) => channel > 0);
};

test('draws the lines of a tree, and draws them again when the tree grows', async () => {
  const flow = flowIn(renderElement(tree(['One', 'Two'])));
  const painter = attachTreePainter(flow)!;
  expect(attachTreePainter(flow)).toBe(painter);
  await expect.poll(() => isPainted(flow)).toBe(true);
  // Read only after the first painting, because a new canvas has a default height that says
  // nothing about the tree.
  const { height } = flow.querySelector('canvas')!;
  renderElement(tree(['One', 'Two', 'Three']));
  await expect.poll(() => flow.querySelector('canvas')!.height).toBeGreaterThan(height);
  painter.destroy();
  expect(flow.querySelector('canvas')).toBeNull();
});

test('draws a line to each branch, each in its own colour', () => {
  const flow = flowIn(renderElement(tree(['One', 'Two'])));
  const painter = attachTreePainter(flow)!;
  // The direct children are the two layers, first the trunk with its bends, then the rows. Without
  // `:scope >` the nested groups would match too.
  const [trunk, rows] = painter.toSvg()!.querySelectorAll(':scope > g');
  // A line down to the first branch, a bend, and a line down to the second branch.
  expect(trunk!.querySelectorAll('path').length).toBeGreaterThanOrEqual(3);
  expect(rows!.querySelectorAll('[clip-path]')).toHaveLength(2);
  // `toSvg` has already set these variables, because measuring a tree also colours its branches.
  const accents = [...flow.querySelectorAll<HTMLElement>('[data-vl-tree="section"]')].map(
    ({ style }) => style.getPropertyValue('--vl-tree-accent'),
  );
  expect(new Set(accents).size).toBe(2);
  painter.destroy();
});

test.each([
  ['Title', 2],
  ['', 1],
])('draws no bend to the first branch if no title is above it: "%s"', (title, bends) => {
  const flow = flowIn(renderElement(tree(['One', 'Two'], title)));
  const painter = attachTreePainter(flow)!;
  const [trunk] = painter.toSvg()!.querySelectorAll(':scope > g');
  // Only a bend contains the arc command `A`. Without a title the first branch gets radius 0 and
  // so a straight line.
  expect(trunk!.querySelectorAll('path[d*="A"]')).toHaveLength(bends);
  painter.destroy();
});

test.each([
  ['Title', true],
  ['', false],
])('draws a line to an only branch if a title is above it: "%s"', (title, isDrawn) => {
  const flow = flowIn(renderElement(tree(['One'], title)));
  const painter = attachTreePainter(flow)!;
  // The trunk's layer exists even when it has no lines, so the missing path is what counts.
  const [trunk] = painter.toSvg()!.querySelectorAll(':scope > g');
  expect(trunk!.querySelector('path') !== null).toBe(isDrawn);
  painter.destroy();
});

test('draws nothing for a tree without branches', () => {
  const flow = flowIn(renderElement(tree([])));
  const painter = attachTreePainter(flow)!;
  expect(painter.toSvg()).toBeUndefined();
  painter.destroy();
});
