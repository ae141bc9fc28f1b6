import { Skeleton } from '#ui/status/Skeleton.tsx';

/** Stands in for a session that is loading. */
export function SessionSkeleton() {
  return (
    <>
      <Skeleton className="h-24" />
      <Skeleton className="h-96" />
    </>
  );
}
