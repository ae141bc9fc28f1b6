import { subscribeMediaChange } from '#ui/palette/mediaChange.ts';
import { pendingLensLimitMs } from './constants.ts';
import type { GlassShape } from './displacementMap.ts';
import { getGlassLens, type GlassLens } from './lensCache.ts';

const plainSurfaces = '(prefers-reduced-transparency: reduce), (forced-colors: active)';

/**
 * The state of a glass surface: the lens that fits its size, or `pending` while the surface waits for its first lens.
 */
export interface Refraction {
  lens?: GlassLens | undefined;
  pending?: boolean;
}

/**
 * Calls `show` with a lens that fits the element, and again after each change of its size. Returns a function that
 * stops this.
 */
export function followRefraction(
  element: HTMLElement,
  shape: GlassShape,
  /** Includes the border in the measured size, for a filter that covers the whole element. */
  withBorder: boolean,
  show: (refraction: Refraction) => void,
): () => void {
  const plain = window.matchMedia(plainSurfaces);
  let shownLens: GlassLens | undefined;
  /** The size for which a lens was last requested. Empty if no lens is wanted. */
  let requestedSize = '';
  /** Only the first lens is waited for. Later, the surface keeps its old lens until the new one is ready. */
  let wait: 'ahead' | 'running' | 'over' = 'ahead';
  let deadline = 0;

  function showLens(lens: GlassLens | undefined) {
    shownLens = lens;
    endWait();
  }

  function endWait() {
    clearTimeout(deadline);
    wait = 'over';
    show({ lens: shownLens });
  }

  function update() {
    if (plain.matches) {
      requestedSize = '';
      showLens(undefined);
      return;
    }
    const width = withBorder ? element.offsetWidth : element.clientWidth;
    const height = withBorder ? element.offsetHeight : element.clientHeight;
    if (width < 1 || height < 1) return;
    const radius = Math.min(cornerRadius(element), height / 2, width / 2);
    const size = [width, height, radius].join();
    if (size === requestedSize) return;
    requestedSize = size;

    const entry = getGlassLens(width, height, radius, shape);
    if (!entry) return endWait();
    if (entry.decoded) return showLens(entry.lens);
    if (wait === 'ahead') {
      wait = 'running';
      deadline = window.setTimeout(endWait, pendingLensLimitMs);
      show({ pending: true });
    }
    void entry.ready.then(() => {
      if (requestedSize === size) showLens(entry.lens);
    });
  }

  update();
  const resizes = new ResizeObserver(update);
  resizes.observe(element);
  const unsubscribe = subscribeMediaChange(plain, update);
  return () => {
    requestedSize = '';
    clearTimeout(deadline);
    resizes.disconnect();
    unsubscribe();
  };
}

const cornerRadius = (element: HTMLElement) =>
  Number.parseFloat(getComputedStyle(element).borderTopLeftRadius) || 28;
