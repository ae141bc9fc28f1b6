import { memo, useContext } from 'react';
import { formatClock } from '#i18n/formatClock.ts';
import type { LiveTranscriptSegment } from '#models/transcripts/liveTranscriptSegment.ts';
import { EvidencePopover } from '../evidence/EvidencePopover.tsx';
import { LiveSegmentEvidenceContext } from './segmentEvidence.ts';

interface LinesProps {
  lines: LiveTranscriptSegment[];
  onJumpToSegment: (segmentId: string) => void;
}

/** Renders again only if one of its own lines changes, and not with each new line of the transcript. */
const Lines = memo(
  ({ lines, onJumpToSegment }: LinesProps) => (
    <EvidencePopover
      sources={lines.map(({ text, speaker = '' }) => ({ text, speaker }))}
      locationLabels={lines.map(({ start_ms }) =>
        start_ms === undefined ? '' : formatClock(start_ms / 1000),
      )}
      onJumpSource={(index) => onJumpToSegment(lines[index]!.segment_id!)}
    />
  ),
  (before, after) =>
    before.onJumpToSegment === after.onJumpToSegment &&
    before.lines.length === after.lines.length &&
    before.lines.every((line, index) => line === after.lines[index]),
);

interface BlockEvidenceProps {
  segmentIds: readonly string[];
  onJumpToSegment: (segmentId: string) => void;
}

/** Shows a button for the evidence of a block. Leaves out lines that aren't in the transcript yet. */
export function BlockEvidence({ segmentIds, onJumpToSegment }: BlockEvidenceProps) {
  const linesById = useContext(LiveSegmentEvidenceContext);
  const lines = [...new Set(segmentIds)].flatMap((id) => {
    const line = linesById.get(id);
    return line?.text.trim() ? [line] : [];
  });
  if (lines.length === 0) return null;
  return <Lines lines={lines} onJumpToSegment={onJumpToSegment} />;
}
