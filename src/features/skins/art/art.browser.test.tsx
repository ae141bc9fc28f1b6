import { expect, test } from 'vitest';
import { renderElement } from '#base/testing/renderElement.ts';
import { SkinContext } from '#ui/palette/skinContext.ts';
import { SkinSlot } from '#ui/slots/SkinSlot.tsx';
import { loadSkinArt, loadStyleArt } from '../art.ts';

const frame = { skinId: 'default', appearance: 'light' } as const;

test('a rail follows the length of the tail, and never leaves it', async () => {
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
] as const)('on the rail of %s the slider stands right at %d', async (skin, progress, left) => {
  const slots = await loadStyleArt(skin, 'player');
  const place = renderElement(
    <SkinContext value={{ ...frame, slots }}>
      <SkinSlot name="player.rail" progress={progress} />
    </SkinContext>,
  );
  expect([...place.querySelectorAll('rect')].at(-1)!.getAttribute('x')).toBe(left);
});

test('a section that a skin does not draw keeps its standard icon', async () => {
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
  expect(place.querySelector('svg')!.childElementCount).toBe(0);
});

test('a line is painted as far as it has been played, with its mark at that place', async () => {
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
  expect(rails).toEqual([
    [undefined, '2'],
    ['0.75', '66'],
    ['0', '258'],
  ]);
});

test('a brush stroke along a rail keeps its whole width', async () => {
  const slots = await loadStyleArt('ink', 'player');
  const place = renderElement(
    <SkinContext value={{ ...frame, slots }}>
      <SkinSlot name="player.rail" progress={0.5} />
    </SkinContext>,
  );
  // What lies outside this box, but for a small share of it, is cut off.
  const brushed = place.querySelector<SVGGraphicsElement>('.ik-brushed')!;
  expect(brushed.getBBox().height).toBeGreaterThan(10);
});

test('an entry shows its page as open only while it is, and a recording while it runs', async () => {
  const slots = await loadStyleArt('fruitfizz', 'nav');
  const entry = { name: 'nav.icon', item: 'record', variant: 'sidebar' } as const;
  const place = renderElement(
    <SkinContext value={{ ...frame, slots }}>
      <SkinSlot {...entry} active recording={false} />
      <SkinSlot {...entry} active={false} recording={false} />
      <SkinSlot {...entry} active={false} recording />
    </SkinContext>,
  );
  const [open, closed, recording] = place.children;
  expect(open!.matches('[data-active]')).toBe(true);
  expect(closed!.matches('[data-active]')).toBe(false);
  expect(recording!.matches('.lucide-audio-lines')).toBe(true);
});
