/*
 * Shows the loaded pages of a project's moments and lets the user add moments through a picker or
 * remove them after a question. The list lives in useProjectMeetings, while the saving state and
 * the dialog come from a single useProjectChanges call. Adding reloads the list afterwards,
 * whereas removing edits the loaded list in place. The rights are worked out here and reach the
 * rows as callbacks that are either set or undefined.
 */
import { useState } from 'react';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { canEditProject } from '#features/projects/projectRights.ts';
import { projectRecordingsApi } from '#features/projects/recordingsApi.ts';
import type { ProjectMomentRecord } from '#features/projects/records.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { CalendarIcon, LinkIcon } from '#ui/icons/icons.ts';
import { handleListKeyNav } from '#ui/list/handleListKeyNav.ts';
import { useFrameContext } from '#ui/page/frameContext.ts';
import { PageSection } from '#ui/page/PageSection.tsx';
import { LoadedView } from '#ui/status/LoadedView.tsx';
import { MoreButton } from '#ui/status/MoreButton.tsx';
import { useToast } from '#ui/toast/useToast.ts';
import type { ProjectTabProps } from '../frame/projectTabs.ts';
import { useProjectChanges } from '../frame/useProjectChanges.ts';
import { MeetingPicker } from './MeetingPicker.tsx';
import { ProjectMeetingRow } from './ProjectMeetingRow.tsx';
import { useProjectMeetings } from './useProjectMeetings.ts';

/** Lists the moments that members have added to the project. */
export function ProjectMeetingsTab({ project }: ProjectTabProps) {
  const { t } = useTranslation();
  const show = useToast();
  const { openMomentBeside } = useFrameContext();
  // Converted to a string for the comparison with linked_by.user_id. Without a user this is the
  // text 'undefined', which doesn't equal the undefined value of a moment without linked_by, so
  // mayChange stays false there.
  const userId = useAuthStore(({ user }) => String(user?.id));
  const [picking, setPicking] = useState(false);
  const { saving, change, changeIfSure, dialog } = useProjectChanges();
  const { project_id, name, role } = project;
  const reference = { id: project_id, name };
  const canEdit = canEditProject(role);
  // Someone who can't edit the project may still remove the moments they added themselves. A
  // moment without linked_by can only be removed by those who can edit.
  const mayChange = ({ linked_by }: ProjectMomentRecord) =>
    canEdit || linked_by?.user_id === userId;
  const meetings = useProjectMeetings(project);
  // Until the first page has loaded, there is no value, and the picker below gets an empty list.
  const { items = [], next_page_token } = meetings.value ?? {};

  // Passed to the picker, which hands over the chosen ids.
  const link = (momentIds: number[]) =>
    change({
      // The order matters: if adding fails, the error leaves this function before the picker is
      // closed, so the user can try again from there. The reload isn't awaited, so the change
      // counts as finished before the list is up to date.
      async work() {
        const linked = await projectRecordingsApi.addToProject(reference, momentIds);
        show(t('projects.meetings.linked', { count: linked.linked_count }), 'success');
        setPicking(false);
        void meetings.reload();
      },
      failed: 'projects.meetings.linkFailed',
    });

  const unlink = (meeting: ProjectMomentRecord) =>
    changeIfSure(
      {
        title: t('projects.meetings.unlinkTitle', {
          title: meeting.title || t('projects.meetings.untitled'),
        }),
        description: t('projects.meetings.unlinkDescription'),
        confirmLabel: t('projects.meetings.unlink'),
      },
      {
        // The row disappears only after the service has accepted the removal. Filtering by id
        // keeps the other loaded pages, and the spread keeps next_page_token, so loading more
        // continues from the same place.
        async work() {
          await projectRecordingsApi.takeFromProject(reference, [meeting.moment_id]);
          meetings.change((value) => ({
            ...value,
            items: value.items.filter(({ moment_id }) => moment_id !== meeting.moment_id),
          }));
        },
        done: 'projects.meetings.unlinked',
      },
    );

  // Gives undefined instead of a function if the frame offers no openMomentBeside, and the row
  // then leaves out its button.
  const open = (title: string, momentId: number) =>
    openMomentBeside && (() => openMomentBeside(momentId, title));
  return (
    <PageSection
      action={
        canEdit && (
          <Button variant="secondary" size="sm" onClick={() => setPicking(true)}>
            <LinkIcon size={15} />
            {t('projects.meetings.link')}
          </Button>
        )
      }
    >
      <LoadedView loaded={meetings} variant="inline" message={t('projects.meetings.loadFailed')}>
        {() =>
          items.length === 0 ? (
            <EmptyState
              compact
              icon={CalendarIcon}
              title={t('projects.meetings.empty')}
              hint={canEdit ? t('projects.meetings.emptyHint') : undefined}
            />
          ) : (
            // oxlint-disable-next-line jsx-a11y/no-noninteractive-element-interactions -- the keys come from its rows
            <ul
              aria-label={t('projects.detail.tabs.meetings')}
              className="vl-u2-list"
              onKeyDown={(event) => handleListKeyNav(event)}
            >
              {items.map((meeting) => (
                <ProjectMeetingRow
                  key={meeting.moment_id}
                  meeting={meeting}
                  onOpenBeside={open(meeting.title, meeting.moment_id)}
                  onUnlink={mayChange(meeting) ? () => void unlink(meeting) : undefined}
                />
              ))}
            </ul>
          )
        }
      </LoadedView>
      {next_page_token && (
        <MoreButton list={meetings} label={t('projects.loadMore')} disabled={saving} />
      )}
      <MeetingPicker
        open={picking}
        listed={items}
        linking={saving}
        onLink={(momentIds) => void link(momentIds)}
        onClose={() => setPicking(false)}
      />
      {dialog}
    </PageSection>
  );
}
