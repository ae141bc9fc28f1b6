import { useCallback, useEffect, useEffectEvent, useMemo, useRef } from 'react';
import { buildConfig } from '#base/buildConfig.ts';
import { ExecutiveBriefCard } from '#features/summary/brief/ExecutiveBriefCard.tsx';
import {
  QuotePosterContext,
  type RenameSpeaker,
  SpeakerRenameContext,
} from '#features/summary/card/contexts.ts';
import { SummaryDocumentCard } from '#features/summary/card/SummaryDocumentCard.tsx';
import type { TableOfContentsControl } from '#features/summary/card/SummaryTableOfContents.tsx';
import { SummarySectionEditHost } from '#features/summary/edit/SummarySectionEditHost.tsx';
import { useFrozen } from '#features/summary/edit/useFrozen.ts';
import { SummaryLanguageSwitch } from '#features/summary/SummaryLanguageSwitch.tsx';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import type { SummaryDocument, SummaryTask } from '#models/summary/records.ts';
import { useBusyIds } from '#ui/base/useBusyIds.ts';
import { useLatest } from '#ui/environment/useLatest.ts';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { useMomentStore } from '../../momentStore.ts';
import { SelectionSharePopup } from '../selection/SelectionSharePopup.tsx';
import type { SummaryLanguage } from './useSummaryLanguage.ts';

export interface SummaryDocumentViewProps {
  detail: MomentDetail;
  languages: SummaryLanguage;
  tableOfContentsControl?: TableOfContentsControl;
  summaryEditorOpen: boolean;
  onOpenSummaryEditor: () => void;
  onCloseSummaryEditor: () => void;
  /** Undefined if the user may not share the moment. */
  onShareQuote?: (text: string) => void;
  renameSpeaker?: (speakerId: string) => RenameSpeaker | undefined;
  readOnly: boolean;
}

/** Returns a function that changes the status of a task, and the ids of the tasks that are being saved. */
function useTaskStatus(document: SummaryDocument | undefined) {
  const report = useErrorToast();
  const [busyTaskIds, whileBusy] = useBusyIds<string>();
  const changeTask = useCallback(
    async (sectionId: string, taskId: string, status: SummaryTask['status']) => {
      if (!document) return;
      const { document_id, revision } = document;
      const { updateSummaryTask } = useMomentStore.getState();
      await whileBusy(taskId, () =>
        updateSummaryTask(document_id, sectionId, taskId, status, revision),
      ).catch((failure: unknown) => report(failure));
    },
    [document, report, whileBusy],
  );
  return { changeTask, busyTaskIds };
}

/**
 * Returns a function to call when the summary editor has closed. If the summary has changed, the moment is loaded again,
 * because the service may change other parts of the moment, too.
 */
function useRefreshAfterEditing(momentId: number, isEditing: boolean): (isSaved: boolean) => void {
  const latestIsEditing = useLatest(isEditing);
  const mustRefresh = useRef(false);
  return (isSaved) => {
    mustRefresh.current ||= isSaved;
    if (!mustRefresh.current) return;
    const { refreshMoment } = useMomentStore.getState();
    refreshMoment(momentId, () => {
      // If the user is editing again when the response arrives, load the moment after that.
      mustRefresh.current = latestIsEditing.current;
      return !latestIsEditing.current;
    }).catch(() => {});
  };
}

/** Shows the summary of a moment, with tasks that can be ticked off. */
export function SummaryDocumentView({
  detail: { moment, summary_document, speaker_map_revision },
  languages,
  tableOfContentsControl,
  summaryEditorOpen,
  onOpenSummaryEditor,
  onCloseSummaryEditor,
  onShareQuote,
  renameSpeaker,
  readOnly,
}: SummaryDocumentViewProps) {
  const { showSummary, loadBrief } = useMomentStore.getState();
  const { document, selected, select } = languages;
  const { summary_run_id: runId } = moment;
  const { changeTask, busyTaskIds } = useTaskStatus(document);
  const refreshAfterEditing = useRefreshAfterEditing(moment.id, summaryEditorOpen);

  // The executive brief is loaded again when this value changes, because the summary or the names of its speakers have
  // changed. Wait until the editing has ended, because the summary changes with each autosave.
  const corrected = useFrozen(
    summaryEditorOpen ? 'editing' : undefined,
    `${summary_document?.revision} ${speaker_map_revision}`,
  );
  // A translation is shown without the short introduction (`moment.summary`), which exists only in the original
  // language.
  const isTranslated = document !== undefined && document !== summary_document;
  // Memoized, because a new element would make the whole summary card render again.
  const brief = useMemo(
    () =>
      runId && (
        <ExecutiveBriefCard key={runId} runId={runId} load={loadBrief} corrected={corrected} />
      ),
    [runId, loadBrief, corrected],
  );

  // Close the editor when this view unmounts. Otherwise, the next summary would open in the editor.
  const leaveEditor = useEffectEvent(() => {
    if (summaryEditorOpen) onCloseSummaryEditor();
  });
  useEffect(() => () => leaveEditor(), []);

  return (
    <>
      {languages.languages.length > 0 && (
        <div className="mb-4 flex justify-end">
          <SummaryLanguageSwitch
            languages={languages.languages}
            value={selected}
            onChange={select}
            disabled={summaryEditorOpen}
          />
        </div>
      )}
      <SummarySectionEditHost
        editable={!readOnly}
        open={summaryEditorOpen}
        document={document}
        section={document?.sections.find(({ kind }) => kind === 'full_content')}
        language={document === summary_document ? '' : document?.language}
        onNewer={showSummary}
        onOpen={onOpenSummaryEditor}
        onClose={(isSaved) => {
          onCloseSummaryEditor();
          refreshAfterEditing(isSaved);
        }}
      >
        <SpeakerRenameContext value={renameSpeaker ?? null}>
          <SelectionSharePopup onShare={onShareQuote}>
            <QuotePosterContext value={onShareQuote ?? null}>
              <SummaryDocumentCard
                layout="single"
                animateEntrance={false}
                leadingSection={brief}
                document={document}
                summary={isTranslated ? undefined : moment.summary}
                showTableOfContents
                tableOfContentsControl={tableOfContentsControl}
                appearance="meeting"
                aiNotice={buildConfig.target === 'shell'}
                onTaskStatusChange={readOnly ? undefined : changeTask}
                busyTaskIds={busyTaskIds}
              />
            </QuotePosterContext>
          </SelectionSharePopup>
        </SpeakerRenameContext>
      </SummarySectionEditHost>
    </>
  );
}
