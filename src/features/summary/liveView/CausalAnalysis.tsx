/*
 * Converts a live causal analysis into a `ContentGroup` and shows it as a fishbone. The sources
 * are completed with lines from the live transcript, which come from a context. Jumps to a source
 * also go through a context: one that the page provides stays in force, otherwise
 * `onJumpToSegment` is wrapped in a provider.
 */
import { useContext } from 'react';
import type { LiveSummaryCausalSource } from '#models/liveSummary/model.ts';
import type { SpeakerMentionIdentity } from '#models/speakers/speakerMentions.ts';
import type { ContentGroup, EvidenceSource } from '#models/summary/records.ts';
import { type JumpToSource, SourceJumpContext } from '../evidence/sourceJump.ts';
import { SourceJumpProvider } from '../evidence/SourceJumpProvider.tsx';
import { FishboneContentGroup } from '../tree/FishboneContentGroup.tsx';
import { LiveSegmentEvidenceContext, type SegmentEvidence } from './segmentEvidence.ts';
import type { LiveSummaryCausalAnalysis } from './structuredContent.ts';

/** Returns a source with the speaker and text from the live transcript. */
function withLine(source: LiveSummaryCausalSource, lines: SegmentEvidence): EvidenceSource {
  // The transcript takes precedence for the speaker, the source for the text. A source with the
  // text " " and a line "Yes" gives "Yes". If the line is missing, the source keeps its own
  // values, or gets empty strings.
  const line = lines.get(source.locator.segment_id);
  return {
    ...source,
    speaker: line?.speaker || source.speaker || '',
    text: source.text.trim() ? source.text : (line?.text ?? ''),
  };
}

interface CausalAnalysisProps {
  analysis: LiveSummaryCausalAnalysis;
  annotationAt: (pointer: string) => SpeakerMentionIdentity | undefined;
  onJumpToSegment?: (segmentId: string) => void;
}

/** Shows the possible causes of a problem that was discussed. */
export function CausalAnalysis({ analysis, annotationAt, onJumpToSegment }: CausalAnalysisProps) {
  const lines = useContext(LiveSegmentEvidenceContext);
  const pageJump = useContext(SourceJumpContext);
  // Gives undefined if the text at the pointer has no annotation. Branches count from 0, so
  // `/branches/2/text` is the third.
  const speakerText = (field: string, pointer: string) => {
    const annotation = annotationAt(pointer);
    return annotation && { [field]: annotation };
  };
  // A final summary contains such an analysis as a group, so the same component can show it.
  const group: ContentGroup = {
    title: analysis.title,
    presentation: 'causal_analysis',
    speaker_text: speakerText('title', '/title'),
    items: analysis.branches.map(({ text, status, sources }, branch) => ({
      text,
      kind: 'normal',
      causal_status: status,
      sources: sources.map((source) => withLine(source, lines)),
      speaker_text: speakerText('text', `/branches/${branch}/text`),
    })),
  };
  const causes = <FishboneContentGroup group={group} />;
  if (pageJump || !onJumpToSegment) return causes;

  const jump: JumpToSource = (anchors) => {
    // Ignores anchors that aren't segments and jumps to the first segment with a line in the
    // transcript. If only the second of two ids is there, the second is used; if none is, nothing
    // happens.
    const ids = anchors.flatMap((each) => (each.kind === 'segment' ? [each.segment_id] : []));
    const availableId = ids.find((id) => lines.get(id));
    if (availableId) onJumpToSegment(availableId);
  };
  return <SourceJumpProvider jump={jump}>{causes}</SourceJumpProvider>;
}
