/*
 * Lays out a moment page from the workspace and the parts that its caller passes in. The same
 * frame serves a full page and an embedded view, and `variant` and `mobileHeader` decide which
 * navigation and buttons appear. Ways back depend on the owner: the user's own moments lead to the
 * timeline, others to the projects.
 */
import type { MouseEvent, ReactNode } from 'react';
import { createPortal } from 'react-dom';
import { useLocation, useNavigate } from 'react-router';
import { formatDateTime, formatDateTimeHere } from '#i18n/dates.ts';
import { useTranslation } from '#i18n/texts.ts';
import { goBackTo } from '#routing/navigation.ts';
import { appRoutes } from '#routing/paths.ts';
import { staysHere } from '#ui/environment/staysHere.ts';
import { useTabletOrWider } from '#ui/environment/tabletOrWider.ts';
import { MessagesSquareIcon, PanelRightOpenIcon } from '#ui/icons/icons.ts';
import { useFocusAfterEditing } from '#ui/markdownEditor/useFocusAfterEditing.ts';
import { BackButton } from '#ui/page/BackButton.tsx';
import { useFrameContext } from '#ui/page/frameContext.ts';
import { PageFrame } from '#ui/page/PageFrame.tsx';
import { PageHeader } from '#ui/page/PageHeader.tsx';
import { detailHeaderTitle } from './header/detailHeaderTitle.ts';
import { DetailTitle } from './header/DetailTitle.tsx';
import { DetailToggle } from './header/DetailToggle.tsx';
import { markStuckToolbar } from './header/markStuckToolbar.ts';
import type { MomentWorkspace } from './useMomentWorkspace.ts';
import '#ui/page/compactHeader.css';
import './detail.css';

interface DetailFrameProps {
  workspace: MomentWorkspace;
  playback: ReactNode;
  tabs?: ReactNode;
  /**
   * Shown in the page header, or moved into the mobile header if there is one, but never in both.
   */
  actions?: ReactNode;
  /** Starts a chat with the assistant about the moment. */
  onDiscuss?: () => void;
  attachments?: ReactNode;
  status?: ReactNode;
  dialogs?: ReactNode;
  children: ReactNode;
}

/** Renders the frame of a moment page: title, actions, tabs and player. */
export function DetailFrame({
  workspace,
  playback,
  tabs,
  actions,
  onDiscuss,
  attachments,
  status,
  dialogs,
  children,
}: DetailFrameProps) {
  const { t } = useTranslation();
  const navigate = useNavigate();
  const { inWorkspace, openMomentBeside } = useFrameContext();
  const { moment, isOwn, variant, mobileHeader } = workspace;
  const { editingTitle } = workspace.title;
  const isPage = variant === 'page';
  // The date in the header is `occurred_at`, or `created_at` if the moment has no such time.
  // Ownership selects the formatter.
  const format = isOwn ? formatDateTime : formatDateTimeHere;
  const tabletOrWider = useTabletOrWider();
  // Hide the breadcrumb while the title is being edited, to make space, and for a colleague's moment, which isn't in
  // the timeline.
  const showsBreadcrumb = inWorkspace && isPage && isOwn && !(editingTitle && tabletOrWider);
  // The navigation state is null when the page was opened directly, so both defaults are needed:
  // the moment then counts as not opened from the timeline.
  const { isFromTimeline = false } = (useLocation().state ?? {}) as { isFromTimeline?: boolean };
  /** Goes back to the list from which the user has opened the moment, so that it keeps its search and its place. */
  function returnToList(event: MouseEvent) {
    // Returning early leaves the click to the breadcrumb link, which opens the timeline by its
    // address.
    if (!isFromTimeline || !staysHere(event)) return;
    // Stops the link from adding a new timeline entry, since going back one step reaches the
    // existing one. `detail` counts clicks: a single click gives 1 and a key press 0, so both go
    // back, while the second click of a double click gives 2 and is only swallowed.
    event.preventDefault();
    // The second click of a double click would leave the list, too.
    if (event.detail < 2) void navigate(-1);
  }
  // One element serves as both `title` and `titleSlot`, and the slot is filled only during
  // editing.
  const title = <DetailTitle workspace={workspace} />;
  // The selector points to the button in the heading, and is passed only while the title is being
  // edited.
  useFocusAfterEditing(workspace.rootRef, editingTitle ? 'h1 button' : undefined);
  // This becomes a function only if the moment is loaded and the frame can open one beside it.
  // Otherwise it is falsy, which also hides the button. The stored title is used when the header
  // title is empty.
  const openBeside =
    moment &&
    openMomentBeside &&
    (() => openMomentBeside(moment.id, detailHeaderTitle(workspace) || moment.title));
  // With a mobile header, the back button and the discuss and open-beside buttons are left out,
  // and only `actions` move there through the portal. `data-embedded` is an empty attribute
  // outside the page variant, and is absent on a page. `markStuckToolbar` is passed as a ref
  // directly, because a new inline function would be detached and attached again in each render.
  return (
    <div ref={workspace.rootRef} className="vl-detail" data-embedded={isPage ? undefined : ''}>
      {mobileHeader && actions && createPortal(actions, mobileHeader)}
      <PageFrame>
        <PageHeader
          className="vl-compact-header"
          title={title}
          titleText={detailHeaderTitle(workspace)}
          titleSlot={editingTitle ? title : undefined}
          description={moment && format(moment.occurred_at ?? moment.created_at)}
          leading={
            isPage &&
            !mobileHeader && (
              <BackButton
                label={t('common.back')}
                onClick={() =>
                  isOwn ? void navigate(appRoutes.timeline) : goBackTo(appRoutes.projects)
                }
              />
            )
          }
          breadcrumb={
            showsBreadcrumb
              ? [{ label: t('timeline.title'), to: appRoutes.timeline, onClick: returnToList }]
              : []
          }
          actions={
            !mobileHeader && (
              <>
                {onDiscuss && (
                  <DetailToggle label={t('ui2.shell.meeting.discuss')} onClick={onDiscuss}>
                    <MessagesSquareIcon size={18} />
                  </DetailToggle>
                )}
                {openBeside && (
                  <DetailToggle label={t('ui2.shellPages.openInReviewShort')} onClick={openBeside}>
                    <PanelRightOpenIcon size={18} />
                  </DetailToggle>
                )}
                {actions}
              </>
            )
          }
        />
        <div ref={markStuckToolbar} aria-hidden />
        <div data-detail-toolbar="" className="vl-detail__toolbar">
          {tabs}
          {playback}
        </div>
        {attachments}
        {status}
        <div className="vl-detail__reading">{children}</div>
      </PageFrame>
      {dialogs}
    </div>
  );
}
