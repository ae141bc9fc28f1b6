import { SummarySkeleton } from '#features/summary/SummarySkeleton.tsx';
import type { SharedMomentView } from '#models/shares/shareMappers.ts';
import { Skeleton } from '#ui/status/Skeleton.tsx';

/** Shows the beginning of the summary while the full content loads. */
export function SharedContentStandIn({ share }: { share: SharedMomentView }) {
  return (
    <>
      {/* Keeps space for the tabs, so that the text doesn't move when they appear. */}
      <Skeleton className="h-9 w-full rounded-lg" />
      <div className="grid gap-8">
        {share.moment.summary && <p className="line-clamp-6">{share.moment.summary}</p>}
        <SummarySkeleton />
      </div>
    </>
  );
}
