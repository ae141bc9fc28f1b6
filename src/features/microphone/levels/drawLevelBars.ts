/** These sizes are in pixels. */
export const barsHeight = 20;
const thickness = 2;
const distance = 4;

export const barsWidth = (bars: number): number => bars * distance - thickness;

/** Draws a bar for each level from 0 to 1, in the canvas's text colour. */
export function drawLevelBars(canvas: HTMLCanvasElement, levels: readonly number[]): void {
  const [width, height] = [barsWidth(levels.length), barsHeight].map((length) =>
    Math.round(length * devicePixelRatio),
  );
  // Set the size only if it has changed, because each assignment makes the browser compute the layout again.
  if (canvas.width !== width || canvas.height !== height) Object.assign(canvas, { width, height });
  const context = canvas.getContext('2d')!;
  context.setTransform(devicePixelRatio, 0, 0, devicePixelRatio, 0, 0);
  context.clearRect(0, 0, canvas.width, canvas.height);
  context.strokeStyle = getComputedStyle(canvas).color;
  context.lineWidth = thickness;
  context.lineCap = 'round';
  context.beginPath();
  for (const [index, level] of levels.entries()) {
    const half = (barsHeight * (0.14 + 0.86 * level) - thickness) / 2;
    const x = index * distance + thickness / 2;
    context.moveTo(x, barsHeight / 2 - half);
    context.lineTo(x, barsHeight / 2 + half);
  }
  context.stroke();
}
