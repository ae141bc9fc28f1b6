import type { ReactNode, RefObject } from 'react';
import type { SummaryCapabilities } from '#records/summary/capabilities/summaryCapabilities.ts';
import { SummarySkeleton } from '#features/summary/SummarySkeleton.tsx';
import { useTranslation } from '#texts/texts.ts';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { FileTextIcon } from '#ui/icons/icons.ts';
import { lazyPart } from '#ui/page/lazyPart.tsx';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import { MomentAttachments } from '../detail/attachments/MomentAttachments.tsx';
import {
  hasTranscriptContent,
  isTextOnlyConversation,
  isTranscriptLoading,
  isCutShort,
  linesAwaited,
  readableTranscript,
  speakerTranscriptOf,
  transcriptLoadFailed,
} from '../detail/rules/content.ts';
import { hasWarning, MomentWarningCode } from '../display/warnings.ts';
import { isTextSourcedDetail } from '#records/moments/textSource.ts';
import type { MomentDetail } from '#records/moments/momentDetail.ts';
import { useMomentStore } from '../momentStore.ts';
import { DocumentTranscript } from './edit/DocumentTranscript.tsx';
import type { TranscriptBatchEditorProps } from './edit/TranscriptBatchEditor.tsx';
import type { EditingResult } from '#ui/saving/useEnding.ts';
import { editableSourceTranscript, sourceTextMarkdown } from '#records/transcripts/sourceText.ts';
import { SourceTextBody } from './source/SourceTextBody.tsx';
import { SourceTextFrame } from './SourceTextFrame.tsx';
import { TranscriptPanel } from './TranscriptPanel.tsx';
import { spokenSegments } from './transcriptRows.ts';

const TranscriptBatchEditor = lazyPart<TranscriptBatchEditorProps>(
  'transcript-batch-editor',
  async () => (await import('./edit/TranscriptBatchEditor.tsx')).TranscriptBatchEditor,
  ({ failure, onRetry }) =>
    failure ? (
      <LoadFailedView cause={failure} onRetry={onRetry} />
    ) : (
      <SummarySkeleton variant="transcript" />
    ),
);

/** One text at a time where it stands, or all lines together. */
export type TranscriptEditMode = 'inline' | 'batch';

interface TranscriptTabBodyProps {
  detail: MomentDetail;
  capabilities?: SummaryCapabilities;
  loading: boolean;
  processing: boolean;
  imageRef: RefObject<HTMLDivElement | null>;
  activeSegmentId?: string;
  onRenameSpeaker?: (speakerId: string, name: string) => Promise<boolean>;
  /** In milliseconds. */
  onSeekRecording: (time: number) => void;
  editMode?: TranscriptEditMode;
  /** Where the editing of all lines begins. */
  firstSegmentId?: string;
  /** A text is edited where it stands. Absent where the transcript can only be read. */
  onEdit?: () => void;
  onDoneEditing: () => void;
  /** All lines were edited, and the summary was written anew from them. */
  onRegenerated: () => void;
  onInlineEditClosed: (result: EditingResult) => Promise<unknown>;
  /** Offered once something was saved that the summary does not know. */
  onRegenerateFromSourceText?: () => void;
}

function LinesToCome() {
  const { t } = useTranslation();
  return (
    <output aria-label={t('detail.transcriptLoading')}>
      <SummarySkeleton variant="transcript" />
    </output>
  );
}

function NoTranscript({ detail, loading, processing }: TranscriptTabBodyProps) {
  const { t } = useTranslation();
  const refreshMoment = useMomentStore((store) => store.refreshMoment);
  const { moment, warnings } = detail;
  const cannotHaveOne = hasWarning(warnings, MomentWarningCode.INCLUDE_NOT_APPLICABLE);
  if (isTranscriptLoading(moment.status, loading, processing, cannotHaveOne))
    return <LinesToCome />;
  if (transcriptLoadFailed(detail))
    return <LoadFailedView onRetry={() => refreshMoment(moment.id)} />;
  return (
    <EmptyState
      icon={FileTextIcon}
      title={t('detail.noTranscript')}
      hint={t('detail.noTranscriptHint')}
    />
  );
}

