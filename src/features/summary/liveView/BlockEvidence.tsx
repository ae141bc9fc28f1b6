import { memo, useContext } from 'react';
import type { LiveTranscriptSegment } from '#records/transcripts/liveTranscriptSegment.ts';
import { EvidencePopover } from '../evidence/EvidencePopover.tsx';
import { formatClock } from '#texts/formatClock.ts';
import { LiveSegmentEvidenceContext } from './segmentEvidence.ts';

interface LinesProps {
  lines: LiveTranscriptSegment[];
  onJumpToSegment: (segmentId: string) => void;
}

/** Drawn again only when one of its own lines changes, not with every line that is spoken. */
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

/** The lines of the transcript that a block rests on, as far as they are there. */
export function BlockEvidence({ segmentIds, onJumpToSegment }: BlockEvidenceProps) {
  const known = useContext(LiveSegmentEvidenceContext);
  const lines = [...new Set(segmentIds)].flatMap((id) => {
    const line = known.get(id);
    return line?.text.trim() ? [line] : [];
  });
  if (lines.length === 0) return null;
  return <Lines lines={lines} onJumpToSegment={onJumpToSegment} />;
}
