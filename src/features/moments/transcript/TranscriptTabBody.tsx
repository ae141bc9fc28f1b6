/*
 * Chooses what the transcript tab shows for a moment. `TranscriptTabBody` first checks whether all
 * lines are being edited and then shows the batch editor instead of the reading view. Otherwise
 * `content` goes through the cases in a fixed order: written text, nothing to show, text-only
 * conversation, spoken lines, loading, and last the plain text. The `editing` object is shared by
 * these views and decides which editor is open.
 */
import type { ReactNode } from 'react';
import { SummarySkeleton } from '#features/summary/SummarySkeleton.tsx';
import type { TextKey } from '#i18n/keys.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import { isTextSourcedDetail } from '#models/moments/textSource.ts';
import type { SummaryCapabilities } from '#models/summary/capabilities/summaryCapabilities.ts';
import type { EditableTranscript } from '#models/transcripts/editableTranscript.ts';
import { editableSourceTranscript, sourceTextMarkdown } from '#models/transcripts/sourceText.ts';
import { lazyPart } from '#ui/page/lazyPart.tsx';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import { MomentAttachments } from '../detail/attachments/MomentAttachments.tsx';
import {
  hasTranscriptContent,
  isTextOnlyConversation,
  hasOnlyFirstLines,
  areLinesLoading,
  readableTranscript,
  speakerTranscriptOf,
} from '../detail/rules/content.ts';
import { useMomentStore } from '../momentStore.ts';
import { DocumentTranscript } from './edit/DocumentTranscript.tsx';
import type { TranscriptBatchEditorProps } from './edit/TranscriptBatchEditor.tsx';
import type { TranscriptEditing } from './edit/useTranscriptEditing.ts';
import { NoTranscript, TranscriptPlaceholder } from './NoTranscript.tsx';
import { SourceTextBody } from './source/SourceTextBody.tsx';
import { SourceTextFrame } from './SourceTextFrame.tsx';
import { TranscriptPanel } from './TranscriptPanel.tsx';
import { spokenSegments } from './transcriptRows.ts';

/**
 * The editor's code is imported on demand. Until it arrives a skeleton stands in its place, and a
 * failed load shows the cause with a way to retry.
 */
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

interface TranscriptTabBodyProps {
  detail: MomentDetail;
  /**
   * Without these, the reading view stays, even if `editing` asks for the editor of all lines.
   */
  capabilities?: SummaryCapabilities;
  processing: boolean;
  /** Set while this device or another one is recording the moment, or has paused the recording. */
  recordingLabel?: TextKey;
  activeSegmentId?: string;
  onRenameSpeaker?: (speakerId: string, name: string) => Promise<boolean>;
  /** `time` is in milliseconds. */
  onSeekRecording: (time: number) => void;
  editing: TranscriptEditing;
  canEdit: boolean;
  /** Called after the editor for the whole transcript has saved changes. */
  onSaved: () => void;
  /** Generates the summary again. Set if the summary is outdated. */
  onRegenerateFromSourceText?: () => Promise<void>;
}

/**
 * The attachments go to the frame and not into either branch, so they also appear when there is no
 * text. Without `canEdit`, the body gets no transcript to edit, only the markdown to read.
 */
function WrittenText(props: TranscriptTabBodyProps) {
  const { detail, editing, canEdit } = props;
  return (
    <SourceTextFrame
      editing={editing.edited !== undefined}
      onRegenerate={props.onRegenerateFromSourceText}
      attachments={<MomentAttachments detail={detail} />}
    >
      {hasTranscriptContent(detail) ? (
        <SourceTextBody
          momentId={detail.moment.id}
          transcript={canEdit ? editableSourceTranscript(detail) : undefined}
          markdown={sourceTextMarkdown(detail)}
          editing={editing}
        />
      ) : (
        <NoTranscript {...props} />
      )}
    </SourceTextFrame>
  );
}

interface SpokenLinesProps extends TranscriptTabBodyProps {
  /** The transcript, or its first lines while the rest is loading. */
  transcript: EditableTranscript;
}

