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
 * Calls `onChange` whenever the lines of a tree may have to move or to change their colours. Returns a function that
 * stops this.
 */
function watchTree(flow: HTMLElement, canvas: HTMLElement, onChange: () => void): () => void {
  const sizes = new ResizeObserver(onChange);
  sizes.observe(flow);
  const contents = new MutationObserver((records) => {
    // Painting changes the canvas itself.
    if (records.some(({ target }) => target !== canvas)) onChange();
  });
  const everything = { childList: true, subtree: true, attributes: true, characterData: true };
  contents.observe(flow, everything);
  const skin = new MutationObserver(onChange);
  skin.observe(document.documentElement, { attributeFilter: ['data-skin', 'data-appearance'] });
  window.addEventListener('resize', onChange);
  return () => {
    for (const observer of [sizes, contents, skin]) observer.disconnect();
    window.removeEventListener('resize', onChange);
  };
}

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
  /** The signature of the drawing on the canvas. */
  let paintedSignature = '';

  function paint(): void {
    frame = undefined;
    const { offsetWidth: width, offsetHeight: height } = flow;
    const drawing = measureTree(flow) ?? { width, height, lineWidth: 1, reach: 0, layers: [] };
    const ratio = pixelRatio(drawing);
    const signature = `${ratio} ${signatureOf(drawing)}`;
    if (signature === paintedSignature) return;
    paintedSignature = signature;
    paintTree(visible!, layer!, drawing, ratio);
  }
  // Measure after the frame, when the browser has already calculated the layout.
  const refresh = () =>
    void (frame ??= requestAnimationFrame(() => {
      afterFrame = setTimeout(paint);
    }));

  const stopWatching = watchTree(flow, canvas, refresh);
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
      stopWatching();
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
