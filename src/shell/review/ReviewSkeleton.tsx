import { Skeleton } from '#ui/status/Skeleton.tsx';

/** Holds the place of a view that is loading. */
export const ReviewSkeleton = () => (
  <div className="flex flex-col gap-4 p-5" aria-busy>
    <Skeleton className="h-6 w-3/5" />
    <Skeleton className="h-10" />
    <Skeleton className="h-40" />
  </div>
);
