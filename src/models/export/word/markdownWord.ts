/*
 * Turns Markdown into a Word file in three steps: it draws the flowcharts, writes the Markdown as
 * blocks, and packs both into a document with default styles. Pictures and diagrams find each
 * other by their Mermaid code, which must match exactly. Drawing comes first because the block
 * writer takes finished pictures through a synchronous callback.
 */
import { Document, HeadingLevel, type IParagraphOptions, Packer } from 'docx';
import type { SummarySection } from '#models/summary/records.ts';
import { flowchartMermaid } from '../mermaid.ts';
import { paperMarkdown } from '../paperMarkdown.ts';
import { printable } from '../printable.ts';
import { finished } from './block.ts';
import { type CalloutStyle, writeBlocks } from './blocks.ts';
import { bodyRun, bodySpacing, fontsOf, headingFormat, page, spaced } from './formats.ts';
import { writtenParagraph } from './inlineRuns.ts';
import { type DrawFlowchart, wordFlowchart } from './wordFlowchart.ts';

type Flowchart = SummarySection<'flowchart'>;

/**
 * The import runs when a chart is drawn, so exports without flowcharts don't load the canvas code.
 */
const drawInBrowser: DrawFlowchart = async (flowchart) =>
  (await import('./canvasFlowchart.ts')).canvasFlowchart(flowchart);

/** Draws flowcharts, and returns their pictures by Mermaid code. Equal flowcharts share a list of pictures. */
async function drawFlowcharts(flowcharts: readonly Flowchart[], draw: DrawFlowchart) {
  const drawable = flowcharts.filter(({ nodes }) => nodes.length > 0);
  const pictures = new Map<string, IParagraphOptions[]>();
  if (drawable.length === 0) return pictures;
  for (const flowchart of drawable) {
    const diagram = printable(flowchartMermaid(flowchart));
    const same = pictures.get(diagram) ?? [];
    // Pictures are added in the order of the flowcharts, and `shift` later takes them out in the
    // same order.
    pictures.set(diagram, [...same, await wordFlowchart(flowchart, draw)]);
  }
  return pictures;
}

/**
 * The third level and all deeper ones share the smallest heading format.
 */
const styles = {
  title: headingFormat(0),
  heading1: headingFormat(1),
  heading2: headingFormat(2),
  heading3: headingFormat(3),
  heading4: headingFormat(3),
  heading5: headingFormat(3),
  heading6: headingFormat(3),
  listParagraph: { paragraph: { spacing: spaced(0, 80) } },
};

/** Converts Markdown to a Word document, and shows its flowcharts as pictures. */
export async function markdownWord(
  markdown: string,
  flowcharts: readonly Flowchart[] = [],
  calloutStyle: CalloutStyle = 'classic',
  draw: DrawFlowchart = drawInBrowser,
): Promise<Blob> {
  const pictures = await drawFlowcharts(flowcharts, draw);
  const options = {
    calloutStyle,
    // Hands out a picture once. Unknown code and a used-up list both give undefined.
    takePicture: (diagram: string) => pictures.get(diagram)?.shift(),
  };
  const document = {
    run: { ...bodyRun, font: fontsOf(markdown) },
    paragraph: { spacing: bodySpacing },
  };
  const written = paperMarkdown(markdown);
  const [first] = written;
  const { run, paragraph: format } = headingFormat(0);
  // Just a first block of depth 1 becomes the title. The length of this list, 1 or 0, is also the
  // number of blocks to skip below, so the title isn't written twice.
  const title =
    first?.type === 'heading' && first.depth === 1
      ? [writtenParagraph(first, run, format, { heading: HeadingLevel.TITLE })]
      : [];
  const blocks = [...title, ...writeBlocks(written.slice(title.length), options)];
  return Packer.toBlob(
    new Document({
      compatibility: { doNotExpandShiftReturn: true },
      styles: { default: { ...styles, document } },
      sections: [{ properties: { page }, children: finished(blocks) }],
    }),
  );
}
