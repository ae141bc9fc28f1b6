import { clamp } from '#base/clamp.ts';

/** How far below the upper edge the time stands, as a part of what is seen. */
const lead = 0.32;
const patience = 3000;

/** Tells whether the grid was there to be scrolled. */
function scrollGrid(view: HTMLElement, time: Date): boolean {
  const grid = view.querySelector<HTMLElement>('.sx__view-container');
  if (!grid || grid.scrollHeight <= grid.clientHeight) return false;
  const line = grid.querySelector(
    '.sx__current-time-indicator-full-week, .sx__current-time-indicator',
  );
  const partOfDay = (time.getHours() * 60 + time.getMinutes()) / (24 * 60);
  const place = line
    ? line.getBoundingClientRect().top - grid.getBoundingClientRect().top + grid.scrollTop
    : partOfDay * grid.scrollHeight;
  const top = clamp(place - lead * grid.clientHeight, 0, grid.scrollHeight - grid.clientHeight);
  grid.scrollTo({ top, behavior: 'instant' });
  return true;
}

/** Shows the present time, or else the time given, as soon as the grid is drawn. Gives back what ends the wait for it. */
export function scrollCalendarToTime(view: HTMLElement, time: Date): () => void {
  if (scrollGrid(view, time)) return () => {};
  let frame = 0;
  const drawing = new MutationObserver(() => {
    cancelAnimationFrame(frame);
    frame = requestAnimationFrame(() => {
      if (scrollGrid(view, time)) stop();
    });
  });
  const timer = setTimeout(stop, patience);
  function stop() {
    drawing.disconnect();
    clearTimeout(timer);
    cancelAnimationFrame(frame);
  }
  drawing.observe(view, { childList: true, subtree: true });
  return stop;
}
