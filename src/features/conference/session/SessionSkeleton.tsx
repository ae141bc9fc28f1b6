/*
 * Fills the space of the heading and workspace while the session or its off-air part loads.
 */
import { Skeleton } from '#ui/status/Skeleton.tsx';

export function SessionSkeleton() {
  return (
    <>
      <Skeleton className="h-24" />
      <Skeleton className="h-96" />
    </>
  );
}
