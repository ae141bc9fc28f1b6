/*
 * Gathers the state and functions of the moment page into one object for its components. The
 * opened moment comes first; its processing state, access and current tab are then worked out and
 * feed playback, jumps, printing and the offered actions. One root element ref is handed to the
 * tab, transcript editing, playback and jump hooks. Open editors hold back the native Back action
 * and the refreshing of the moment. The order of calls matters, because later hooks take the
 * results of earlier ones.
 */
import { useMemo, useRef, useState } from 'react';
import { useAssistantCapabilities } from '#features/account/capabilities/assistantCapabilities.ts';
import { isCapturing } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { summaryHtml } from '#features/summary/export/clipboardSummary.ts';
import { transcriptHtml } from '#features/summary/export/transcriptExport.ts';
import { t } from '#i18n/texts.ts';
import { isUnderWay } from '#models/moments/moment.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import { useNativeBackAction } from '#routing/nativeBack.ts';
import { usePrintedText } from '#ui/page/usePrintedText.ts';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { useMomentStore } from '../momentStore.ts';
import { useTranscriptEditing } from '../transcript/edit/useTranscriptEditing.ts';
import { useDetailExports } from './header/useDetailExports.ts';
import { useDetailTitle } from './header/useDetailTitle.ts';
import { useMobileActions } from './header/useMobileActions.ts';
import type { MomentPageProps } from './momentPageProps.ts';
import { areLinesLoading, linkedSegment, readableTranscript } from './rules/content.ts';
import { momentOffers } from './rules/momentOffers.ts';
import { useDetailReview } from './speakers/useDetailReview.ts';
import { useSummaryCapabilities } from './summary/useSummaryCapabilities.ts';
import { useSummaryWriting } from './summary/useSummaryWriting.ts';
import { useTableOfContents } from './summary/useTableOfContents.ts';
import { useDetailAddress } from './useDetailAddress.ts';
import { useDetailJumps } from './useDetailJumps.ts';
import { useDetailPlayback } from './useDetailPlayback.ts';
import { useDetailTab } from './useDetailTab.ts';
import { useFreshMoment } from './useFreshMoment.ts';
import { useMomentAccess } from './useMomentAccess.ts';
import { useOpenedMoment } from './useOpenedMoment.ts';

/**
 * Prints the whole summary or transcript. While the transcript is still loading, the browser prints the page as shown.
 */
function usePrintedMoment(content: 'summary' | 'transcript', detail?: MomentDetail): void {
  usePrintedText(() => {
    if (!detail) return undefined;
    if (content === 'summary') return summaryHtml(detail);
    return areLinesLoading(detail) ? undefined : transcriptHtml(detail, t('detail.transcriptTab'));
  });
}

/**
 * One shared array keeps the same reference between renders. A new `[]` in each render would look
 * like changed segments to code that compares by reference.
 */
const noSegments: [] = [];

/**
 * The quote exists only for the kind `quote`, so check `kind` before reading it. The state starts
 * as undefined, which stands for no dialog.
 */
type DetailDialog = { kind: 'folder' | 'share' | 'projects' } | { kind: 'quote'; quote: string };

