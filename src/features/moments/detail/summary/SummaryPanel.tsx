/*
 * Lays out the summary tab from the state of the moment workspace: notices first, then the
 * summary, then what follows from it. It translates the workspace's permissions into callbacks,
 * passing undefined where the user may not act, so the parts below need no checks of their own.
 * What comes after the summary waits until processing has ended.
 */
import { useCallback } from 'react';
import { untilIdle } from '#base/whenIdle.ts';
import { lazyPart } from '#ui/page/lazyPart.tsx';
import { AssistantNextStep } from '../AssistantNextStep.tsx';
import type { MomentWorkspace } from '../useMomentWorkspace.ts';
import { ChangedSinceNotice } from './ChangedSinceNotice.tsx';
import { LiveSummaryNotice } from './LiveSummaryNotice.tsx';
import { MomentSummaryBody } from './MomentSummaryBody.tsx';

/**
 * Waits for an idle moment before the import, so that loading the suggestions doesn't compete with
 * showing the summary.
 */
const MomentSuggestions = lazyPart('moment-suggestions', async () => {
  await untilIdle();
  return (await import('../MomentSuggestions.tsx')).MomentSuggestions;
});

interface SummaryPanelProps {
  workspace: MomentWorkspace;
  /** Generates the summary again. Set if the summary is outdated. */
  onRegenerateOutdated?: () => Promise<void>;
}

/** Shows the summary, with notices above it, and the next steps and suggestions below. */
export function SummaryPanel({ workspace, onRegenerateOutdated }: SummaryPanelProps) {
  const { moment, processing, recordingInProgress, writing, offers, openDialog } = workspace;
  const { jumpToSource } = workspace.jumps;
  // Does nothing if the workspace offers no way to jump to a source.
  const jumpToSegment = useCallback(
    (segment_id: string) => jumpToSource?.([{ kind: 'segment', segment_id }]),
    [jumpToSource],
  );
  const shareQuote = useCallback(
    (quote: string) => openDialog({ kind: 'quote', quote }),
    [openDialog],
  );
  // The empty div carries the ref that detects when the end of the summary has been seen. It is
  // missing during processing, so a placeholder can't count as a summary that was read. While a
  // recording is running, progressShown is false, so the body shows its own placeholder if there
  // is no preview yet.
  return (
    <>
      {recordingInProgress && <LiveSummaryNotice />}
      {onRegenerateOutdated && (
        <ChangedSinceNotice className="mb-5" onRegenerate={onRegenerateOutdated} />
      )}
      <MomentSummaryBody
        progressShown={processing && !recordingInProgress}
        onGenerate={workspace.isOwn ? writing.handleGenerate : undefined}
        onRegenerate={offers.canRegenerate ? writing.handleRegenerate : undefined}
        processing={processing}
        onJumpToSegment={jumpToSegment}
        tableOfContentsControl={workspace.tableOfContentsControl}
        summaryEditorOpen={workspace.summaryEditorOpen}
        onOpenSummaryEditor={() => workspace.setSummaryEditorOpen(true)}
        onCloseSummaryEditor={() => workspace.setSummaryEditorOpen(false)}
        onShareQuote={workspace.isOwn ? shareQuote : undefined}
        renameSpeaker={workspace.speakers.renameSpeaker}
        readOnly={workspace.readOnly}
      />
      {!processing && <div ref={workspace.speakers.summaryEndRef} />}
      {workspace.variant === 'page' && !processing && moment!.status === 'done' && (
        <AssistantNextStep
          moment={{ id: moment!.id, title: workspace.title.displayTitle || moment!.title }}
        />
      )}
      {/* Suggestions load late, so show them at the end, where they don't move the text that the user is reading. */}
      {!processing && (
        <MomentSuggestions
          momentId={moment!.id}
          segments={workspace.detail!.editable_transcript?.segments ?? []}
        />
      )}
    </>
  );
}
