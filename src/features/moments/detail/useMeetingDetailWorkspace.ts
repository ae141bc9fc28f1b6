/*
 * Combines the store, the URL and the smaller hooks of the moment page into one object from which
 * its parts render. The moment is loaded by id, and its detail then decides the linked segment,
 * which sets the start position of the player. Tab, editing mode and processing state together
 * decide which actions are offered. The root ref is shared by the tab, playback and jump hooks,
 * which all work on the same DOM subtree.
 */
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { useEffect, useMemo, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { isId } from '#base/isId.ts';
import { useAssistantCapabilities } from '#features/account/assistant/assistantCapabilities.ts';
import { isCapturing } from '#features/recorder/recorderActivity.ts';
import { useRecorderStore } from '#features/recorder/recorderStore.ts';
import { editableSummarySections } from '#features/summary/edit/editableSummarySections.ts';
import { useSoftKeyboardOpen } from '#ui/environment/softKeyboard.ts';
import { isTextSourcedDetail } from '#records/moments/textSource.ts';
import { useMomentStore } from '../momentStore.ts';
import type { EditingResult } from '#ui/saving/useEnding.ts';
import { revealTranscriptAnchor } from '#ui/textAnchors/transcriptPanels.ts';
import { firstShownSegment } from '../transcript/edit/firstShownSegment.ts';
import type { TranscriptEditMode } from '../transcript/TranscriptTabBody.tsx';
import {
  hasSummaryContent,
  hasTranscriptContent,
  linesAwaited,
  readableTranscript,
  speakerTranscriptOf,
  transcriptSegmentForQuote,
} from './rules/content.ts';
import { canEditMomentTranscript, canRegenerateMomentSummary } from './rules/summaryActions.ts';
import { useDetailAddress } from './useDetailAddress.ts';
import { useDetailExports } from './header/useDetailExports.ts';
import { useDetailJumps } from './useDetailJumps.ts';
import { useDetailPlayback } from './useDetailPlayback.ts';
import { useDetailReview } from './speakers/useDetailReview.ts';
import { useDetailTab } from './useDetailTab.ts';
import { useDetailTitle } from './header/useDetailTitle.ts';
import { useMobileActions } from './header/useMobileActions.ts';
import { useSummaryCapabilities } from './summary/useSummaryCapabilities.ts';
import { useSummaryWriting } from './summary/useSummaryWriting.ts';
import { type MeetingDetailProps, useTableOfContents } from './summary/useTableOfContents.ts';
import { usePrintedText } from './usePrintedText.ts';

/**
 * One constant array keeps the same identity between renders. A new `[]` each time would make the
 * `linked` memo below run again on every render while there is no transcript.
 */
const noSegments: [] = [];

/** Everything that the parts of the page of a moment know and can do. */
export function useMeetingDetailWorkspace(props: MeetingDetailProps) {
  const { meetingId, variant } = props;
  const detailRootRef = useRef<HTMLDivElement>(null);
  const summaryImageRef = useRef<HTMLDivElement>(null);
  const transcriptImageRef = useRef<HTMLDivElement>(null);
  // Read once without subscribing, because only actions are taken here. State that must trigger a
  // render is selected with the hook below.
  const { loadMoment, cancelMomentLoad, refreshMoment, updateMoment } = useMomentStore.getState();
  useEffect(() => {
    if (!isId(meetingId)) return undefined;
    void loadMoment(meetingId);
    // Runs when the id changes or the page closes, so a load for the previous moment is cancelled
    // before the next one starts.
    return cancelMomentLoad;
  }, [meetingId, loadMoment, cancelMomentLoad]);

  // The store may still hold the moment opened before. Comparing the ids gives undefined until the
  // requested one is there, so the page doesn't show another moment's content under this id.
  const detail = useMomentStore(({ currentDetail }) =>
    currentDetail?.moment.id === meetingId ? currentDetail : undefined,
  );
  const detailLoading = useMomentStore(({ opening }) => opening.loading);
  // The presence of the key counts, not its value. `progress` can therefore be undefined while
  // `processing` is true.
  const processing = useMomentStore(({ summaryJobs }) => meetingId in summaryJobs);
  const progress = useMomentStore(({ summaryJobs }) => summaryJobs[meetingId]);
  const recordingInProgress = useRecorderStore(
    (recorder) => recorder.activeMomentId === meetingId && isCapturing(recorder),
  );
  const report = useErrorToast();
  const capabilities = useSummaryCapabilities();
  const assistant = useAssistantCapabilities();
  const keyboardOpen = useSoftKeyboardOpen();
  const moment = detail?.moment;

  const address = useDetailAddress();
  const { tab, setTab, pressTab } = useDetailTab({
    detail,
    processing,
    opensTranscript: address.opensTranscript,
    rootRef: detailRootRef,
  });
  const [summaryEditorOpen, setSummaryEditorOpen] = useState(false);
  const [transcriptEditMode, setTranscriptEditMode] = useState<TranscriptEditMode>();
  const [firstEditedSegmentId, setFirstEditedSegmentId] = useState<string>();
  const [knowledgeMomentId, setKnowledgeMomentId] = useState<number>();
  const [shareOpen, setShareOpen] = useState(false);
  const [posterQuote, setPosterQuote] = useState('');
  const [projectsOpen, setProjectsOpen] = useState(false);

  const segments = readableTranscript(detail)?.segments ?? noSegments;
  // Stays false while lines are awaited and also when there is no transcript at all. Both the
  // search for a quote and capturing the transcript depend on it.
  const hasAllLines = detail !== undefined && hasTranscriptContent(detail) && !linesAwaited(detail);
  const { segmentId, quote } = address;
  // The segment id takes precedence over the quote. If the id is missing or matches no segment,
  // the quote is tried once all lines are there. Empty strings end up as undefined.
  const linked = useMemo(
    () =>
      (segmentId && segments.find(({ segment_id }) => segment_id === segmentId)) ||
      // Among the first lines, a quote would be found where only its beginning was said.
      (quote && hasAllLines && transcriptSegmentForQuote(segments, quote)) ||
      undefined,
    [segments, segmentId, quote, hasAllLines],
  );
  // The start can change after loading. With `start_ms=5000` in the URL and a linked segment that
  // begins at 12000, the player is first set to 5000 and moves to 12000 once the segment is found.
  // `??` keeps a segment that begins at 0. `moveRecordingTo` is taken out here because only the
  // jumps use it.
  const { moveRecordingTo, ...playback } = useDetailPlayback({
    segments,
    initialPosition: linked?.start_ms ?? address.start,
    transcriptShown: tab === 'transcript',
    editing: transcriptEditMode !== undefined,
    scopeRef: detailRootRef,
  });
  const jumps = useDetailJumps({
    detail,
    address,
    setTab,
    rootRef: detailRootRef,
    moveRecordingTo,
  });

  const summaryShown = tab === 'summary';
  const hasSummary = detail !== undefined && hasSummaryContent(detail);
  const ui2TextNote = detail !== undefined && isTextSourcedDetail(detail);
  const canEditSummary = editableSummarySections(detail?.summary_document).length > 0;
  const canEditTranscript = canEditMomentTranscript(
    detail,
    capabilities,
    processing,
    recordingInProgress,
  );
  const canRegenerateSummary =
    detail !== undefined && canRegenerateMomentSummary(detail, capabilities);
  // A summary that can be neither edited nor regenerated gets no actions, and neither does one
  // that is being processed.
  const showSummaryActions =
    summaryShown && !processing && hasSummary && (canEditSummary || canRegenerateSummary);
  const readsTranscript = !summaryShown && transcriptEditMode === undefined;

  usePrintedText(tab, detail);
  const { noteSourceTextSaved, ...writing } = useSummaryWriting(meetingId, detail);
  // The editor stays open until the refresh has settled. A failed refresh is reported and caught,
  // so the editor closes in that case, too.
  async function closeTranscriptEditor({ reload, saved }: EditingResult): Promise<void> {
    if (reload) await refreshMoment(meetingId).catch((failure: unknown) => report(failure));
    if (saved) noteSourceTextSaved();
    setTranscriptEditMode(undefined);
  }

  // Some hooks are called inside this object. An early return above it would change the order of
  // hooks between renders, which React forbids. In the spreads, a later key replaces an earlier
  // one of the same name.
  return {
    meetingId,
    variant,
    detail,
    moment,
    detailLoading,
    processing,
    progress,
    recordingInProgress,
    capabilities,
    assistant,
    tab,
    pressTab,
    returnTo: address.returnTo,
    ui2TextNote,
    speakerTranscript: detail && !ui2TextNote ? speakerTranscriptOf(detail) : undefined,
    canEditSummary,
    canEditTranscript,
    canRegenerateSummary,
    showSummaryActions,
    showDetailActions: showSummaryActions || (readsTranscript && canEditTranscript),
    canCaptureContent: !processing && (summaryShown ? hasSummary : readsTranscript && hasAllLines),
    showTranscriptFloatingActions: readsTranscript && !keyboardOpen,
    mobileHeader: useMobileActions(variant === 'page'),
    tableOfContentsControl: useTableOfContents(props),
    detailRootRef,
    summaryImageRef,
    transcriptImageRef,
    summaryEditorOpen,
    setSummaryEditorOpen,
    transcriptEditMode,
    setTranscriptEditMode,
    firstEditedSegmentId,
    // The place is measured before the mode changes, while the lines that the user was reading are
    // still on the page.
    editAllLines() {
      setFirstEditedSegmentId(firstShownSegment(transcriptImageRef.current!));
      setTranscriptEditMode('batch');
    },
    /** The user reads on where they were editing. */
    endEditingAllLines() {
      const lines = detailRootRef.current!.querySelector<HTMLElement>('.vl-detail__reading')!;
      const segment_id = firstShownSegment(lines);
      // Rendering at once matters here, because the row to reveal belongs to the reading view,
      // which a normal state update would render only later.
      flushSync(() => setTranscriptEditMode(undefined));
      if (segment_id === undefined) return;
      void revealTranscriptAnchor([{ kind: 'segment', segment_id }]).then((row) =>
        row?.scrollIntoView({ block: 'center', behavior: 'instant' }),
      );
    },
    closeTranscriptEditor,
    knowledgeMomentId,
    setKnowledgeMomentId,
    shareOpen,
    setShareOpen,
    posterQuote,
    setPosterQuote,
    projectsOpen,
    setProjectsOpen,
    loadMoment,
    refreshMoment,
    updateMoment,
    ...playback,
    ...jumps,
    ...useDetailReview(meetingId, detail, { loading: detailLoading, processing }),
    ...useDetailTitle(meetingId, detail),
    ...writing,
    ...useDetailExports(meetingId, tab, detail),
  };
}

/**
 * Derived from the returned object, so a key added there reaches the components that use this type
 * without a second declaration.
 */
export type MeetingDetailWorkspace = ReturnType<typeof useMeetingDetailWorkspace>;
