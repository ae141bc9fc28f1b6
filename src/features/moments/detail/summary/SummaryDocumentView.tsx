import { type RefObject, useCallback, useEffect, useEffectEvent, useMemo, useState } from 'react';
import { ExecutiveBriefCard } from '#features/summary/brief/ExecutiveBriefCard.tsx';
import {
  QuotePosterContext,
  type RenameSpeaker,
  SpeakerRenameContext,
} from '#features/summary/card/contexts.ts';
import { SummaryDocumentCard } from '#features/summary/card/SummaryDocumentCard.tsx';
import type { TableOfContentsControl } from '#features/summary/card/SummaryTableOfContents.tsx';
import { SummarySectionEditHost } from '#features/summary/edit/SummarySectionEditHost.tsx';
import type { SummaryDocument, SummaryTask } from '#models/summary/records.ts';
import { SummaryLanguageSwitch } from '#features/summary/SummaryLanguageSwitch.tsx';
import { buildConfig } from '#base/buildConfig.ts';
import { isDocumentHeld } from '#ui/saving/documentTurns.ts';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import { useMomentStore } from '../../momentStore.ts';
import { SelectionSharePopup } from '../selection/SelectionSharePopup.tsx';
import type { SummaryLanguage } from './useSummaryLanguage.ts';

export interface SummaryDocumentViewProps {
  detail: MomentDetail;
  languages: SummaryLanguage;
  /** Receives the newest version of the summary that the editor has loaded, including edits by other people. */
  newerSummaryRef: RefObject<SummaryDocument | undefined>;
  tableOfContentsControl?: TableOfContentsControl;
  summaryEditorOpen: boolean;
  onOpenSummaryEditor: () => void;
  onCloseSummaryEditor: () => void;
  /** Undefined if the user may not share the moment. */
  onShareQuote?: (text: string) => void;
  renameSpeaker?: (speakerId: string) => RenameSpeaker | undefined;
  readOnly: boolean;
}

/** Shows the summary of a moment, with tasks that can be ticked off. */
export function SummaryDocumentView({
  detail: { moment, summary_document, speaker_map_revision },
  languages,
  newerSummaryRef,
  tableOfContentsControl,
  summaryEditorOpen,
  onOpenSummaryEditor,
  onCloseSummaryEditor,
  onShareQuote,
  renameSpeaker,
  readOnly,
}: SummaryDocumentViewProps) {
  const report = useErrorToast();
  const { updateSummaryTask, showSummary, refreshMoment, loadBrief } = useMomentStore.getState();
  const [busyTaskIds, setBusyTaskIds] = useState<readonly string[]>([]);
  const { document, selected, select } = languages;
  const { summary_run_id: runId } = moment;

  const changeTask = useCallback(
    async (sectionId: string, taskId: string, status: SummaryTask['status']) => {
      if (!document) return;
      const { document_id, revision } = document;
      setBusyTaskIds((ids) => [...ids, taskId]);
      try {
        await updateSummaryTask(document_id, sectionId, taskId, status, revision);
      } catch (failure) {
        report(failure);
      } finally {
        setBusyTaskIds((ids) => ids.filter((id) => id !== taskId));
      }
    },
    [document, updateSummaryTask, report],
  );
  // The executive brief is loaded again when this value changes, because the summary or the names of its speakers have
  // changed.
  const corrected = `${summary_document?.revision} ${speaker_map_revision}`;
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

  const noteNewer = useCallback(
    (known: SummaryDocument) => {
      newerSummaryRef.current = known;
      // The last text may be saved long after its editor has closed, if there was no network.
      if (!isDocumentHeld(known.document_id)) showSummary(known);
    },
    [newerSummaryRef, showSummary],
  );
  async function closeEditor(saved: boolean) {
    if (saved) await refreshMoment(moment.id).catch(report);
    if (newerSummaryRef.current) showSummary(newerSummaryRef.current);
    onCloseSummaryEditor();
  }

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
        onNewer={noteNewer}
        onOpen={onOpenSummaryEditor}
        onClose={closeEditor}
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
