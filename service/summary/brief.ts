import {
  type ExecutiveBriefArtifact,
  ExecutiveBriefArtifactSchema,
} from '#schema/agent/summary/v1/artifact_pb.ts';
import { printable } from '#records/export/printable.ts';
import { nameOfMoment } from '#records/moments/momentTitle.ts';
import type { SummarizeDocument } from '#schema/agent/summary/v1/document_pb.ts';
import type { Run } from '#schema/agent/summary/v1/run_pb.ts';
import { create } from '#schema/runtime.ts';
import { sectionsInBlocks } from './blocks.ts';
import { shortened } from './shortened.ts';

const [width, height] = [1200, 630];
const mostPoints = 4;

const escapes: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;' };
const escapeXml = (text: string): string =>
  printable(text).replaceAll(/[&<>]/g, (letter) => escapes[letter]!);

/** The name of a moment and the first points of its summary on one card. */
function drawCard(name: string, document: SummarizeDocument): string {
  const points = sectionsInBlocks(document.templates)
    .filter(({ kind, depth }) => kind === 'item' && depth === 0)
    .slice(0, mostPoints);
  const rows = points.map(
    ({ text }, index) =>
      `<circle cx="92" cy="${281 + index * 74}" r="6" fill="#7fd6b4"/>
<text x="122" y="${292 + index * 74}" font-size="32">${escapeXml(shortened(text, 56))}</text>`,
  );
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}" font-family="sans-serif" fill="white">
<linearGradient id="ground" x2="1" y2="1"><stop stop-color="#0b5a41"/><stop offset="1" stop-color="#06291f"/></linearGradient>
<rect width="${width}" height="${height}" fill="url(#ground)"/>
<text x="80" y="150" font-size="56" font-weight="700">${escapeXml(shortened(name, 36))}</text>
<rect x="80" y="186" width="96" height="6" rx="3" fill="#7fd6b4"/>
${rows.join('\n')}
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
