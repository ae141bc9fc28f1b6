import { useTranslation } from '#ui/i18n/texts.ts';
import { ElapsedClock } from './ElapsedClock.tsx';

/** Says that the scene is being recorded, and for how long. */
export function MockStatus({ startSeconds }: { startSeconds: number }) {
  const { t } = useTranslation();
  return (
    <>
      <span className="size-2 rounded-full bg-danger" aria-hidden />
      {t('info.mock.liveLabel')}
      <ElapsedClock startSeconds={startSeconds} />
    </>
  );
}
