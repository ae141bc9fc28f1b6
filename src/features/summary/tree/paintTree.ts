import type { TreeDrawing, TreeLine } from './treeLines.ts';

const longestSide = 8192;
const largestArea = 4 * 1024 * 1024;

/** Returns the pixel ratio of the screen, or a smaller one if the canvas would become too large. */
export const pixelRatio = ({ width, height }: Pick<TreeDrawing, 'width' | 'height'>): number =>
  Math.min(
    window.devicePixelRatio || 1,
    longestSide / Math.max(1, width, height),
    Math.sqrt(largestArea / Math.max(1, width * height)),
  );

function strokeOf(context: CanvasRenderingContext2D, { color, fade }: TreeLine) {
  if (!fade) return `rgb(${color})`;
  const gradient = context.createLinearGradient(0, fade[0], 0, fade[1]);
  gradient.addColorStop(0, `rgba(${color},0)`);
  gradient.addColorStop(1, `rgb(${color})`);
  return gradient;
}

/** Draws each layer on a hidden canvas first, so that transparent lines don't look darker where they overlap. */
export function paintTree(
  visible: CanvasRenderingContext2D,
  layer: CanvasRenderingContext2D,
  { height, lineWidth, reach, layers }: TreeDrawing,
  ratio: number,
): void {
  // The canvas is only as wide as the lines, because processing empty pixels would take most of the time.
  visible.canvas.style.width = `${reach}px`;
  for (const { canvas } of [visible, layer]) {
    // Setting the size of a canvas also clears it.
    canvas.width = Math.max(1, Math.round(reach * ratio));
    canvas.height = Math.max(1, Math.round(height * ratio));
  }
  for (const { alpha, groups } of layers) {
    layer.setTransform(1, 0, 0, 1, 0, 0);
    layer.clearRect(0, 0, layer.canvas.width, layer.canvas.height);
    layer.scale(ratio, ratio);
    layer.lineWidth = lineWidth;
    layer.lineJoin = 'round';
    for (const { lines, clip } of groups) {
      layer.save();
      if (clip) {
        layer.beginPath();
        layer.rect(clip.x, clip.y, clip.width, clip.height);
        layer.clip();
      }
      for (const line of lines) {
        layer.strokeStyle = strokeOf(layer, line);
        layer.stroke(new Path2D(line.path));
      }
      layer.restore();
    }
    visible.globalAlpha = alpha;
    visible.drawImage(layer.canvas, 0, 0);
  }
}
