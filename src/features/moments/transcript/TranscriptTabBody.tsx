import '#base/unbuilt.ts';
import type { RefObject } from 'react';
import { SummarySkeleton } from '#features/summary/SummarySkeleton.tsx';
import { useTranslation } from '#texts/texts.ts';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { FileTextIcon } from '#ui/icons/icons.ts';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import {
  hasTranscriptContent,
  isTextOnlyConversation,
  isTranscriptLoading,
  speakerTranscriptOf,
  transcriptLoadFailed,
} from '../detail/rules/content.ts';
import { hasWarning, MomentWarningCode } from '../display/warnings.ts';
import { isTextSourcedDetail } from '../display/textSource.ts';
import type { MomentDetail } from '../momentDetail.ts';
import { useMomentStore } from '../momentStore.ts';
import { TranscriptPanel } from './TranscriptPanel.tsx';

interface TranscriptTabBodyProps {
  detail: MomentDetail;
  loading: boolean;
  processing: boolean;
  imageRef: RefObject<HTMLDivElement | null>;
  activeSegmentId?: string;
  onRenameSpeaker?: (speakerId: string, name: string) => Promise<boolean>;
  /** In milliseconds. */
  onSeekRecording: (time: number) => void;
}

function NoTranscript({ detail, loading, processing }: TranscriptTabBodyProps) {
  const { t } = useTranslation();
  const refreshMoment = useMomentStore((store) => store.refreshMoment);
  const { moment, warnings } = detail;
  const cannotHaveOne = hasWarning(warnings, MomentWarningCode.INCLUDE_NOT_APPLICABLE);
  if (isTranscriptLoading(moment.status, loading, processing, cannotHaveOne)) {
    return (
      <output aria-label={t('detail.transcriptLoading')}>
        <SummarySkeleton variant="transcript" />
      </output>
    );
  }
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

/** What was said or written in a moment. */
export function TranscriptTabBody(props: TranscriptTabBodyProps) {
  const { detail, imageRef, activeSegmentId, onRenameSpeaker, onSeekRecording } = props;
  const isWritten = isTextSourcedDetail(detail) || isTextOnlyConversation(detail);
  return (
    <div ref={imageRef}>
      {hasTranscriptContent(detail) ? (
        <TranscriptPanel
          documentLayout
          editable={isWritten ? undefined : speakerTranscriptOf(detail)}
          transcript={isWritten ? undefined : detail.transcript_text}
          sources={detail.sources}
          markdown={isWritten}
          edited={detail.moment.transcript_user_edited}
          activeSegmentId={activeSegmentId}
          onRenameSpeaker={onRenameSpeaker}
          onSeekRecording={detail.recording && onSeekRecording}
        />
      ) : (
        <NoTranscript {...props} />
      )}
    </div>
  );
}
