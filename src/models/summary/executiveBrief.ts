import { baseMimeType } from '#base/baseMimeType.ts';
import { isSecureAddress } from '#base/secureAddress.ts';
import type {
  ArtifactContent,
  ExecutiveBriefArtifact,
} from '#schema/agent/summary/v1/artifact_pb.ts';
import type { GetRunBundleResponse } from '#schema/agent/summary/v1/run_bundle_pb.ts';
import { timestampToIso } from '#transport/calls/replyChecks.ts';

const contentTypes = ['image/svg+xml', 'image/png', 'image/jpeg', 'image/webp'];
const longestSide = 8192;

/** A single picture that shows the main points of a summary. */
export interface ExecutiveBrief {
  image: { download_url: string; expires_at: string } | { inline_content: Uint8Array };
  content_type: string;
  width: number;
  height: number;
  alt_text: string;
  /** The revisions of the summary and of the speaker map that the picture shows, as decimal numbers. */
  source_document_revision: string;
  speaker_map_revision: string;
}

function mapDownload(address: string, expiresAt: ArtifactContent['expiresAt']) {
  const expires_at = timestampToIso(expiresAt);
  const url = isSecureAddress(address) ? new URL(address) : undefined;
  // Don't compare `expires_at` with the clock of this device, which may be wrong.
  if (!expires_at || !url || url.username || url.password)
    throw new Error('Invalid or expired executive brief URL');
  return { download_url: url.href, expires_at };
}

function mapImage({ location, expiresAt }: ArtifactContent): ExecutiveBrief['image'] {
  if (location.case === 'downloadUrl') return mapDownload(location.value, expiresAt);
  if (location.case === 'inlineContent' && location.value.length > 0)
    return { inline_content: location.value };
  throw new Error('Missing executive brief image location');
}

/** Throws if the picture can't be shown. */
export function mapExecutiveBrief(brief: ExecutiveBriefArtifact): ExecutiveBrief {
  const { image, width, height, sourceDocumentRevision } = brief;
  const content_type = baseMimeType(image?.contentType ?? '');
  const isSized = [width, height].every((side) => side > 0 && side <= longestSide);
  if (!image || sourceDocumentRevision <= 0n || !contentTypes.includes(content_type) || !isSized)
    throw new Error('Invalid executive brief image');
  return {
    image: mapImage(image),
    content_type,
    width,
    height,
    alt_text: brief.altText,
    source_document_revision: String(sourceDocumentRevision),
    speaker_map_revision: String(brief.speakerMapRevision),
  };
}

/**
 * Returns undefined if the run has no picture, or if its summary or speakers have changed since the picture was made.
 */
export function executiveBriefFromRunBundle(
  { run, artifacts }: GetRunBundleResponse,
  runId: string,
): ExecutiveBrief | undefined {
  if (run?.runId !== runId) throw new Error('Invalid executive brief run');
  const [artifact] = artifacts.flatMap(({ payload, runId: madeBy }) =>
    payload.case === 'executiveBrief' ? [{ madeBy, brief: payload.value }] : [],
  );
  if (!artifact) return undefined;
  const { madeBy, brief } = artifact;
  if (madeBy !== runId) throw new Error('Invalid executive brief artifact run');
  const isCurrent =
    brief.sourceDocumentRevision === run.documentRevision &&
    brief.speakerMapRevision === run.speakerMapRevision;
  return isCurrent ? mapExecutiveBrief(brief) : undefined;
}
