import '#base/unbuilt.ts';
import { useEffect, useEffectEvent, useState } from 'react';
import { abortableDelay } from '#base/abortable.ts';
import { momentsApi } from '#features/moments/api.ts';
import type { MomentDetail } from '#features/moments/momentDetail.ts';
import type { LiveTranscriptSegment } from '#features/realtime/events/liveTranscriptSegment.ts';
import type { ActiveRecordingSession } from '#features/recording/activeRecordings/records.ts';
import { summaryRunsApi } from '#features/summary/runs/api.ts';
import type { SummaryRun } from '#features/summary/model/run.ts';
import { isRetryableError } from '#transport/failures/errors.ts';
import { useTranslation } from '#texts/texts.ts';
import { Notice } from '#ui/base/Notice.tsx';
import { BackButton } from '#ui/page/BackButton.tsx';
import { LivePanes } from '../LivePanes.tsx';

const readEvery = 3000;

const hasEnded = ({ status }: SummaryRun): boolean => status !== 'queued' && status !== 'running';
const isSettled = ({ moment }: MomentDetail): boolean =>
  moment.status === 'done' || moment.status === 'failed';

/** Reads again and again what the other device has recorded, until its summary is written. */
function useObservedMoment(
  { moment, summary_run }: ActiveRecordingSession,
  onEnded: (run: SummaryRun, detail: MomentDetail) => void,
) {
  const [detail, setDetail] = useState<MomentDetail>();
  const [failed, setFailed] = useState(false);
  const end = useEffectEvent(onEnded);
  const runId = summary_run.run_id;

  useEffect(() => {
    const closed = new AbortController();
    const { signal } = closed;
    async function readOnce(): Promise<boolean> {
      const [run, read] = await Promise.all([
        summaryRunsApi.getSummaryRun(runId),
        momentsApi.getMoment(moment.id, ['transcript', 'live_summary']),
      ]);
      if (signal.aborted) return true;
      setDetail(read);
      setFailed(false);
      if (!hasEnded(run) || !isSettled(read)) return false;
      end(run, read);
      return true;
    }
    async function follow(): Promise<void> {
      while (!signal.aborted) {
        try {
          if (await readOnce()) return;
        } catch (failure) {
          if (signal.aborted) return;
          setFailed(true);
          if (!isRetryableError(failure)) return;
        }
        await abortableDelay(readEvery, signal);
      }
    }
    follow().catch(() => {});
    return () => closed.abort();
  }, [moment.id, runId]);
  return { detail, failed };
}

const linesOf = (detail?: MomentDetail): LiveTranscriptSegment[] =>
  (detail?.transcript_text ?? '')
    .split('\n')
    .filter(Boolean)
    .map((text, index) => ({ id: String(index), text, translations: [] }));

interface RemoteLiveSessionViewProps {
  session: ActiveRecordingSession;
  /** The other device is no longer heard of. */
  producerMissing?: boolean;
  onEnded: (run: SummaryRun, detail: MomentDetail) => void;
  onExit: () => void;
}

/** A recording that runs on another device of the user. */
export default function RemoteLiveSessionView({
  session,
  producerMissing = false,
  onEnded,
  onExit,
}: RemoteLiveSessionViewProps) {
  const { t } = useTranslation();
  const { detail, failed } = useObservedMoment(session, onEnded);
  const { moment, summary_run: run } = session;
  const title = [run.title, moment.title].find((name) => name?.trim() && name !== run.session_id);
  return (
    <div className="mx-auto flex h-full min-h-0 w-full max-w-6xl flex-1 flex-col gap-3 p-4 md:p-6">
      <header className="flex items-center gap-3">
        <BackButton label={t('common.back')} onClick={onExit} />
        <h1 className="min-w-0 truncate text-lg font-semibold">
          {title ?? t('record.remoteSessionTitle')}
        </h1>
      </header>
      {(failed || producerMissing) && <Notice tone="warn">{t('record.remoteDisconnected')}</Notice>}
      <LivePanes lines={linesOf(detail)} summary={detail?.live_summary_markdown ?? ''} />
    </div>
  );
}
