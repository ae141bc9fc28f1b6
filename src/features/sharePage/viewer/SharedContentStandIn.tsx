import { SummarySkeleton } from '#features/summary/SummarySkeleton.tsx';
import type { SharedMomentView } from '#models/shares/shareMappers.ts';
import type { StandInProps } from '#ui/page/lazyPart.tsx';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import { Skeleton } from '#ui/status/Skeleton.tsx';

interface SharedContentStandInProps extends Partial<StandInProps> {
  share: SharedMomentView;
}

/** Shows the beginning of the summary while the full content loads, or an error if it can't be loaded. */
export function SharedContentStandIn({ share, failure, onRetry }: SharedContentStandInProps) {
  if (failure) return <LoadFailedView variant="inline" cause={failure} onRetry={onRetry} />;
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
