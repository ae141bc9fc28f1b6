import type { TreeDrawing, TreeLine } from './treeLines.ts';

const longestSide = 8192;
const largestArea = 4 * 1024 * 1024;

/** As many pixels as the screen has, but no more than a canvas can take. */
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

/** Draws each layer opaque beside the canvas, and lays it on the canvas as a whole. */
export function paintTree(
  visible: CanvasRenderingContext2D,
  layer: CanvasRenderingContext2D,
  { height, lineWidth, reach, layers }: TreeDrawing,
  ratio: number,
): void {
  // Pixels that no line crosses would take most of the time.
  visible.canvas.style.width = `${reach}px`;
  for (const { canvas } of [visible, layer]) {
    // Sizing a canvas clears it, too.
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
