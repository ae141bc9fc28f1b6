import { observeVisibility } from '#ui/environment/observeVisibility.ts';
import { prefersReducedMotion } from '#ui/environment/reducedMotion.ts';

const cell = 14;
/** And then until the next frame: 20 a second are enough for rain. */
const pauseMs = 40;
const digits = '0123456789ABCDEF';

const readAccent = () =>
  getComputedStyle(document.documentElement).getPropertyValue('--vl-accent').trim() ||
  '108 255 176';

/** Lets digits rain down the window, each column by itself. Returns what stops it. */
export function rainDigits(canvas: HTMLCanvasElement): () => void {
  const context = canvas.getContext('2d');
  if (!context || prefersReducedMotion()) return () => {};
  /** How far each column has come. */
  let rows: number[] = [];
  let accent = readAccent();
  let frames = 0;

  function begin(): void {
    const ratio = window.devicePixelRatio || 1;
    // A new size also clears the canvas and forgets its scale and font.
    canvas.width = Math.floor(innerWidth * ratio);
    canvas.height = Math.floor(innerHeight * ratio);
    context!.scale(ratio, ratio);
    context!.font = `${cell}px "Cascadia Code", ui-monospace, Consolas, monospace`;
    rows = Array.from({ length: Math.ceil(innerWidth / cell) }, () =>
      Math.floor((-Math.random() * innerHeight) / cell),
    );
  }

  function fall(): void {
    // What has fallen fades into a trail.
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
    goOn();
  }
  function goOn(): void {
    waiting = setTimeout(() => (pending = requestAnimationFrame(fall)), pauseMs);
  }
  function rest(): void {
    clearTimeout(waiting);
    cancelAnimationFrame(pending);
  }

  begin();
  let waiting: ReturnType<typeof setTimeout> | undefined;
  let pending = 0;
  // A preview of the skin may stand far below on its page.
  const stopFollowing = observeVisibility(canvas, (isSeen) => {
    rest();
    if (isSeen) goOn();
  });
  window.addEventListener('resize', begin);
  return () => {
    stopFollowing();
    rest();
    window.removeEventListener('resize', begin);
  };
}
