import { Button } from '#ui/base/Button.tsx';
import { LoadFailedView } from './LoadFailedView.tsx';
import type { LoadedList } from './useLoadedList.ts';

interface MoreButtonProps {
  list: Pick<LoadedList<never>, 'more' | 'loadMore'>;
  label: string;
  disabled?: boolean;
}

/** A button that loads the next part of a list. If loading fails, an error message with a retry replaces the button. */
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
