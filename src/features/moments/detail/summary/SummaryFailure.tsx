/*
 * Turns the error of a failed moment into a title, a hint and technical details to copy. The error
 * code decides first: silence and unreadable files get fixed texts without details. Other failures
 * get a general title, and the message of the error as the hint if it is fit for users. Without an
 * error object, the general title stands alone.
 */
import { useTranslation } from '#i18n/texts.ts';
import { isNoSpeechCode, isUnreadableCode } from '#models/moments/noSpeech.ts';
import type { ProcessingError } from '#transport/failures/errorDetail.ts';
import { toStepErrorInfo } from '#transport/failures/errorInfo.ts';
import { AsyncButton } from '#ui/base/AsyncButton.tsx';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { AudioLinesIcon, FileWarningIcon } from '#ui/icons/icons.ts';
import { DiagnosticsCopyButton } from '#ui/toast/DiagnosticsCopyButton.tsx';

/** Returns a message for the user, and technical details for the support team. */
function processingErrorDetails({ code, message, trace_id }: ProcessingError) {
  const parsed = message ? toStepErrorInfo(message) : undefined;
  // A message is shown if parsing recognized its kind or left its text unchanged. Otherwise the
  // hint stays empty.
  const isReadable = parsed && (parsed.kind !== undefined || parsed.message === message);
  // Missing parts are filtered out before joining, so an error that has only the code x gives the
  // single line "code: x".
  const lines = [code && `code: ${code}`, trace_id && `trace_id: ${trace_id}`, parsed?.diagnostics];
  return {
    message: isReadable ? parsed.message : undefined,
    diagnostics: lines.filter(Boolean).join('\n'),
  };
}

interface SummaryFailureProps {
  failure?: ProcessingError;
  /** Undefined if the user may not try again. */
  onRetry?: () => Promise<void>;
}

/** Shows why processing a moment failed, with a button to try again. */
export function SummaryFailure({ failure, onRetry }: SummaryFailureProps) {
  const { t } = useTranslation();
  const nobodySpoke = isNoSpeechCode(failure?.code);
  const isUnreadable = isUnreadableCode(failure?.code);
  // Stays undefined for the two special cases, which also hides the button that copies the
  // diagnostics.
  const details =
    failure && !nobodySpoke && !isUnreadable ? processingErrorDetails(failure) : undefined;
  const [title, hint] = nobodySpoke
    ? [t('momentProcessing.noSpeechTitle'), t('momentProcessing.noSpeechHint')]
    : isUnreadable
      ? [t('momentProcessing.unreadableTitle'), t('momentProcessing.unreadableHint')]
      : [t('detail.summaryFailedTitle'), details?.message];
  return (
    <div className="grid min-h-[max(280px,calc(100dvh-320px))] place-content-center justify-items-center">
      <EmptyState
        icon={nobodySpoke ? AudioLinesIcon : FileWarningIcon}
        title={title}
        hint={hint}
        action={onRetry && <AsyncButton onClick={onRetry}>{t('common.retry')}</AsyncButton>}
      />
      {details && (
        <DiagnosticsCopyButton
          text={details.diagnostics}
          className="rounded-sm text-xs text-muted underline underline-offset-4 hover:text-ink"
        />
      )}
    </div>
  );
}