function WrittenText(props: TranscriptTabBodyProps) {
  const { detail, editMode, onEdit } = props;
  const editing = editMode === 'inline';
  return (
    <SourceTextFrame
      editing={editing}
      onRegenerate={props.onRegenerateFromSourceText}
      attachments={<MomentAttachments detail={detail} />}
    >
      {hasTranscriptContent(detail) ? (
        <SourceTextBody
          momentId={detail.moment.id}
          transcript={onEdit && editableSourceTranscript(detail)}
          markdown={sourceTextMarkdown(detail)}
          editing={editing}
          onEdit={onEdit}
          onClose={props.onInlineEditClosed}
        />
      ) : (
        <NoTranscript {...props} />
      )}
    </SourceTextFrame>
  );
}

function SpokenText({ detail, editMode, onEdit, ...page }: TranscriptTabBodyProps) {
  const refreshMoment = useMomentStore((store) => store.refreshMoment);
  const { moment, sources, transcript_text: text, recording } = detail;
  const isWritten = isTextOnlyConversation(detail);
  const transcript = isWritten ? undefined : readableTranscript(detail);
  // A recording that is still on its way to the service is played from this device.
  const canBeHeard = recording !== undefined || moment.duration_sec !== undefined;
  const reading = {
    edited: moment.transcript_user_edited,
    activeSegmentId: page.activeSegmentId,
    onRenameSpeaker: page.onRenameSpeaker,
    onSeekRecording: canBeHeard ? page.onSeekRecording : undefined,
  };
  if (!transcript || spokenSegments(transcript).length === 0) {
    // The words alone would only flash up before their lines.
    if (!isWritten && linesAwaited(detail)) return <LinesToCome />;
    return (
      <TranscriptPanel
        {...reading}
        documentLayout
        editable={transcript}
        transcript={isWritten ? undefined : text}
        sources={sources}
        markdown={isWritten}
      />
    );
  }
  const editing = editMode === 'inline';
  return (
    <SourceTextFrame editing={editing} onRegenerate={page.onRegenerateFromSourceText}>
      <DocumentTranscript
        {...reading}
        momentId={moment.id}
        transcript={transcript}
        moreToCome={!detail.editable_transcript}
        editing={editing}
        onEdit={onEdit}
        onInlineEditClosed={page.onInlineEditClosed}
      />
      {linesAwaited(detail) && <LinesToCome />}
      {isCutShort(detail) && (
        <LoadFailedView variant="inline" onRetry={() => refreshMoment(moment.id)} />
      )}
    </SourceTextFrame>
  );
}

function content(props: TranscriptTabBodyProps): ReactNode {
  // The file that a text came in can be opened before it has been read.
  if (isTextSourcedDetail(props.detail)) return <WrittenText {...props} />;
  return hasTranscriptContent(props.detail) ? (
    <SpokenText {...props} />
  ) : (
    <NoTranscript {...props} />
  );
}

/** What was said or written in a moment, and every way to change it. */
export function TranscriptTabBody(props: TranscriptTabBodyProps) {
  const { detail, capabilities, editMode, imageRef, onDoneEditing } = props;
  const transcript = speakerTranscriptOf(detail);
  if (editMode === 'batch' && transcript && capabilities && !isTextSourcedDetail(detail)) {
    return (
      <TranscriptBatchEditor
        momentId={detail.moment.id}
        summaryRunId={detail.moment.summary_run_id}
        transcript={transcript}
        capabilities={capabilities}
        firstSegmentId={props.firstSegmentId}
        onRegenerated={props.onRegenerated}
        onDone={onDoneEditing}
      />
    );
  }
  return <div ref={imageRef}>{content(props)}</div>;
}
