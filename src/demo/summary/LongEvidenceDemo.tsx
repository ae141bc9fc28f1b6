/*
 * Links one live summary point to a long transcript, of which the list below shows only the first
 * line of each text. The blocks find the full segment through the evidence context, and a jump
 * highlights its line in the list.
 */
import { LiveSummaryBlocks } from '#features/summary/liveView/LiveSummaryBlocks.tsx';
import { LiveSegmentEvidenceContext } from '#features/summary/liveView/segmentEvidence.ts';
import { twoDigits } from '#i18n/twoDigits.ts';
import { EvidenceParagraphs, useEvidenceLines } from './EvidenceParagraphs.tsx';
import { longEvidence, longEvidencePoint } from './samples/evidence.ts';

const evidence = { get: (id: string) => longEvidence.find((line) => line.id === id) };
const points = [longEvidencePoint];

/** Formats a time as minutes and seconds, each with at least two digits. */
const timeLabel = (milliseconds = 0) => {
  // A start of 125000 ms gives 125 seconds and so 02:05. Minutes don't roll over into hours:
  // 3725000 ms gives 62:05. A missing start counts as 0 and gives 00:00.
  const seconds = milliseconds / 1000;
  return `${twoDigits(Math.floor(seconds / 60))}:${twoDigits(seconds % 60)}`;
};

/** Shows a point of a summary whose evidence is a very long speech. */
export function LongEvidenceDemo() {
  const { jump, ...lines } = useEvidenceLines();
  return (
    <section lang="zh-CN" className="grid grid-cols-1 gap-3">
      <h2 className="font-semibold">原文依据 · 长文与定位</h2>
      <LiveSegmentEvidenceContext value={evidence}>
        <LiveSummaryBlocks
          blocks={points}
          markdown={longEvidencePoint.markdown}
          onJumpToSegment={jump}
        />
      </LiveSegmentEvidenceContext>
      <EvidenceParagraphs {...lines} label="原文" lines={longEvidence}>
        {({ start_ms, text }) => `· ${timeLabel(start_ms)} · ${text.split('\n')[0]}`}
      </EvidenceParagraphs>
    </section>
  );
}
