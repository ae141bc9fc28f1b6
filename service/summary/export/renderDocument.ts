import { renderAsync } from '@resvg/resvg-js';
import { flowchartMermaid } from '#models/export/mermaid.ts';
import { paperMarkdown } from '#models/export/paperMarkdown.ts';
import { printable } from '#models/export/printable.ts';
import {
  type DrawFlowchart,
  pictureScale,
  pictureSharpness,
} from '#models/export/word/wordFlowchart.ts';
import type { SummarySection } from '#models/summary/records.ts';
import { HttpError } from '../../core/httpError.ts';
import { typeset } from './typst.ts';
import { typstBlocks } from './typstBlocks.ts';
import { layOutForPaper, typstChart } from './typstChart.ts';

/** Styles of the document, as Typst code. The sizes are those of the Word document. */
const looks = `
#set par(leading: 0.75em, spacing: 1.1em)
#set list(indent: 0.3em, spacing: 0.8em)
#set enum(indent: 0.3em, spacing: 0.8em)
#show heading: set block(above: 1.6em, below: 0.9em, sticky: true)
#show heading.where(level: 1): set text(size: 20pt)
#show heading.where(level: 2): set text(size: 15pt)
#show heading.where(level: 3): set text(size: 12.5pt)
#show heading: set text(fill: black)
#show link: set text(fill: rgb("#0969DA"))
// A word that is longer than its line goes on in the next one, as in Word.
#let broken(letters, body) = {
  show regex("[\\p{Latin}\\p{Greek}\\p{Cyrillic}!-~]{" + str(letters) + ",}"): word => word.text.clusters().join(h(0.001pt))
  body
}
#show: broken.with(60)
#let rule = 0.5pt + rgb("#D9D9D9")
#let named(name) = highlight(fill: rgb("#F0F1F3"), extent: 1.5pt, radius: 2pt, name)
#let listing(code) = block(width: 100%, fill: rgb("#F7F8F9"), inset: 9pt, radius: 3pt, raw(code))
#let lead(body) = block(above: 1.2em, below: 0.7em, sticky: true, par(body))
#let quoted(body) = context {
  let side = if text.dir == rtl { "right" } else { "left" }
  block(inset: ((side): 12pt), stroke: ((side): 1.5pt + rgb("#D9D9D9")), body)
}
#let callout(label, color, body) = block(width: 100%, inset: (x: 12pt, y: 9pt), stroke: (left: 2.25pt + color, rest: rule), {
  text(fill: color, strong(label))
  parbreak()
  body
})
#let task(done, body) = grid(columns: (1.5em, 1fr), box(width: 0.8em, height: 0.8em, radius: 1.5pt, stroke: 0.7pt + rgb("#568478"), fill: if done { rgb("#568478") }, if done { place(curve(stroke: 1pt + white, curve.move((0.17em, 0.42em)), curve.line((0.34em, 0.6em)), curve.line((0.64em, 0.22em)))) }), body)
#let sheet(columns, align, ..cells) = {
  show table.cell.where(y: 0): strong
  table(columns: columns, align: (x, y) => align.at(x), inset: 6pt, stroke: rule, fill: (x, y) => if y == 0 { rgb("#EAF1F7") }, ..cells)
}
`;

const margin = 18;

function code(
  markdown: string,
  flowcharts: readonly SummarySection<'flowchart'>[],
  height: string,
) {
  const drawings = flowcharts
    .filter(({ nodes }) => nodes.length > 0)
    .map((section) => ({ diagram: printable(flowchartMermaid(section)), section }));
  function take(diagram: string): string | undefined {
    const index = drawings.findIndex((each) => each.diagram === diagram);
    if (index < 0) return undefined;
    const [{ section }] = drawings.splice(index, 1) as [(typeof drawings)[0]];
    const chart = layOutForPaper(section);
    return `align(center, scale(${pictureScale(chart) * 100}%, reflow: true, ${typstChart(chart)}))`;
  }
  const blocks = typstBlocks(paperMarkdown(markdown), take);
  return `#set page(width: 210mm, height: ${height}, margin: ${margin}mm)\n${looks}\n#${blocks}`;
}

type Written = [markdown: string, flowcharts: readonly SummarySection<'flowchart'>[]];

/** Returns a Markdown text as a PDF file with A4 pages. */
export function renderPdf(...[markdown, flowcharts]: Written): Uint8Array {
  const { compiler, document } = typeset(code(markdown, flowcharts, '297mm'));
  return compiler.pdf(document);
}

/**
 * Replaces references to letters by the outlines of these letters. In a long text, the renderer would need minutes to
 * look up all references.
 */
function withLetters(svg: string): string {
  const outlines = /<symbol id="(\w+)"[^>]*>\s*<path d="([^"]*)"/g;
  const letters = new Map([...svg.matchAll(outlines)].map(([, id, outline]) => [id, outline]));
  return svg.replace(
    /<use xlink:href="#(\w+)" x="([^"]*)" y="([^"]*)"([^>]*)\/>/g,
    (reference, id: string, x: string, y: string, look: string) =>
      letters.has(id)
        ? `<path d="${letters.get(id)}" transform="translate(${x} ${y})"${look}/>`
        : reference,
  );
}

/** Maximum height of a picture. Many programs refuse to show larger pictures. */
const mostPixels = 60_000;

async function picture(source: string, sharpness: number): Promise<Uint8Array> {
  const { compiler, document } = typeset(source);
  const svg = compiler.plainSvg(document);
  const height = Number(/height="([\d.]+)/.exec(svg)![1]);
  if (height > mostPixels)
    throw new HttpError(422, 'EXPORT_TOO_LONG', 'The text is too long for one picture');
  const value = Math.min(sharpness, mostPixels / height);
  const settings = { fitTo: { mode: 'zoom', value }, background: 'white' } as const;
  return (await renderAsync(withLetters(svg), settings)).asPng();
}

/** Returns a text as one long picture. Links look like other text, because nobody can open them. */
export const renderPng = (...[markdown, flowcharts]: Written): Promise<Uint8Array> =>
  picture(`#show link: it => it.body\n${code(markdown, flowcharts, 'auto')}`, 2);

/** Returns a flowchart as a picture for a Word document. */
export const drawFlowchart: DrawFlowchart = async (section) => {
  const chart = layOutForPaper(section);
  const page = '#set page(width: auto, height: auto, margin: 0pt)';
  const png = await picture(
    `${page}\n#${typstChart(chart)}`,
    pictureScale(chart) * pictureSharpness,
  );
  return { png, chart };
};
