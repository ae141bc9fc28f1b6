import { Button } from '#ui/base/Button.tsx';
import { LoadFailedView } from './LoadFailedView.tsx';
import type { LoadedList } from './useLoadedList.ts';

interface MoreButtonProps {
  list: Pick<LoadedList<never>, 'more' | 'loadMore'>;
  label: string;
  disabled?: boolean;
}

/** Stands below a list that goes on. A failure is told here, where the user has asked for more. */
export function MoreButton({ list: { more, loadMore }, label, disabled }: MoreButtonProps) {
  if (more.error !== undefined && !more.loading)
    return <LoadFailedView variant="inline" cause={more.error} onRetry={loadMore} />;
  return (
    <Button
      variant="secondary"
      className="self-center"
      loading={more.loading}
      disabled={disabled}
      onClick={loadMore}
    >
      {label}
    </Button>
  );
}
