import { ImageRun, type IParagraphOptions } from 'docx';
import { formatList } from '#i18n/formatList.ts';
import type { SummarySection } from '#models/summary/records.ts';
import { printable } from '../printable.ts';
import { titled } from '../sections/wording.ts';
import { paragraph } from './formats.ts';

interface Size {
  width: number;
  height: number;
}

/** A drawn chart, and how large it would be on paper. */
export interface FlowchartPicture {
  png: Uint8Array;
  chart: Size;
}

export type DrawFlowchart = (section: SummarySection<'flowchart'>) => Promise<FlowchartPicture>;

const largest = { width: 432, height: 650 };
/** How many pixels of a picture go into each unit of what is seen. */
export const pictureSharpness = 3;
/** Points are a third longer than the pixels that pictures are measured in. */
const pixelsPerPoint = 4 / 3;

/** A chart is never enlarged, and never larger than a page. */
export const pictureScale = ({ width, height }: Size): number =>
  Math.min(1, largest.width / width, largest.height / height);

/** A flowchart as a paragraph that holds its picture. */
export async function wordFlowchart(
  section: SummarySection<'flowchart'>,
  draw: DrawFlowchart,
): Promise<IParagraphOptions> {
  const { png, chart } = await draw(section);
  const scale = pictureScale(chart) * pixelsPerPoint;
  const description = formatList(section.nodes.map(({ title, content }) => titled(title, content)));
  const title = printable(section.title);
  const image = new ImageRun({
    type: 'png',
    data: png,
    transformation: { width: chart.width * scale, height: chart.height * scale },
    altText: { title, name: title, description: printable(description) },
  });
  return paragraph([image], { keepLines: true, spacing: { before: 160, after: 160 } });
}
