import { SummarySkeleton } from '#features/summary/SummarySkeleton.tsx';
import type { SharedMomentView } from '#models/shares/shareMappers.ts';
import type { StandInProps } from '#ui/page/lazyPart.tsx';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import { Skeleton } from '#ui/status/Skeleton.tsx';

interface SharedContentStandInProps extends Partial<StandInProps> {
  share: SharedMomentView;
}

/** The first words of a moment, until the rest can be drawn. */
export function SharedContentStandIn({ share, failure, onRetry }: SharedContentStandInProps) {
  if (failure) return <LoadFailedView variant="inline" cause={failure} onRetry={onRetry} />;
  return (
    <>
      {/* The choice between summary and transcript will come here: what is being read stays in its place. */}
      <Skeleton className="h-9 w-full rounded-lg" />
      <div className="grid gap-8">
        {share.moment.summary && <p className="line-clamp-6">{share.moment.summary}</p>}
        <SummarySkeleton />
      </div>
    </>
  );
}
