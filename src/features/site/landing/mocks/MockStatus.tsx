import { useTranslation } from '#texts/texts.ts';
import { CheckIcon } from '#ui/icons/icons.ts';
import { ElapsedClock } from './ElapsedClock.tsx';

interface MockStatusProps {
  wrapped: boolean;
  /** What the clock of the recording shows at first. */
  startSeconds: number;
  paused: boolean;
}

/** Says that the scene is being recorded, and for how long, or that it is over. */
export function MockStatus({ wrapped, startSeconds, paused }: MockStatusProps) {
  const { t } = useTranslation();
  if (wrapped) {
    return (
      <>
        <CheckIcon size={15} className="text-accent" />
        {t('info.mock.summaryMeta')}
      </>
    );
  }
  return (
    <>
      <span className="vl-mock__live" aria-hidden />
      {t('info.mock.liveLabel')}
      <ElapsedClock startSeconds={startSeconds} paused={paused} />
    </>
  );
}
