/*
 * Draws a finished flowchart layout onto a canvas context. `paintFlowchart` fills the background,
 * maps layout units to pixels and sets the shared drawing state, then paints edges, nodes and
 * labels in that order, so that later shapes cover earlier ones. The helpers rely on that state
 * for line colour, line width and text alignment, but set their own fill colour before they fill.
 */
import type { FlowchartLayout, PlacedEdge, PlacedLabel, PlacedNode } from './layOut.ts';
import { contentGap, type Point, type TextBlock, textHeight } from './parts.ts';

type Context = CanvasRenderingContext2D;

const colors = { line: '#568478', node: '#F3F7F6', text: '#202124', paper: '#FFFFFF' };
const arrow = { length: 7, angle: 0.45 };

/** Gives the place below the text. */
function paintText(context: Context, { lines, font, lineHeight }: TextBlock, x: number, y: number) {
  context.font = font;
  context.fillStyle = colors.text;
  // With the baseline in the middle, half a line centres each line in its row: from y = 100 and a
  // line height of 20, the lines are drawn at 110, 130 and so on.
  lines.forEach((line, index) => context.fillText(line, x, y + (index + 0.5) * lineHeight));
  return y + lines.length * lineHeight;
}

function outline(context: Context, points: readonly Point[]): void {
  context.beginPath();
  // On an empty path the first `lineTo` only sets the starting point. The path stays open, which
  // `fill` tolerates, but a closed border needs `closePath`.
  for (const { x, y } of points) context.lineTo(x, y);
}

function paintEdge(context: Context, { points }: PlacedEdge): void {
  outline(context, points);
  context.stroke();
  // An edge needs at least two points, since its last segment gives the arrow its direction.
  const [before, tip] = points.slice(-2) as [Point, Point];
  const direction = Math.atan2(tip.y - before.y, tip.x - before.x);
  // The back corners lie 7 units from the tip, 0.45 radians to either side. For an edge that runs
  // straight down to (0, 100) they are at about (3, 93.7) and (-3, 93.7).
  const sides = [-arrow.angle, arrow.angle].map((turn) => ({
    x: tip.x - arrow.length * Math.cos(direction + turn),
    y: tip.y - arrow.length * Math.sin(direction + turn),
  }));
  outline(context, [tip, ...sides]);
  context.fillStyle = colors.line;
  context.fill();
}

function paintNode(context: Context, node: PlacedNode): void {
  const { type, centre, width, height, title, content } = node;
  const { x, y } = centre;
  const [left, top] = [x - width / 2, y - height / 2];
  if (type === 'decision') {
    const corners = [
      { x, y: top },
      { x: left + width, y },
      { x, y: top + height },
      { x: left, y },
    ];
    outline(context, corners);
    context.closePath();
  } else {
    context.beginPath();
    context.roundRect(left, top, width, height, type === 'step' ? 2 : 12);
  }
  context.fillStyle = colors.node;
  context.fill();
  context.stroke();
  // Starts half the text height above the centre, so that title and content are centred together.
  const below = paintText(context, title, x, y - textHeight(node) / 2);
  if (content) paintText(context, content, x, below + contentGap);
}

function paintLabel(context: Context, { left, top, width, height, text }: PlacedLabel): void {
  context.fillStyle = colors.paper;
  context.fillRect(left, top, width, height);
  paintText(context, text, left + width / 2, top + 4);
}

/** Paints a chart in black on white, `scale` pixels for each unit of its layout. */
export function paintFlowchart(context: Context, chart: FlowchartLayout, scale: number): void {
  context.fillStyle = colors.paper;
  // Measured in canvas pixels, so this must come before the context is scaled.
  context.fillRect(0, 0, context.canvas.width, context.canvas.height);
  context.scale(scale, scale);
  // After `scale`, the shift counts in layout units: with `left` = -10 and a scale of 3, x = -10
  // lands on pixel 0 and x = 0 on pixel 30.
  context.translate(-chart.left, -chart.top);
  Object.assign(context, { lineWidth: 1, textAlign: 'center', textBaseline: 'middle' });
  context.strokeStyle = colors.line;
  for (const edge of chart.edges) paintEdge(context, edge);
  for (const node of chart.nodes) paintNode(context, node);
  // Labels come last, because their background has to hide the lines beneath them.
  for (const { label } of chart.edges) if (label) paintLabel(context, label);
}
