/*
 * Turns a flowchart section into Typst code in two steps. layOutForPaper fixes the positions,
 * using estimated text widths because no font is at hand to measure with. typstChart then takes
 * that layout, asks for its shapes and writes one Typst place call for each, all in points.
 */
import { type FlowchartLayout, layOut } from '#models/export/flowchart/layOut.ts';
import { type Measure, partMaker, type Point } from '#models/export/flowchart/parts.ts';
import { chartColors, type Shape, shapesOf } from '#models/export/flowchart/shapes.ts';
import type { SummarySection } from '#models/summary/records.ts';
import { quoted } from './typst.ts';

/** Estimates the width of a text. Chinese characters are wider than Latin letters. */
const measure: Measure = (text, { size }) =>
  [...text].reduce((width, letter) => width + (letter < '\u2e80' ? 0.6 : 1) * size, 0);

export const layOutForPaper = (section: SummarySection<'flowchart'>): FlowchartLayout =>
  layOut(section, partMaker(measure));

const line = `stroke: 1pt + rgb("${chartColors.line}")`;

/** Returns a flowchart as Typst code. In a PDF, its texts can be searched and copied. */
export function typstChart(chart: FlowchartLayout): string {
  // A layout may start at any coordinate, so left and top are subtracted. With left 50, a point at
  // x 200 lands at 150pt.
  const at = ({ x, y }: Point) => `${x - chart.left}pt, ${y - chart.top}pt`;
  const corners = (points: readonly Point[]) => points.map((point) => `(${at(point)})`).join(', ');
  function draw(shape: Shape): string {
    switch (shape.kind) {
      case 'line': {
        // The first point only moves the pen, so three points give two lines. An empty list would
        // throw in at.
        const [first, ...others] = shape.points;
        const lines = others.map((point) => `curve.line((${at(point)}))`).join(', ');
        return `place(curve(${line}, curve.move((${at(first!)})), ${lines}))`;
      }
      case 'area': {
        const stroke = shape.hasLine ? line : 'stroke: none';
        return `place(polygon(fill: rgb("${shape.fill}"), ${stroke}, ${corners(shape.points)}))`;
      }
      case 'box': {
        const { width, height, radius } = shape;
        const [x, y] = [shape.at.x - chart.left, shape.at.y - chart.top];
        return `place(dx: ${x}pt, dy: ${y}pt, rect(width: ${width}pt, height: ${height}pt, radius: ${radius}pt, fill: rgb("${chartColors.node}"), ${line}))`;
      }
      case 'text': {
        const { middle, font } = shape;
        const weight = font.bold ? 'bold' : 'regular';
        // Typst centers the text in a box of 300 by 20 around the middle, hence minus 150 and
        // minus 10. No text width is needed here.
        return `place(dx: ${middle.x - chart.left - 150}pt, dy: ${middle.y - chart.top - 10}pt, box(width: 300pt, height: 20pt, align(center + horizon, text(size: ${font.size}pt, weight: "${weight}", ${quoted(shape.text)}))))`;
      }
    }
  }
  return `block(width: ${chart.width}pt, height: ${chart.height}pt, breakable: false, {
${shapesOf(chart).map(draw).join('\n')}})`;
}
