import type { StandInProps } from '#ui/page/lazyPart.tsx';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import { Skeleton } from '#ui/status/Skeleton.tsx';

export const ReviewSkeleton = () => (
  <div className="flex flex-col gap-4 p-5" aria-busy>
    <Skeleton className="h-6 w-3/5" />
    <Skeleton className="h-10" />
    <Skeleton className="h-40" />
  </div>
);

/** Shown while a view is loading, or after loading has failed. */
export const ReviewStandIn = ({ failure, onRetry }: StandInProps) =>
  failure ? <LoadFailedView cause={failure} onRetry={onRetry} /> : <ReviewSkeleton />;