function SpokenLines({ detail, transcript, editing, canEdit, ...page }: SpokenLinesProps) {
  const refreshMoment = useMomentStore((store) => store.refreshMoment);
  const { moment, recording } = detail;
  // Without `recording`, the upload may not be finished, but this device may still have the sound.
  const isPlayable = recording !== undefined || moment.duration_sec !== undefined;
  // While `editable_transcript` is missing, the lines are only the first ones, so the full length
  // is passed on to estimate the final number of rows. For example, 300 rows up to 600,000 ms of a
  // 7,200 s recording give 300 × 7,200,000 / 600,000 = 3,600 rows, which is over the limit of
  // 2,000 and selects the windowed list. An unknown length counts as infinite and selects it too.
  return (
    <SourceTextFrame
      editing={editing.edited !== undefined}
      onRegenerate={page.onRegenerateFromSourceText}
    >
      <DocumentTranscript
        momentId={moment.id}
        transcript={transcript}
        edited={moment.transcript_user_edited}
        activeSegmentId={page.activeSegmentId}
        fullLengthMs={
          detail.editable_transcript ? undefined : (moment.duration_sec ?? Infinity) * 1000
        }
        editing={editing}
        canEdit={canEdit}
        onRenameSpeaker={page.onRenameSpeaker}
        onSeekRecording={isPlayable ? page.onSeekRecording : undefined}
      />
      {areLinesLoading(detail) && <TranscriptPlaceholder />}
      {hasOnlyFirstLines(detail) && (
        <LoadFailedView variant="inline" onRetry={() => refreshMoment(moment.id)} />
      )}
    </SourceTextFrame>
  );
}

/**
 * The order of the checks matters, because the first match wins and later cases rely on the
 * earlier ones having been ruled out.
 */
function content(props: TranscriptTabBodyProps): ReactNode {
  const { detail } = props;
  const { moment, sources, transcript_text: text } = detail;
  // Tells whether the user has changed the transcript. It is unrelated to `editing.edited`, which
  // holds what is open in an editor now.
  const edited = moment.transcript_user_edited;
  // Show a text note even if it has no text yet, because its attachments can already be opened.
  if (isTextSourcedDetail(detail)) return <WrittenText {...props} />;
  if (!hasTranscriptContent(detail)) return <NoTranscript {...props} />;
  if (isTextOnlyConversation(detail))
    return <TranscriptPanel documentLayout markdown sources={sources} edited={edited} />;
  // A transcript without any spoken segments isn't shown as lines. It falls through to the
  // placeholder or the plain text.
  const transcript = readableTranscript(detail);
  if (transcript && spokenSegments(transcript).length > 0)
    return <SpokenLines {...props} transcript={transcript} />;
  // Show a placeholder while the lines are loading, because the lines would soon replace the plain text.
  if (areLinesLoading(detail)) return <TranscriptPlaceholder />;
  return <TranscriptPanel documentLayout transcript={text} sources={sources} edited={edited} />;
}

/** Shows the transcript or text of a moment, and its editors. */
export function TranscriptTabBody(props: TranscriptTabBodyProps) {
  const { detail, capabilities, editing } = props;
  const { edited } = editing;
  const transcript = speakerTranscriptOf(detail);
  // All three are needed. If the transcript or the capabilities are missing, the reading view is
  // rendered instead.
  if (edited?.kind === 'all' && transcript && capabilities) {
    // This replaces the reading view together with the element that holds `transcriptRef`, so the
    // line to scroll to is taken from `edited`.
    return (
      <TranscriptBatchEditor
        momentId={detail.moment.id}
        summaryRunId={detail.moment.summary_run_id}
        transcript={transcript}
        capabilities={capabilities}
        firstSegmentId={edited.firstSegmentId}
        onSaved={props.onSaved}
        onRegenerate={props.onRegenerateFromSourceText}
        onDone={editing.endEditingAllLines}
      />
    );
  }
  // The ref sits on a wrapper around `content`, so it is attached whichever reading view is
  // chosen.
  return <div ref={editing.transcriptRef}>{content(props)}</div>;
}
