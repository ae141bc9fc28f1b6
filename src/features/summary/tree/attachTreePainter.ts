import { measureTree } from './measureTree.ts';
import { paintTree, pixelRatio } from './paintTree.ts';
import { treeSvg } from './treeSvg.ts';

export interface TreePainterHandle {
  /** Looks at the tree again after the next frame. */
  refresh: () => void;
  /** The lines as they are now; nothing for a tree without any. */
  toSvg: () => SVGElement | undefined;
  destroy: () => void;
}

const painters = new WeakMap<HTMLElement, TreePainterHandle>();

const placement = 'position:absolute;inset:0;width:100%;height:100%;pointer-events:none;z-index:0';

/** Lengths that differ by less than a pixel look the same. */
const signatureOf = (drawing: object): string =>
  JSON.stringify(drawing).replaceAll(/\d+\.\d+/g, (number) => Number(number).toFixed(0));

/**
 * Draws the lines of a tree that is marked with `data-vl-tree`, and draws them again whenever it changes. Nothing where
 * the browser cannot draw.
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
  // Once a frame is out, its places are known without another layout, and nobody waits for the lines.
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

/** For the `ref` of a tree: its lines are drawn for as long as it is shown. */
export function drawTreeLines(flow: HTMLElement | null): (() => void) | undefined {
  const painter = flow && attachTreePainter(flow);
  return painter?.destroy;
}
