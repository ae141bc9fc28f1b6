/*
 * Draws the list side of the timeline from a single workspace object, which owns the state and the
 * handlers. Its layout decides whether a rail with an expand button stands before the list,
 * whether the list acts as a drawer, and whether its edge can be dragged; the buttons pass presses
 * straight back to it. The list's container is rendered in every layout, while the filter row and
 * selection bar are left out on first use.
 */
import { useId } from 'react';
import { RecordingUploadQueuePopover } from '#features/upload/ui/RecordingUploadQueuePopover.tsx';
import { useTranslation } from '#i18n/texts.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { ResizeHandle } from '#ui/geometry/ResizeHandle.tsx';
import { PanelLeftCloseIcon, PanelLeftOpenIcon, PinIcon, PinOffIcon } from '#ui/icons/icons.ts';
import { useFocusBesideRemoved } from '#ui/list/useFocusBesideRemoved.ts';
import { PageHeader } from '#ui/page/PageHeader.tsx';
import { TimelineSelectionBar } from './selection/TimelineSelectionBar.tsx';
import { TimelineContent } from './TimelineContent.tsx';
import { TimelineFilterRow } from './TimelineFilterRow.tsx';
import type { TimelineWorkspace } from './useTimelineWorkspace.ts';

interface PaneProps {
  workspace: TimelineWorkspace;
}

/**
 * The pin button appears only while the list is pinned or open as a drawer; collapsing is offered
 * in either case. Label and icon name the action, not the state: a pinned list shows PinOffIcon
 * and the unpin label.
 */
function PlaceButtons({ workspace: { layout } }: PaneProps) {
  const { t } = useTranslation();
  const { pinned, drawerOpen } = layout;
  const tool = 'vl-timeline-tool vl-u2-desktop-only vl-reach';
  return (
    <>
      {(drawerOpen || pinned) && (
        <IconButton
          className={tool}
          aria-label={t(pinned ? 'timeline.unpinList' : 'timeline.pinList')}
          aria-pressed={pinned}
          onClick={layout.togglePin}
        >
          {pinned ? <PinOffIcon size={17} /> : <PinIcon size={17} />}
        </IconButton>
      )}
      <IconButton
        className={tool}
        aria-label={t('timeline.collapseList')}
        onClick={layout.collapse}
      >
        <PanelLeftCloseIcon size={17} />
      </IconButton>
    </>
  );
}

/** Renders the list beside the open moment, with its buttons and filters. */
export function TimelineListPane({ workspace }: PaneProps) {
  const { t } = useTranslation();
  // Ties the rail button's aria-controls to the list's container, which exists even while
  // collapsed, so the reference has a target.
  const panelId = useId();
  const { layout, filter, selection, isFirstUse, fullEmptyCanvas } = workspace;
  // The insideDrawer props go on both the rail and the list, because the two are siblings and
  // neither contains the other's clicks.
  const { drawerOpen, isDrawer, insideDrawer } = layout;
  // Takes the same ref as the scroll container below, so it watches the element that holds the
  // rows.
  useFocusBesideRemoved(workspace.list);
  return (
    <>
      {layout.layout === 'collapsed' && (
        <div className="vl-timeline__rail" {...insideDrawer}>
          <IconButton
            ref={layout.railButton}
            className="vl-timeline-tool vl-reach"
            aria-label={t('timeline.expandList')}
            aria-expanded={drawerOpen}
            aria-controls={panelId}
            onClick={layout.pressRail}
          >
            <PanelLeftOpenIcon size={17} />
          </IconButton>
        </div>
      )}
      <div
        id={panelId}
        className="vl-timeline__list"
        data-drawer={isDrawer ? (drawerOpen ? 'open' : 'closed') : undefined}
        role={drawerOpen ? 'region' : undefined}
        aria-label={drawerOpen ? t('timeline.title') : undefined}
        {...insideDrawer}
      >
        <div className="vl-timeline__head">
          <PageHeader
            title={t('timeline.title')}
            actions={
              <>
                <RecordingUploadQueuePopover />
                {!fullEmptyCanvas && <PlaceButtons workspace={workspace} />}
              </>
            }
          />
          {!isFirstUse && <TimelineFilterRow filter={filter} selection={selection} />}
          {!isFirstUse && <TimelineSelectionBar selection={selection} entry={false} />}
        </div>
        <div ref={workspace.list} className="vl-timeline__scroll" data-scroll-region="">
          <TimelineContent workspace={workspace} />
        </div>
        {layout.wide && layout.layout === 'split' && (
          <ResizeHandle edge="end" label={t('ui2.timeline.resizeList')} {...layout.listWidth} />
        )}
      </div>
    </>
  );
}
