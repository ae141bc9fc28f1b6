import { measureTree } from './measureTree.ts';
import { paintTree, pixelRatio } from './paintTree.ts';
import { treeSvg } from './treeSvg.ts';

export interface TreePainterHandle {
  /** Measures the tree after the next frame, and draws its lines again if they have changed. */
  refresh: () => void;
  /** Returns the current lines, or undefined if the tree has none. */
  toSvg: () => SVGElement | undefined;
  destroy: () => void;
}

const painters = new WeakMap<HTMLElement, TreePainterHandle>();

const placement = 'position:absolute;inset:0;width:100%;height:100%;pointer-events:none;z-index:0';

/** Returns a string for comparing drawings. Lengths are rounded, because smaller differences aren't visible. */
const signatureOf = (drawing: object): string =>
  JSON.stringify(drawing).replaceAll(/\d+\.\d+/g, (number) => Number(number).toFixed(0));

/**
 * Draws the lines of a tree whose parts have `data-vl-tree` attributes, and draws them again when the tree changes.
 * Returns undefined if the browser has no canvas.
 */
export function attachTreePainter(flow: HTMLElement): TreePainterHandle | undefined {
  const attached = painters.get(flow);
  if (attached) return attached;
  const canvas = document.createElement('canvas');
  const visible = canvas.getContext('2d');
  const layer = document.createElement('canvas').getContext('2d');
  if (!visible || !layer) return undefined;

  canvas.style.cssText = placement;
  canvas.ariaHidden = 'true';
  canvas.dataset.vlTreeCanvas = '';
  flow.prepend(canvas);

  let frame: number | undefined;
  let afterFrame: ReturnType<typeof setTimeout> | undefined;
  let painted = '';

  function paint(): void {
    frame = undefined;
    const { offsetWidth: width, offsetHeight: height } = flow;
    const drawing = measureTree(flow) ?? { width, height, lineWidth: 1, reach: 0, layers: [] };
    const ratio = pixelRatio(drawing);
    const signature = `${ratio} ${signatureOf(drawing)}`;
    if (signature === painted) return;
    painted = signature;
    paintTree(visible!, layer!, drawing, ratio);
  }
  // Measure after the frame, when the browser has already calculated the layout.
  const refresh = () =>
    void (frame ??= requestAnimationFrame(() => {
      afterFrame = setTimeout(paint);
    }));

  const sizes = new ResizeObserver(refresh);
  sizes.observe(flow);
  const changes = new MutationObserver((records) => {
    if (records.some(({ target }) => target !== canvas)) refresh();
  });
  const everything = { childList: true, subtree: true, attributes: true, characterData: true };
  changes.observe(flow, everything);
  const looks = new MutationObserver(refresh);
  looks.observe(document.documentElement, { attributeFilter: ['data-skin', 'data-appearance'] });
  window.addEventListener('resize', refresh);
  refresh();

  const handle: TreePainterHandle = {
    refresh,
    toSvg() {
      const drawing = measureTree(flow);
      if (!drawing) return undefined;
      const picture = treeSvg(drawing);
      picture.style.cssText = placement;
      return picture;
    },
    destroy() {
      if (frame !== undefined) cancelAnimationFrame(frame);
      clearTimeout(afterFrame);
      for (const observer of [sizes, changes, looks]) observer.disconnect();
      window.removeEventListener('resize', refresh);
      canvas.remove();
      painters.delete(flow);
    },
  };
  painters.set(flow, handle);
  return handle;
}

/** Draws the lines of a tree while it is mounted. Pass this function as the `ref` of the tree's element. */
export function drawTreeLines(flow: HTMLElement | null): (() => void) | undefined {
  const painter = flow && attachTreePainter(flow);
  return painter?.destroy;
}
