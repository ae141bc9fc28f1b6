import { useEffect, useRef } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { FileTextIcon } from '#ui/icons/icons.ts';
import { type StandInProps, lazyPart } from '#ui/page/lazyPart.tsx';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import './timeline.css';
import type { MomentPageProps } from '../detail/momentPageProps.ts';
import { MomentDetailSkeleton } from './MomentDetailSkeleton.tsx';
import { TimelineListPane } from './TimelineListPane.tsx';
import { type TimelineWorkspace, useTimelineWorkspace } from './useTimelineWorkspace.ts';

const StandIn = ({ failure, onRetry, variant }: StandInProps & MomentPageProps) =>
  failure === undefined ? (
    <MomentDetailSkeleton variant={variant} />
  ) : (
    <div className="grid flex-1 place-content-center">
      <LoadFailedView cause={failure} onRetry={onRetry} />
    </div>
  );

/** The page of the selected moment. Its code is loaded on demand. */
const TimelineDetail = lazyPart(
  'timeline-detail',
  async () => (await import('../detail/MomentPage.tsx')).default,
  StandIn,
);

interface DetailPaneProps {
  workspace: TimelineWorkspace;
  isPage: boolean;
}

function DetailPane({ workspace: { selectedId, layout }, isPage }: DetailPaneProps) {
  const { t } = useTranslation();
  const pane = useRef<HTMLDivElement>(null);
  useEffect(() => {
    pane.current!.scrollLeft = 0;
  }, [selectedId]);
  return (
    <div ref={pane} className={isPage ? 'contents' : 'vl-timeline__detail'}>
      {selectedId === undefined ? (
        <EmptyState
          icon={FileTextIcon}
          title={t('timeline.selectOne')}
          hint={t('timeline.selectOneHint')}
        />
      ) : (
        <TimelineDetail
          momentId={selectedId}
          variant={isPage ? 'page' : 'embedded'}
          {...(!isPage && layout.contents)}
        />
      )}
    </div>
  );
}

/** Renders the user's moments by day, with the selected moment beside the list. */
export default function TimelinePage() {
  const workspace = useTimelineWorkspace();
  const { selectedId, layout, fullEmptyCanvas } = workspace;
  // On a narrow screen, the moment fills the page. Its component stays mounted when a phone is rotated, so that
  // playback continues.
  const isPage = !layout.wide && selectedId !== undefined;
  return (
    <div
      ref={isPage ? undefined : layout.measurePage}
      className={isPage ? 'contents' : 'vl-timeline'}
      data-wide={layout.wide || undefined}
      data-layout={layout.layout}
      data-constrained={layout.constrained || undefined}
      style={{ '--vl-u2-timeline-list-w': `${layout.listWidth.width}px` }}
    >
      {!isPage && <TimelineListPane workspace={workspace} />}
      {(isPage || (layout.wide && !fullEmptyCanvas)) && (
        <DetailPane workspace={workspace} isPage={isPage} />
      )}
      {/* Treat clicks in these dialogs as clicks in the drawer, so that the drawer stays open. */}
      <div className="contents" {...layout.insideDrawer}>
        {workspace.deleteDialog}
        {workspace.selection.dialog}
      </div>
    </div>
  );
}
