import type { StandInProps } from '#ui/page/lazyPart.tsx';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import { Skeleton } from '#ui/status/Skeleton.tsx';

interface ReviewStandInProps extends StandInProps {
  /** What to say of a failure of which nothing closer is known. */
  message?: string;
}

/** Holds the place of a view that is loading, or that could not be loaded. */
export const ReviewStandIn = ({ failure, message, onRetry }: ReviewStandInProps) =>
  failure ? (
    <div className="p-3">
      <LoadFailedView variant="inline" message={message} cause={failure} onRetry={onRetry} />
    </div>
  ) : (
    <div className="flex flex-col gap-4 p-5" aria-busy>
      <Skeleton className="h-6 w-3/5" />
      <Skeleton className="h-10" />
      <Skeleton className="h-40" />
    </div>
  );
