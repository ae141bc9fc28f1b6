import { isRecord } from '#base/isRecord.ts';
import { storedRecord } from '#base/stored.ts';

/** How far everything was scrolled, and at which address. */
interface Place {
  address: string;
  tops: number[];
}

const left = storedRecord(
  'vorlane.place-before-reload',
  (stored) => (isRecord(stored) ? (stored as unknown as Place) : undefined),
  () => window.sessionStorage,
);

const regions = () => [
  document.documentElement,
  ...document.querySelectorAll('[data-scroll-region]'),
];

export const notePlace = (): void =>
  left.write({ address: location.href, tops: regions().map(({ scrollTop }) => scrollTop) });

/** Shows again what was seen before the page had to be loaded anew, unless its reader has begun something else. */
export function returnToPlace(): void {
  const place = left.read();
  left.remove();
  if (place?.address !== location.href || !place.tops.some(Boolean)) return;
  const { tops } = place;

  function show(): void {
    const found = regions();
    const isThere = tops.every((top, index) => {
      const region = found[index];
      if (region) region.scrollTop = top;
      return region && Math.abs(region.scrollTop - top) < 2;
    });
    if (isThere) stop();
  }
  const growth = new MutationObserver(show);
  const end = new AbortController();
  function stop(): void {
    growth.disconnect();
    end.abort();
  }
  for (const type of ['pointerdown', 'keydown', 'wheel'])
    window.addEventListener(type, stop, { capture: true, passive: true, signal: end.signal });
  growth.observe(document.body, { childList: true, subtree: true });
  show();
}