/** Returns the state and functions that the components of the moment page share. */
export function useMomentWorkspace(props: MomentPageProps) {
  const { momentId, variant } = props;
  const detail = useOpenedMoment(momentId);
  const isFollowed = useMomentStore(({ summaryJobs }) => momentId in summaryJobs);
  // Check the status as well, because `isFollowed` is set only after the whole moment has loaded.
  const processing = isFollowed || (detail !== undefined && isUnderWay(detail.moment));
  // Both checks are needed: a recorder that captures another moment gives false, and so does one
  // that still names this moment but isn't capturing.
  const recordingInProgress = useRecorderStore(
    (recorder) => recorder.activeMomentId === momentId && isCapturing(recorder),
  );
  const capabilities = useSummaryCapabilities();
  const report = useErrorToast();
  const [dialog, openDialog] = useState<DetailDialog>();

  const rootRef = useRef<HTMLDivElement>(null);
  const address = useDetailAddress();
  const access = useMomentAccess(momentId, detail !== undefined);
  // Access is also undefined before a search has found the owner, so a moment can count as the
  // user's own at first and as a colleague's later.
  const isOwn = access === undefined;
  const readOnly = access === 'read';
  const { tab, setTab, pressTab } = useDetailTab({
    detail,
    processing,
    rootRef,
  });
  const [summaryEditorOpen, setSummaryEditorOpen] = useState(false);
  const writing = useSummaryWriting(momentId);
  /** Loads the moment again, because its introduction may change with the transcript. */
  const rereadMoment = () => {
    useMomentStore
      .getState()
      .rereadMoment(momentId)
      .catch(() => {});
  };
  const transcriptEditing = useTranscriptEditing({
    momentId,
    rootRef,
    // The refresh is awaited so that the reread follows it when both flags are set. A failed
    // refresh is caught and reported here, so the reread still runs.
    async onClosed({ reload, saved }) {
      const { refreshMoment } = useMomentStore.getState();
      if (reload) await refreshMoment(momentId).catch((failure: unknown) => report(failure));
      if (saved) rereadMoment();
    },
  });
  const editsTranscript = transcriptEditing.edited !== undefined;

  const { segmentId, quote, start } = address;
  // The parts of the address are the dependencies rather than `address` itself, so a new address
  // object with the same parts doesn't start another lookup.
  const linked = useMemo(
    () => linkedSegment(detail, { segmentId, quote, start }),
    [detail, segmentId, quote, start],
  );
  // A linked segment wins over `start`, even at 0: with `start_ms` 0 and `start` 5000, `??` yields
  // 0, whereas `||` would yield 5000.
  const playback = useDetailPlayback({
    segments: readableTranscript(detail)?.segments ?? noSegments,
    initialPosition: linked?.start_ms ?? start,
    transcriptShown: tab === 'transcript',
    editing: editsTranscript,
    scopeRef: rootRef,
  });
  const { moveRecordingTo } = playback;
  const jumps = useDetailJumps({ detail, address, linked, tab, setTab, rootRef, moveRecordingTo });
  const title = useDetailTitle(momentId, detail);
  // Covers writing in the transcript, the summary and the title. It holds back both the Back
  // action and the refreshing below, so a further editor on this page must be added here to get
  // the same treatment.
  const isWriting = editsTranscript || summaryEditorOpen || title.editingTitle;
  useNativeBackAction(jumps.leftStatement && !isWriting, jumps.returnToSummary);
  // Don't refresh the moment while the store polls it, or while the user is recording or writing.
  useFreshMoment(momentId, isFollowed || recordingInProgress || isWriting);
  usePrintedMoment(tab, detail);

  // Several hooks are called inside this object, so no early return may be placed above it: React
  // needs the same hooks in the same order in each render.
  return {
    momentId,
    variant,
    detail,
    moment: detail?.moment,
    processing,
    recordingInProgress,
    capabilities,
    assistant: useAssistantCapabilities(),
    offers: momentOffers({
      detail,
      capabilities,
      tab,
      processing,
      recordingInProgress,
      editsTranscript,
      isOwn,
      readOnly,
    }),
    isOwn,
    readOnly,
    rootRef,
    tab,
    pressTab,
    returnTo: address.returnTo,
    mobileHeader: useMobileActions(variant === 'page'),
    tableOfContentsControl: useTableOfContents(props),
    dialog,
    openDialog,
    title,
    summaryEditorOpen,
    setSummaryEditorOpen,
    transcriptEditing,
    playback,
    jumps,
    speakers: useDetailReview(momentId, detail, !processing && isOwn),
    writing,
    rereadMoment,
    exports: useDetailExports(momentId, tab, detail),
  };
}

export type MomentWorkspace = ReturnType<typeof useMomentWorkspace>;
