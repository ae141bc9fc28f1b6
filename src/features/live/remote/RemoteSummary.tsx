/*
 * Shows the live summary with a button that asks the parent for the full view. The summary and the
 * segments are deferred, so React can draw urgent updates first and show the older values here for
 * a moment.
 */
import { memo, useDeferredValue } from 'react';
import { SourceJumpProvider } from '#features/summary/evidence/SourceJumpProvider.tsx';
import { LiveSummaryPane } from '#features/summary/liveView/LiveSummaryPane.tsx';
import { useTranslation } from '#i18n/texts.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { Maximize2Icon } from '#ui/icons/icons.ts';
import type { ConferenceLiveState } from '../events/liveState.ts';

interface RemoteSummaryProps extends Pick<ConferenceLiveState, 'summary' | 'segments'> {
  live: boolean;
  /**
   * The parent must pass both callbacks with a stable identity, or the memo has no effect. Partial
   * text is left out of the props, so a change of it alone doesn't reach this component.
   */
  onJumpToSegment: (segmentId: string) => void;
  onFocus: () => void;
}

/** Memoized, so that the summary doesn't render again with every spoken word. */
export const RemoteSummary = memo(function RemoteSummary({
  summary,
  segments,
  live,
  onJumpToSegment,
  onFocus,
}: RemoteSummaryProps) {
  const { t } = useTranslation();
  return (
    <SourceJumpProvider jump={null}>
      <LiveSummaryPane
        summary={useDeferredValue(summary)}
        segments={useDeferredValue(segments)}
        live={live}
        onJumpToSegment={onJumpToSegment}
        surface={false}
        action={
          <IconButton aria-label={t('record.liveSummaryFullscreen')} onClick={onFocus}>
            <Maximize2Icon size={16} />
          </IconButton>
        }
      />
    </SourceJumpProvider>
  );
});
