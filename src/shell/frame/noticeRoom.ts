import { scrollRegions } from '#ui/page/scrollRegions.ts';

/** Distance between a notice and the page below, in pixels. */
const gap = 24;

/** Returns where the content of an element begins, relative to the window. */
const contentTop = (element: Element): number =>
  element.getBoundingClientRect().top - element.scrollTop;

/** Moves the page down by the given height. Text that the user has scrolled to stays in its place. */
function movePage(height: number): void {
  const main = document.getElementById('vl-main');
  const pairs = [
    // On phones, the whole document scrolls.
    [document.scrollingElement, main],
    [main, main],
    ...[...document.querySelectorAll(scrollRegions)].map((region) => [region, region]),
  ];
  const scrolled = pairs.flatMap(([scroller, content]) =>
    scroller?.scrollTop && content ? [{ scroller, content, top: contentTop(content) }] : [],
  );
  document.documentElement.style.setProperty('--vl-notice-room', `${height}px`);
  for (const { scroller, content, top } of scrolled)
    scroller.scrollTop += contentTop(content) - top;
}

/** Moves the page down while a notice is visible, so that the notice doesn't cover the page's title and buttons. */
export function makeRoomForNotices(notices: HTMLElement | null) {
  if (!notices) return undefined;
  function measure(): void {
    const { clientHeight: height } = notices!;
    const shown = notices!.querySelector(':scope > :not(.invisible)');
    if (shown instanceof HTMLElement && 'passing' in shown.dataset) return;
    movePage(height && height + gap);
  }
  const sizes = new ResizeObserver(measure);
  sizes.observe(notices);
  // If the next notice has the same height, the `ResizeObserver` doesn't fire, so observe the list of notices, too.
  const turns = new MutationObserver(measure);
  turns.observe(notices, { childList: true });
  return () => {
    sizes.disconnect();
    turns.disconnect();
    movePage(0);
  };
}
