/*
 * Puts one causal sample above its transcript lines, and moves to a line when its evidence is
 * chosen. The live branch hands over a segment id, which `jump` takes directly; the final branch
 * hands over anchors, which `jumpToAnchor` first turns into an id. Both end in the state of
 * `useEvidenceLines`, which the paragraphs below share.
 */
import { SummaryDocumentCard } from '#features/summary/card/SummaryDocumentCard.tsx';
import { SourceJumpProvider } from '#features/summary/evidence/SourceJumpProvider.tsx';
import { LiveSummaryBlocks } from '#features/summary/liveView/LiveSummaryBlocks.tsx';
import { LiveSegmentEvidenceContext } from '#features/summary/liveView/segmentEvidence.ts';
import type { TranscriptAnchor } from '#ui/textAnchors/transcriptAnchor.ts';
import { EvidenceParagraphs, useEvidenceLines } from './EvidenceParagraphs.tsx';
import { causalBlock, causalDocument, causalLines } from './samples/evidence.ts';

/**
 * Kept outside the component, so the context value stays the same object between renders.
 */
const evidence = { get: (id: string) => causalLines.find((line) => line.id === id) };
const blocks = [causalBlock];

/** Shows causes with their evidence, in a live summary or in a final summary. */
export function CausalEvidenceDemo({ isLive }: { isLive: boolean }) {
  const { jump, ...lines } = useEvidenceLines();

  // The order of the transcript decides, not that of the anchors: anchors to the third and the
  // first line lead to the first. Without a match nothing moves.
  function jumpToAnchor(anchors: readonly TranscriptAnchor[]): void {
    const line = causalLines.find(({ id }) =>
      anchors.some((anchor) => anchor.kind === 'segment' && anchor.segment_id === id),
    );
    if (line) jump(line.id);
  }
  return (
    <section className="grid grid-cols-1 gap-3">
      <h2 lang="zh-CN" className="sr-only">
        因果分析示例
      </h2>
      {isLive ? (
        <LiveSegmentEvidenceContext value={evidence}>
          <LiveSummaryBlocks
            blocks={blocks}
            markdown={causalBlock.markdown}
            onJumpToSegment={jump}
          />
        </LiveSegmentEvidenceContext>
      ) : (
        <SourceJumpProvider jump={jumpToAnchor}>
          <SummaryDocumentCard document={causalDocument} layout="single" animateEntrance={false} />
        </SourceJumpProvider>
      )}
      <EvidenceParagraphs {...lines} label="示例原文" lines={causalLines}>
        {({ text }) => text}
      </EvidenceParagraphs>
    </section>
  );
}
