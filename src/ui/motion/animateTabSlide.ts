import { overrideStyles } from './overrideStyles.ts';

/** The class of the background that slides from one tab to the next. */
export const ghostClass = 'vl-tab-slide-ghost';

const placesWithoutSlides = [
  "[data-tab-slide='off']",
  '.vl-settings-panel__nav',
  '.vl-profile-tabs',
  '.vl-conference-sidebar',
  '.vl-auth-modes',
  '.vl-liquid-tabs',
  "html[data-ui-version='2'] .vl-app-sidebar",
].join();

const copiedStyles = [
  'background-color',
  'background-image',
  'box-shadow',
  'border-radius',
  'border-top-width',
  'border-right-width',
  'border-bottom-width',
  'border-left-width',
  'border-style',
  'border-color',
  'backdrop-filter',
  '-webkit-backdrop-filter',
];

const withoutMark = {
  'background-color': 'transparent',
  'background-image': 'none',
  'box-shadow': 'none',
  'border-color': 'transparent',
  'backdrop-filter': 'none',
  '-webkit-backdrop-filter': 'none',
};

interface Slide {
  ghost: HTMLElement;
  stop(): void;
}

const slides = new WeakMap<HTMLElement, Slide>();

/**
 * Slides the background of the previous tab to the next one. If a slide is still running, the new one starts from its
 * current position.
 */
export function animateTabSlide(
  container: HTMLElement,
  previous: HTMLElement,
  next: HTMLElement,
): void {
  if (container.closest(placesWithoutSlides)) return;
  const end = boxWithin(container, next);
  if (end.width === 0 || end.height === 0) return;
  const running = slides.get(container);
  const start = boxWithin(container, running?.ghost ?? previous);
  running?.stop();
  if (start.width === 0 || (start.left === end.left && start.top === end.top)) return;

  // Keep the tabs from animating their own background at the same time.
  const transitions = [previous, next].map((tab) =>
    overrideStyles(tab, { transition: 'color 220ms' }),
  );
  const restoreTransitions = () => transitions.forEach((undo) => undo());
  const mark = getComputedStyle(next);
  if (!showsMark(mark)) return restoreTransitions();

  const ghost = document.createElement('span');
  ghost.className = ghostClass;
  ghost.ariaHidden = 'true';
  for (const name of copiedStyles) ghost.style.setProperty(name, mark.getPropertyValue(name));
  Object.assign(ghost.style, {
    position: 'absolute',
    inset: '0 auto auto 0',
    margin: '0',
    boxSizing: 'border-box',
    pointerEvents: 'none',
    zIndex: '0',
    ...frameOf(end),
  });
  const covered = [overrideStyles(next, withoutMark), ...liftChildren(container)];
  container.prepend(ghost);

  const animation = ghost.animate([frameOf(start), frameOf(end)], {
    duration: 220,
    easing: 'cubic-bezier(0.2, 0, 0, 1)',
  });
  const slide: Slide = {
    ghost,
    stop() {
      animation.cancel();
      ghost.remove();
      for (const undo of covered) undo();
      // Force a layout while the transitions are still off. Otherwise the tab would animate the return of its own
      // background.
      next.getBoundingClientRect();
      restoreTransitions();
      slides.delete(container);
    },
  };
  animation.onfinish = slide.stop;
  slides.set(container, slide);
}

function showsMark(style: CSSStyleDeclaration) {
  return (
    style.backgroundColor !== 'rgba(0, 0, 0, 0)' ||
    style.backgroundImage !== 'none' ||
    style.boxShadow !== 'none' ||
    Number.parseFloat(style.borderBottomWidth) > 0
  );
}

/** Makes the children of the container appear above the sliding background. */
function liftChildren(container: HTMLElement): (() => void)[] {
  const isStatic = (element: Element) => getComputedStyle(element).position === 'static';
  const children = [...container.children].filter(
    (child): child is HTMLElement => child instanceof HTMLElement && isStatic(child),
  );
  return [
    ...(isStatic(container) ? [overrideStyles(container, { position: 'relative' })] : []),
    ...children.map((child) => overrideStyles(child, { position: 'relative', 'z-index': '1' })),
  ];
}

interface Box {
  left: number;
  top: number;
  width: number;
  height: number;
}

/** Returns the position of an element relative to the content of the container, which may be scrolled. */
function boxWithin(container: HTMLElement, element: HTMLElement): Box {
  const outer = container.getBoundingClientRect();
  const { left, top, width, height } = element.getBoundingClientRect();
  return {
    left: left - outer.left - container.clientLeft + container.scrollLeft,
    top: top - outer.top - container.clientTop + container.scrollTop,
    width,
    height,
  };
}

const frameOf = ({ left, top, width, height }: Box) => ({
  transform: `translate(${left}px, ${top}px)`,
  width: `${width}px`,
  height: `${height}px`,
});
