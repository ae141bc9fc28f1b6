import {
  type ExecutiveBriefArtifact,
  ExecutiveBriefArtifactSchema,
} from '#schema/agent/summary/v1/artifact_pb.ts';
import { printable } from '#models/export/printable.ts';
import { nameOfMoment } from '#models/moments/momentTitle.ts';
import type { SummarizeDocument } from '#schema/agent/summary/v1/document_pb.ts';
import type { Run } from '#schema/agent/summary/v1/run_pb.ts';
import { create } from '#schema/runtime.ts';
import { sectionsInBlocks } from './blocks.ts';

const [width, height] = [1200, 400];
const mostPoints = 3;

const escapes: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;' };
const escapeXml = (text: string): string =>
  printable(text).replaceAll(/[&<>]/g, (letter) => escapes[letter]!);

/** Chinese, Japanese and Korean letters are twice as wide as others. */
const widthOf = (text: string) => text.length + (text.match(/[\u1100-\uffdc]/g)?.length ?? 0);

/** The text in lines of at most so many letters; of Chinese and Japanese, each letter may begin a line. */
function linesOf(text: string, longest: number, most: number): string[] {
  const lines = [''];
  for (const word of text.match(/[\u3000-\u9fff]|[^\s\u3000-\u9fff]+\s*/g) ?? []) {
    const isFull = widthOf(lines.at(-1)! + word.trimEnd()) > longest && lines.at(-1) !== '';
    if (isFull) lines.push('');
    lines[lines.length - 1] += word;
  }
  if (lines.length <= most) return lines;
  const last = lines[most - 1]!.trimEnd();
  return [...lines.slice(0, most - 1), `${last}…`];
}

/** The name of a moment and the first points of its summary on one card, in greys that suit every theme. */
function drawCard(name: string, document: SummarizeDocument): string {
  const title = linesOf(name, 44, 2);
  const points = sectionsInBlocks(document.templates)
    .filter(({ kind, depth }) => kind === 'item' && depth === 0)
    .slice(0, mostPoints);
  const taken = title.length * 54 + 16 + points.length * 58;
  const start = Math.round((height - taken) / 2) + 44;
  const top = start + title.length * 54 + 16;
  const titleRows = title.map(
    (line, index) =>
      `<text x="64" y="${start + index * 54}" font-size="42" font-weight="700">${escapeXml(line)}</text>`,
  );
  const rows = points.map(
    ({ text }, index) =>
      `<circle cx="72" cy="${top + index * 58 - 9}" r="5" opacity="0.5"/>
<text x="96" y="${top + index * 58}" font-size="28">${escapeXml(linesOf(text, 74, 1)[0]!)}</text>`,
  );
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}" font-family="sans-serif">
<style>svg{fill:#262626}.ground{fill:#f5f5f4}@media (prefers-color-scheme:dark){svg{fill:#ececec}.ground{fill:#2b2b2a}}</style>
<rect class="ground" width="${width}" height="${height}"/>
${[...titleRows, ...rows].join('\n')}
</svg>`;
}

/** A summary as one picture. */
export const executiveBrief = (
  { documentRevision, speakerMapRevision }: Run,
  document: SummarizeDocument,
  momentTitle = '',
): ExecutiveBriefArtifact => {
  const name = nameOfMoment(momentTitle, document.title);
  const value = new TextEncoder().encode(drawCard(name, document));
  return create(ExecutiveBriefArtifactSchema, {
    image: { contentType: 'image/svg+xml', location: { case: 'inlineContent', value } },
    width,
    height,
    altText: name,
    sourceDocumentRevision: documentRevision,
    speakerMapRevision,
  });
};
