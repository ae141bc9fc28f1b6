/*
 * Turns a flowchart section into a Word paragraph with a PNG picture. One canvas serves twice: its
 * context first measures text for the layout, then the canvas is resized, painted and encoded. A
 * missing context or a failed encoding rejects the promise.
 */
import { ImageRun, type IParagraphOptions } from 'docx';
import { createCanvas, encodeCanvas } from '#ui/image/pictures.ts';
import type { SummarySection } from '#records/summary/records.ts';
import { paragraph } from '../formats.ts';
import { layOut } from './layOut.ts';
import { paintFlowchart } from './paint.ts';
import { partMaker } from './parts.ts';

const largest = { width: 432, height: 650 };
const sharpness = 3;
/** Points are a third longer than the pixels that pictures are measured in. */
const pixelsPerPoint = 4 / 3;

const cannotDraw = () => new Error('Cannot render the exported flowchart');

/** A flowchart as a paragraph that holds its picture. */
export async function wordFlowchart(
  section: SummarySection<'flowchart'>,
): Promise<IParagraphOptions> {
  // Text measured before its font is ready could get other widths than the text painted later.
  await document.fonts?.ready;
  const canvas = createCanvas(1, 1);
  const context = canvas.getContext('2d');
  if (!context) throw cannotDraw();
  const chart = layOut(section, partMaker(context));
  // Shrinks a large chart but never enlarges a small one. A chart of 864 × 650 gets the scale 0.5,
  // so the canvas has 1296 × 975 pixels and the picture is shown at 576 × 433.
  const scale = Math.min(1, largest.width / chart.width, largest.height / chart.height);
  // Setting the size clears a canvas and resets its context, so it must happen before painting.
  canvas.width = Math.ceil(chart.width * scale * sharpness);
  canvas.height = Math.ceil(chart.height * scale * sharpness);
  paintFlowchart(context, chart, scale * sharpness);
  const picture = await encodeCanvas(canvas, 'image/png');
  if (!picture) throw cannotDraw();

  const description = section.nodes
    .map(({ title, content }) => [title, content].filter(Boolean).join('：'))
    .join('；');
  const image = new ImageRun({
    type: 'png',
    data: await picture.arrayBuffer(),
    transformation: {
      width: chart.width * scale * pixelsPerPoint,
      height: chart.height * scale * pixelsPerPoint,
    },
    altText: { title: section.title, name: section.title, description },
  });
  return paragraph([image], { keepLines: true, spacing: { before: 160, after: 160 } });
}
