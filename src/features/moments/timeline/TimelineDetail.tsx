/*
 * Loads the detail page's code on demand and fills its place until then.
 */
import { lazyPart, type StandInProps } from '#ui/page/lazyPart.tsx';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import type { MeetingDetailProps } from '../detail/summary/useTableOfContents.ts';
import { MomentDetailSkeleton } from './MomentDetailSkeleton.tsx';

/**
 * `failure` stays undefined while the code is loading, which selects the skeleton in the variant
 * of the page; afterwards a failure offers `onRetry`.
 */
const StandIn = ({ failure, onRetry, variant }: StandInProps & MeetingDetailProps) =>
  failure === undefined ? (
    <MomentDetailSkeleton variant={variant} />
  ) : (
    <div className="grid flex-1 place-content-center">
      <LoadFailedView cause={failure} onRetry={onRetry} />
    </div>
  );

/** The moment that was chosen in the timeline. */
export const TimelineDetail = lazyPart(
  'timeline-detail',
  async () => (await import('../detail/MeetingDetail.tsx')).default,
  StandIn,
);
