/*
 * Combines the compact empty state for a recording without speech with the status chip of a failed
 * moment. One `failure` object feeds both the sample moment and the error of each retry, so the
 * chip gets the same reason before and after a retry.
 */
import { MomentStatusChip } from '#features/moments/timeline/row/MomentStatusChip.tsx';
import { useTranslation } from '#i18n/texts.ts';
import { ReportedFailure } from '#transport/failures/errors.ts';
import { Card } from '#ui/common/Card.tsx';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { AudioLinesIcon } from '#ui/icons/icons.ts';
import { sampleMoment } from '../../sampleMoment.ts';

const failure = {
  code: 'MOMENT_TRANSCRIPTION_EMPTY',
  message: '没有识别到语音',
  retryable: false,
  trace_id: '',
};

/**
 * The timestamps are fixed and equal, so the sample does not depend on the time at which the page
 * is opened.
 */
const noSpeechSampleMoment = sampleMoment({
  id: -9150,
  title: '空白录音示例',
  status: 'failed',
  created_at: '2026-10-19T00:00:00Z',
  updated_at: '2026-10-19T00:00:00Z',
  processing_error: failure,
});

/**
 * A function, so that the rejected promise arises only on a retry. A promise rejected while the
 * module loads would count as unhandled until something caught it.
 */
const failAgain = () => Promise.reject(new ReportedFailure(failure.message, failure));

/** Shows a recording without speech. Its transcription has failed, and fails again after each retry. */
export function NoSpeechMomentDemo() {
  const { t } = useTranslation();
  return (
    <Card className="items-center px-4">
      <EmptyState
        compact
        icon={AudioLinesIcon}
        title={t('momentProcessing.noSpeechTitle')}
        hint={t('momentProcessing.noSpeechHint')}
      />
      <MomentStatusChip moment={noSpeechSampleMoment} onRetry={failAgain} />
    </Card>
  );
}
