/*
 * Lays out a flowchart, paints it on a canvas and returns the PNG with the chart it came from. One
 * context serves two passes: it first measures texts for the layout while the canvas is a single
 * pixel, then paints the shapes once the canvas has its final size. Both passes build their fonts
 * with the same function, so the measured widths fit the painted texts. A missing context and a
 * failed encoding end in the same error.
 */
import { pictureFonts } from '#i18n/hanFonts.ts';
import type { SummarySection } from '#models/summary/records.ts';
import { createCanvas, encodeCanvas } from '#ui/image/pictures.ts';
import { layOut } from '../flowchart/layOut.ts';
import { type Font, partMaker, type Point } from '../flowchart/parts.ts';
import { chartColors, type Shape, shapesOf } from '../flowchart/shapes.ts';
import { flowchartMermaid } from '../mermaid.ts';
import { type FlowchartPicture, pictureSharpness, pictureScale } from './wordFlowchart.ts';

type Context = CanvasRenderingContext2D;

/** Returns a font in CSS syntax. */
type CssFont = (font: Font) => string;

/**
 * On an empty path, `lineTo` just sets the starting point, so no `moveTo` is needed. The path
 * stays open, and the caller decides whether to close, fill or stroke it.
 */
function outline(context: Context, points: readonly Point[]): void {
  context.beginPath();
  for (const { x, y } of points) context.lineTo(x, y);
}

function paint(context: Context, shape: Shape, cssFont: CssFont): void {
  switch (shape.kind) {
    case 'line':
      outline(context, shape.points);
      context.stroke();
      return;
    case 'area':
      outline(context, shape.points);
      context.closePath();
      context.fillStyle = shape.fill;
      context.fill();
      if (shape.hasLine) context.stroke();
      return;
    case 'box':
      context.beginPath();
      context.roundRect(shape.at.x, shape.at.y, shape.width, shape.height, shape.radius);
      context.fillStyle = chartColors.node;
      context.fill();
      context.stroke();
      return;
    case 'text':
      context.font = cssFont(shape.font);
      context.fillStyle = chartColors.text;
      context.fillText(shape.text, shape.middle.x, shape.middle.y);
  }
}

const cannotDraw = () => new Error('Cannot render the exported flowchart');

export async function canvasFlowchart(
  section: SummarySection<'flowchart'>,
): Promise<FlowchartPicture> {
  // Texts measured before the fonts have loaded could get the widths of a fallback font.
  await document.fonts?.ready;
  const canvas = createCanvas(1, 1);
  const context = canvas.getContext('2d');
  if (!context) throw cannotDraw();
  const families = pictureFonts(flowchartMermaid(section));
  const cssFont: CssFont = ({ size, bold }) => `${bold ? 'bold' : 'normal'} ${size}px ${families}`;
  const chart = layOut(
    section,
    partMaker((text, font) => {
      context.font = cssFont(font);
      return context.measureText(text).width;
    }),
  );
  // Pixels for each unit of the chart. A chart of 864 × 600 is halved to fit the page, which gives
  // 0.5 * 3 = 1.5 and a canvas of 1296 × 900.
  const pixels = pictureScale(chart) * pictureSharpness;
  // Setting the size resets the context, so colors, line width and transformation must be set
  // afterwards.
  canvas.width = Math.ceil(chart.width * pixels);
  canvas.height = Math.ceil(chart.height * pixels);
  context.fillStyle = chartColors.paper;
  context.fillRect(0, 0, canvas.width, canvas.height);
  context.scale(pixels, pixels);
  // Runs after `scale`, so the offset counts in units of the chart, and its top left corner lands
  // on the corner of the canvas.
  context.translate(-chart.left, -chart.top);
  Object.assign(context, { lineWidth: 1, textAlign: 'center', textBaseline: 'middle' });
  context.strokeStyle = chartColors.line;
  for (const shape of shapesOf(chart)) paint(context, shape, cssFont);
  const picture = await encodeCanvas(canvas, 'image/png');
  if (!picture) throw cannotDraw();
  return { png: new Uint8Array(await picture.arrayBuffer()), chart };
}
