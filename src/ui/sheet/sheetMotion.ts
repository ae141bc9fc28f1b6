/**
 * Moves the card of a dialog and dims the page behind it with the Web Animations API. An
 * interrupted run leaves its position in the inline styles, and the next run starts from those
 * instead of its usual pose. The caller must therefore call the returned function before it starts
 * the opposite movement. A completed opening clears the inline styles again.
 */
export type SheetPlacement = 'center' | 'left' | 'right' | 'top' | 'bottom';

interface SheetParts {
  panel: HTMLElement;
  mask: HTMLElement;
}

/**
 * `overflow` isn't animated, but `run` sets it for docked sheets, so it has to be cleared too.
 */
const moving = ['translate', 'scale', 'opacity', 'overflow'] as const;
const offscreen: Record<SheetPlacement, string> = {
  left: '-100% 0',
  right: '100% 0',
  top: '0 -10px',
  bottom: '0 10px',
  center: '0 10px',
};
const shown = { translate: '0 0', scale: '1', opacity: '1' };

const isDocked = (placement: SheetPlacement) => placement === 'left' || placement === 'right';

/** Returns where an opening dialog begins to move, or where a closing one ends. */
function hiddenPose(placement: SheetPlacement, open: boolean) {
  if (isDocked(placement)) return { translate: offscreen[placement], scale: '1', opacity: '1' };
  if (open) return { translate: offscreen[placement], scale: '0.96', opacity: '1' };
  return { translate: placement === 'top' ? '0 -6px' : '0 6px', scale: '0.97', opacity: '0' };
}

function timing(docked: boolean, open: boolean): KeyframeAnimationOptions {
  if (!open) return { duration: 160, easing: 'cubic-bezier(0.4, 0, 1, 1)', fill: 'both' };
  return docked
    ? { duration: 240, easing: 'cubic-bezier(0.2, 0, 0, 1)', fill: 'both' }
    : { duration: 280, easing: 'cubic-bezier(0.16, 1, 0.3, 1)', fill: 'both' };
}

function clearStyles({ panel, mask }: SheetParts) {
  for (const property of moving) panel.style[property] = '';
  mask.style.opacity = '';
}

/**
 * Animates a dialog that opens or closes. `onGone` is called when a closing dialog is no longer visible. Returns a
 * function that stops the animation at its current position.
 */
export function moveSheet(
  parts: SheetParts,
  placement: SheetPlacement,
  open: boolean,
  onGone: () => void,
): () => void {
  const { panel, mask } = parts;
  const view = panel.ownerDocument.defaultView;
  // A document without a window counts as one without motion, so the dialog appears or goes at
  // once.
  const prefersNoMotion = view?.matchMedia('(prefers-reduced-motion: reduce)').matches ?? true;
  if (!view || prefersNoMotion || !('animate' in panel)) {
    if (open) clearStyles(parts);
    else onGone();
    return () => {};
  }

  const docked = isDocked(placement);
  // A centred dialog opens without fading, unless an interrupted closing has left it partly
  // transparent.
  const fades = !docked && (!open || panel.style.opacity !== '');
  const from = open ? hiddenPose(placement, true) : shown;
  const to = open ? shown : hiddenPose(placement, false);
  const start = (property: keyof typeof shown) => panel.style[property] || from[property];
  let running: Animation[] = [];
  let frame = 0;

  const run = () => {
    const frames = {
      translate: [start('translate'), to.translate],
      scale: [start('scale'), to.scale],
      ...(fades && { opacity: [start('opacity'), to.opacity] }),
    };
    const dim = [mask.style.opacity || (open ? '0' : '1'), open ? '1' : '0'];
    if (docked) panel.style.overflow = 'clip';
    const movement = panel.animate(frames, timing(docked, open));
    const dimming = mask.animate(
      { opacity: dim },
      { duration: open ? 220 : 160, easing: open ? 'ease-out' : 'ease-in', fill: 'both' },
    );
    running = [movement, dimming];
    // A finished closing isn't cancelled, because its fill keeps the card hidden until the dialog
    // is removed.
    movement.onfinish = () => {
      if (!open) return onGone();
      clearStyles(parts);
      for (const animation of running) animation.cancel();
      running = [];
    };
  };

  // An inline `translate` means that a closing was interrupted. The sheet is then already visible
  // and can move on without waiting.
  if (open && docked && !panel.style.translate) {
    panel.style.translate = from.translate;
    mask.style.opacity ||= '0';
    // The browser must paint the dialog outside the page once, before the dialog can slide in.
    frame = view.requestAnimationFrame(() => {
      frame = view.requestAnimationFrame(run);
    });
  } else run();
  // The closing takes 160 milliseconds. If its finish event doesn't arrive, the dialog is still
  // removed after 260.
  const overdue = open ? 0 : view.setTimeout(onGone, 260);

  return () => {
    view.clearTimeout(overdue);
    view.cancelAnimationFrame(frame);
    // Nothing has to be kept if the opening has finished or its first frame hasn't come yet.
    if (running.length === 0) return;
    const { translate, scale, opacity } = view.getComputedStyle(panel);
    // The current values must be stored before the animations are cancelled, or the card would
    // jump.
    Object.assign(panel.style, { translate, scale, opacity });
    mask.style.opacity = view.getComputedStyle(mask).opacity;
    for (const animation of running) animation.cancel();
  };
}
