import { LiveSummaryBlocks } from '#features/summary/liveView/LiveSummaryBlocks.tsx';
import { LiveSegmentEvidenceContext } from '#features/summary/liveView/segmentEvidence.ts';
import { twoDigits } from '#i18n/twoDigits.ts';
import { EvidenceParagraphs, useEvidenceLines } from './EvidenceParagraphs.tsx';
import { longEvidence, longEvidencePoint } from './samples/evidence.ts';

const evidence = { get: (id: string) => longEvidence.find((line) => line.id === id) };
const points = [longEvidencePoint];

/** Always with two digits for the minutes. */
const timeLabel = (milliseconds = 0) => {
  const seconds = milliseconds / 1000;
  return `${twoDigits(Math.floor(seconds / 60))}:${twoDigits(seconds % 60)}`;
};

/** A point that rests on a long speech, and the way there. */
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
