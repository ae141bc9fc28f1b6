import { readProjectMoments } from '#features/moments/colleagueMoments.ts';
import type { ProjectMomentRecord, ProjectRecord } from '#features/projects/records.ts';
import type { CursorPage } from '#transport/calls/pages.ts';
import { isNobodyWriting } from '#ui/environment/isNobodyWriting.ts';
import { useRevalidation } from '#ui/environment/revalidateOnReturn.ts';
import { useOnChange } from '#ui/environment/useOnChange.ts';
import { useLoadedList } from '#ui/status/useLoadedList.ts';

/** Loads the moments of a project page by page. Refreshes the first page, because other members may change the list. */
export function useProjectMeetings(project: ProjectRecord) {
  const meetings = useLoadedList(
    project.project_id,
    (loadedPage?: CursorPage<ProjectMomentRecord>) =>
      readProjectMoments(project, loadedPage?.next_page_token),
    ({ moment_id }) => moment_id,
  );
  const { hasLoadedMore, refresh } = meetings;
  useRevalidation(refresh, {
    eachMinute: true,
    canRefresh: () => isNobodyWriting() && !hasLoadedMore,
  });
  // The count changes when other members add moments, and when offline recordings are uploaded and added.
  useOnChange(project.linked_moment_count, () => {
    if (!hasLoadedMore) void refresh();
  });
  return meetings;
}
