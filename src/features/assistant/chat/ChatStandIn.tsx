import { useTranslation } from '#texts/texts.ts';
import { Spinner } from '#ui/base/Spinner.tsx';
import type { StandInProps } from '#ui/page/lazyPart.tsx';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';

/** Stands where the chat will be. */
export function ChatStandIn({ failure, onRetry }: StandInProps) {
  const { t } = useTranslation();
  return (
    <div className="grid flex-1 place-items-center">
      {failure === undefined ? (
        <output aria-label={t('common.loading')}>
          <Spinner size={22} />
        </output>
      ) : (
        <LoadFailedView cause={failure} onRetry={onRetry} />
      )}
    </div>
  );
}
