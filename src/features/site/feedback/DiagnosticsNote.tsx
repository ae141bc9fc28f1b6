import { useState } from 'react';
import { lastTraceId } from '#transport/failures/traceRing.ts';
import { useTranslation } from '#texts/texts.ts';
import { TraceIdChip } from '#ui/toast/TraceIdChip.tsx';

/** Says what goes along with feedback, and shows the id of the last failure if there was one. */
export function DiagnosticsNote() {
  const { t } = useTranslation();
  const [traceId] = useState(lastTraceId);
  return (
    <div className="flex flex-wrap items-center gap-2 text-xs text-muted">
      <p>{t('feedback.diagnosticsNote')}</p>
      <TraceIdChip traceId={traceId} />
    </div>
  );
}
