/*
 * Checks the drawings of several skins by loading their real slots, rendering them through
 * SkinSlot and reading the resulting elements. Each test first awaits loadSkinArt or loadStyleArt,
 * then puts the slots into a SkinContext, because that is where the drawings are supplied. The
 * assertions depend on class names, on the order of elements and on exact coordinates, so
 * redrawing a skin can require new numbers here. One test measures SVG geometry and therefore
 * needs a real browser.
 */
import { expect, test } from 'vitest';
import { renderElement } from '#base/testing/renderElement.ts';
import { SkinContext } from '#ui/palette/skinContext.ts';
import { SkinSlot } from '#ui/slots/SkinSlot.tsx';
import { loadSkinArt, loadStyleArt } from '../art.ts';

/**
 * The skin id stays 'default' throughout; what differs between the tests is the slots merged into
 * this object.
 */
const frame = { skinId: 'default', appearance: 'light' } as const;

test("the paw stays on the cat's tail, even if the progress is out of range", async () => {
  const slots = await loadStyleArt('doudou', 'player');
  const place = renderElement(
    <SkinContext value={{ ...frame, slots }}>
      {[-0.2, 1.5].map((progress) => (
        <SkinSlot key={progress} name="player.rail" progress={progress} />
      ))}
    </SkinContext>,
  );
  const knobs = [...place.querySelectorAll<SVGElement>('.vl-tailrail__knob')];
  const places = knobs.map(({ style }) => [parseFloat(style.left), parseFloat(style.top)]);
  // A progress of -0.2 must give the position of the rail's start, and 1.5 that of its end. The
  // two left values mirror each other: 1.54 + 98.46 = 100.
  expect(places[0]![0]).toBeCloseTo(1.54, 2);
  expect(places[0]![1]).toBeCloseTo(61.11, 2);
  expect(places[1]![0]).toBeCloseTo(98.46, 2);
  expect(places[1]![1]).toBeCloseTo(50, 2);
});

test.each([
  ['cyber', 2, '258'],
  ['cyber', 0, '0'],
  ['atompunk', 0.5, '127'],
  ['atompunk', 1, '254'],
  ['pixfarm', 0.3, '75'],
  ['holland', 0, '0'],
  ['holland', 1, '256'],
] as const)(
  'the %s rail shows its slider in the right place at a progress of %d',
  async (skin, progress, left) => {
    const slots = await loadStyleArt(skin, 'player');
    const place = renderElement(
      <SkinContext value={{ ...frame, slots }}>
        <SkinSlot name="player.rail" progress={progress} />
      </SkinContext>,
    );
    // The slider must be the last rect in the drawing, since it is found by position. For atompunk
    // at 0.5 the middle is 130, less half the slider's width of 6, which gives 127.
    expect([...place.querySelectorAll('rect')].at(-1)!.getAttribute('x')).toBe(left);
  },
);

test("shows the standard icon for a section that the skin doesn't draw", async () => {
  const slots = await loadSkinArt('doudou');
  const place = renderElement(
    <SkinContext value={{ ...frame, slots }}>
      <SkinSlot name="summary.icon" kind="mindmap" tone="quiet">
        standard icon
      </SkinSlot>
      <SkinSlot name="icon.momentType" kind="constructor" size={20} />
    </SkinContext>,
  );
  expect(place.querySelector('.vl-summary-icon.quiet')!.textContent).toBe('standard icon');
  // Every plain object inherits a property named 'constructor', so a careless lookup by kind would
  // find a function. The expected result is an svg with nothing in it.
  expect(place.querySelector('svg')!.childElementCount).toBe(0);
});

test('a line is coloured up to the progress, and has its marker there', async () => {
  const slots = await loadStyleArt('dunhuang', 'player');
  const place = renderElement(
    <SkinContext value={{ ...frame, slots }}>
      {[-0.3, 0.25, 1.7].map((progress) => (
        <SkinSlot key={progress} name="player.rail" progress={progress} />
      ))}
    </SkinContext>,
  );
  const rails = [...place.querySelectorAll('.dh-rail')].map((rail) => [
    rail.querySelector('[pathLength]')?.getAttribute('stroke-dashoffset'),
    [...rail.querySelectorAll('path')]
      .at(-1)!
      .getAttribute('d')!
      .match(/[\d.]+/)![0],
  ]);
  // The marker fits 2 + 256 × progress after clamping: 0.25 gives 66 and 1.7 gives 258. The dash
  // offset is 1 - progress, and at the start there is no coloured line at all, hence undefined.
  expect(rails).toEqual([
    [undefined, '2'],
    ['0.75', '66'],
    ['0', '258'],
  ]);
});

test('a brush stroke along a rail is not cut off', async () => {
  const slots = await loadStyleArt('ink', 'player');
  const place = renderElement(
    <SkinContext value={{ ...frame, slots }}>
      <SkinSlot name="player.rail" progress={0.5} />
    </SkinContext>,
  );
  // The filter for the brush effect cuts off everything outside this box and a small margin.
  const brushed = place.querySelector<SVGGraphicsElement>('.ik-brushed')!;
  // getBBox measures the geometry without stroke width or filter, so a perfectly flat line would
  // report a height of 0.
  expect(brushed.getBBox().height).toBeGreaterThan(10);
});

test('a navigation icon shows whether its page is open, and whether a recording is running', async () => {
  const slots = await loadStyleArt('fruitfizz', 'nav');
  const entry = { name: 'nav.icon', item: 'record', variant: 'sidebar' } as const;
  const place = renderElement(
    <SkinContext value={{ ...frame, slots }}>
      <SkinSlot {...entry} active recording={false} />
      <SkinSlot {...entry} active={false} recording={false} />
      <SkinSlot {...entry} active={false} recording />
    </SkinContext>,
  );
  // This relies on each slot rendering exactly one root element, in the order above.
  const [open, closed, recording] = place.children;
  expect(open!.matches('[data-active]')).toBe(true);
  expect(closed!.matches('[data-active]')).toBe(false);
  expect(recording!.matches('.lucide-audio-lines')).toBe(true);
});
