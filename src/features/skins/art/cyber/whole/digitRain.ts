import { observeVisibility } from '#ui/environment/observeVisibility.ts';
import { prefersReducedMotion } from '#ui/environment/reducedMotion.ts';

const cell = 14;
/** The pause between two frames. About 20 frames per second are enough for this effect. */
const pauseMs = 40;
const digits = '0123456789ABCDEF';

const readAccent = () =>
  getComputedStyle(document.documentElement).getPropertyValue('--vl-accent').trim() ||
  '108 255 176';

/** Animates digits that fall down the window. Returns a function that stops the animation. */
export function rainDigits(canvas: HTMLCanvasElement): () => void {
  const context = canvas.getContext('2d');
  if (!context || prefersReducedMotion()) return () => {};
  /** The current row of each column. */
  let rows: number[] = [];
  let accent = readAccent();
  let frames = 0;

  function fitToWindow(): void {
    const ratio = window.devicePixelRatio || 1;
    // A new size also clears the canvas and resets its scale and font.
    canvas.width = Math.floor(innerWidth * ratio);
    canvas.height = Math.floor(innerHeight * ratio);
    context!.scale(ratio, ratio);
    context!.font = `${cell}px "Cascadia Code", ui-monospace, Consolas, monospace`;
    rows = Array.from({ length: Math.ceil(innerWidth / cell) }, () =>
      Math.floor((-Math.random() * innerHeight) / cell),
    );
  }

  function drawFrame(): void {
    // Cover the canvas with a transparent colour, so that older digits fade.
    context!.fillStyle = 'rgba(2, 6, 5, 0.06)';
    context!.fillRect(0, 0, innerWidth, innerHeight);
    context!.fillStyle = `rgb(${accent})`;
    rows = rows.map((row, column) => {
      const digit = digits[Math.floor(Math.random() * digits.length)]!;
      context!.fillText(digit, column * cell, row * cell);
      return row * cell > innerHeight && Math.random() > 0.975 ? 1 : row + 1;
    });
    frames++;
    if (frames % 40 === 0) accent = readAccent();
    scheduleFrame();
  }
  function scheduleFrame(): void {
    waiting = setTimeout(() => (pending = requestAnimationFrame(drawFrame)), pauseMs);
  }
  function cancelFrame(): void {
    clearTimeout(waiting);
    cancelAnimationFrame(pending);
  }

  fitToWindow();
  let waiting: ReturnType<typeof setTimeout> | undefined;
  let pending = 0;
  // Pause while the canvas is out of view, for example in a preview further down on a page.
  const stopFollowing = observeVisibility(canvas, (isSeen) => {
    cancelFrame();
    if (isSeen) scheduleFrame();
  });
  window.addEventListener('resize', fitToWindow);
  return () => {
    stopFollowing();
    cancelFrame();
    window.removeEventListener('resize', fitToWindow);
  };
}
