/*
 * Shows the live summary pane, whose code is imported on demand, with the settings that suit the
 * summary tab; the caller supplies the summary and the function that jumps to a segment.
 */
import type { ComponentProps } from 'react';
import { SummarySkeleton } from '#features/summary/SummarySkeleton.tsx';
import { useTranslation } from '#i18n/texts.ts';
import { lazyPart } from '#ui/page/lazyPart.tsx';

/**
 * The type of this component also defines the props of PastLiveSummary.
 */
const Pane = lazyPart(
  'past-live-summary',
  async () => (await import('#features/summary/liveView/LiveSummaryPane.tsx')).LiveSummaryPane,
  () => <SummarySkeleton />,
);

/** Shows the live summary of a recording while there is no final summary. */
export function PastLiveSummary(
  shown: Pick<ComponentProps<typeof Pane>, 'summary' | 'onJumpToSegment'>,
) {
  const { t } = useTranslation();
  return (
    <Pane
      {...shown}
      segments={[]}
      live
      surface={false}
      variant="document"
      pendingLabel={t('detail.progressiveSummaryPending')}
    />
  );
}
