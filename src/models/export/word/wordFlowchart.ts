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

/** The picture of a flowchart, and the size of the chart in points. */
export interface FlowchartPicture {
  png: Uint8Array;
  chart: Size;
}

export type DrawFlowchart = (section: SummarySection<'flowchart'>) => Promise<FlowchartPicture>;

const largest = { width: 432, height: 650 };
/** The number of pixels for each point on paper, so that the picture is sharp. */
export const pictureSharpness = 3;
/** Word points are converted to pixels, because `ImageRun` expects pixels. */
const pixelsPerPoint = 4 / 3;

/** Returns the factor that makes a chart fit the page. Small charts are not enlarged. */
export const pictureScale = ({ width, height }: Size): number =>
  Math.min(1, largest.width / width, largest.height / height);

/** Returns a paragraph with the picture of a flowchart. */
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
