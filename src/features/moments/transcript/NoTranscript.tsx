import { SummarySkeleton } from '#features/summary/SummarySkeleton.tsx';
import type { TextKey } from '#i18n/keys.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { MomentDetail } from '#models/moments/momentDetail.ts';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { FileTextIcon, RadioIcon } from '#ui/icons/icons.ts';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import { isTranscriptLoading, transcriptLoadFailed } from '../detail/rules/content.ts';
import { hasWarning, MomentWarningCode } from '../display/warnings.ts';
import { useMomentStore } from '../momentStore.ts';

/** Shown while lines are loading or being written. */
export function TranscriptPlaceholder() {
  const { t } = useTranslation();
  return (
    <output aria-label={t('detail.transcriptLoading')}>
      <SummarySkeleton variant="transcript" />
    </output>
  );
}

interface NoTranscriptProps {
  detail: MomentDetail;
  processing: boolean;
  /** Set while this device or another one is recording the moment, or has paused the recording. */
  recordingLabel?: TextKey;
}

/** Shows why a moment has no transcript, or a placeholder if the transcript is still to come. */
export function NoTranscript({ detail, processing, recordingLabel }: NoTranscriptProps) {
  const { t } = useTranslation();
  const refreshMoment = useMomentStore((store) => store.refreshMoment);
  const { moment, warnings } = detail;
  if (recordingLabel)
    return (
      <EmptyState
        icon={RadioIcon}
        title={t(recordingLabel)}
        hint={t('detail.transcriptAfterRecording')}
      />
    );
  const isLoading = detail.editable_transcript === undefined;
  const cannotHaveOne = hasWarning(warnings, MomentWarningCode.INCLUDE_NOT_APPLICABLE);
  if (isTranscriptLoading(moment.status, isLoading, processing, cannotHaveOne))
    return <TranscriptPlaceholder />;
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
