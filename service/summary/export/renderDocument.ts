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
import { paperStyles } from './paperStyles.ts';
import { typeset } from './typst.ts';
import { typstBlocks } from './typstBlocks.ts';
import { layOutForPaper, typstChart } from './typstChart.ts';

type Flowcharts = readonly SummarySection<'flowchart'>[];

const marginMm = 18;

/** Returns the Typst code of a document. Draws each flowchart in place of its Mermaid code in the text. */
function documentCode(markdown: string, flowcharts: Flowcharts, height: string) {
  const drawings = flowcharts
    .filter(({ nodes }) => nodes.length > 0)
    .map((section) => ({ diagram: printable(flowchartMermaid(section)), section }));
  /** Returns the drawing for a Mermaid diagram, but only once, because two flowcharts can be equal. */
  function takeDrawing(diagram: string): string | undefined {
    const index = drawings.findIndex((each) => each.diagram === diagram);
    if (index < 0) return undefined;
    const [{ section }] = drawings.splice(index, 1) as [(typeof drawings)[0]];
    const chart = layOutForPaper(section);
    return `align(center, scale(${pictureScale(chart) * 100}%, reflow: true, ${typstChart(chart)}))`;
  }
  const blocks = typstBlocks(paperMarkdown(markdown), takeDrawing);
  return `#set page(width: 210mm, height: ${height}, margin: ${marginMm}mm)\n${paperStyles}\n#${blocks}`;
}

/** Returns a Markdown text as a PDF file with A4 pages. */
export function renderPdf(markdown: string, flowcharts: Flowcharts): Uint8Array {
  const { compiler, document } = typeset(documentCode(markdown, flowcharts, '297mm'));
  return compiler.pdf(document);
}

/**
 * Replaces references to letters by the outlines of these letters. In a long text, the renderer would need minutes to
 * look up all references.
 */
function inlineLetters(svg: string): string {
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

async function drawPng(code: string, sharpness: number): Promise<Uint8Array> {
  const { compiler, document } = typeset(code);
  const svg = compiler.plainSvg(document);
  const height = Number(/height="([\d.]+)/.exec(svg)![1]);
  if (height > mostPixels)
    throw new HttpError(422, 'EXPORT_TOO_LONG', 'The text is too long for one picture');
  const value = Math.min(sharpness, mostPixels / height);
  const settings = { fitTo: { mode: 'zoom', value }, background: 'white' } as const;
  return (await renderAsync(inlineLetters(svg), settings)).asPng();
}

/** Returns a text as one long picture. Links look like other text, because nobody can open them. */
export const renderPng = (markdown: string, flowcharts: Flowcharts): Promise<Uint8Array> =>
  drawPng(`#show link: it => it.body\n${documentCode(markdown, flowcharts, 'auto')}`, 2);

/** Returns a flowchart as a picture for a Word document. */
export const drawFlowchart: DrawFlowchart = async (section) => {
  const chart = layOutForPaper(section);
  const page = '#set page(width: auto, height: auto, margin: 0pt)';
  const png = await drawPng(
    `${page}\n#${typstChart(chart)}`,
    pictureScale(chart) * pictureSharpness,
  );
  return { png, chart };
};
