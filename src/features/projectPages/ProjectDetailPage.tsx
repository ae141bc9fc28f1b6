/*
 * Picks the project tab to render from the URL. Two redirects run first, one to the project's
 * threads and one away from unknown tab names; whatever passes them is looked up in a table of tab
 * components and rendered inside the page frame, which hands the tab the project and a reload
 * function.
 */
import { Navigate, useParams } from 'react-router';
import { useAssistantCapabilities } from '#features/account/capabilities/assistantCapabilities.ts';
import { appRoutes } from '#routing/paths.ts';
import { ProjectFilesTab } from './files/ProjectFilesTab.tsx';
import { ProjectPageFrame } from './frame/ProjectPageFrame.tsx';
import { projectTabNames } from './frame/projectTabs.ts';
import { ProjectMeetingsTab } from './meetings/ProjectMeetingsTab.tsx';
import { ProjectMembersTab } from './members/ProjectMembersTab.tsx';
import { ProjectOverviewTab } from './overview/ProjectOverviewTab.tsx';
import { ProjectSettingsTab } from './settings/ProjectSettingsTab.tsx';

const tabs = {
  overview: ProjectOverviewTab,
  meetings: ProjectMeetingsTab,
  files: ProjectFilesTab,
  members: ProjectMembersTab,
  settings: ProjectSettingsTab,
};

/** Shows a tab of a project. Without a tab in the URL, redirects to the project's threads. */
export default function ProjectDetailPage() {
  const { projectId = '', tab } = useParams();
  const { known, projects: hasThreads } = useAssistantCapabilities();
  // While the capabilities aren't known yet, this redirects as if threads were available.
  if ((!tab || tab === 'chat') && (hasThreads || !known))
    return <Navigate replace to={appRoutes.projectThreads(projectId)} />;
  const name = projectTabNames.find((each) => each === tab);
  if (tab && !name) return <Navigate replace to={appRoutes.project(projectId)} />;

  // Reached with no tab or with `chat` only when threads are known to be unavailable; both then
  // show the overview.
  const shown = name && name !== 'chat' ? name : 'overview';
  const Tab = tabs[shown];
  return (
    <ProjectPageFrame key={projectId} projectId={projectId} tab={shown}>
      {(project, reload) => <Tab project={project} reload={reload} />}
    </ProjectPageFrame>
  );
}
