import { SummarySkeleton } from '#features/summary/SummarySkeleton.tsx';
import { lazyPart } from '#ui/page/lazyPart.tsx';

/** What was summed up while the recording ran. Few moments still show it. */
export const PastLiveSummary = lazyPart(
  'past-live-summary',
  async () => (await import('#features/summary/liveView/LiveSummaryPane.tsx')).LiveSummaryPane,
  () => <SummarySkeleton />,
);
