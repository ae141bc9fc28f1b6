/*
 * Renders the dropdown menu of a project: an item that starts a recording, a link to its threads
 * if the assistant supports them, one link for each tab, and a link to its files in the cloud. The
 * rights come from the project store and the state of the recorder from its own store, so the
 * recording item is enabled or disabled as they change. All items lead to another route; even the
 * recording is started by navigating to the recording page with a special state.
 */
import { Link, useNavigate } from 'react-router';
import { useAssistantCapabilities } from '#features/account/capabilities/assistantCapabilities.ts';
import { isRecordingUnderWay } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { useTranslation } from '#i18n/texts.ts';
import { startRecordingState } from '#routing/intents.ts';
import { appRoutes } from '#routing/paths.ts';
import { Button } from '#ui/base/Button.tsx';
import { DropdownMenu } from '#ui/common/DropdownMenu.tsx';
import {
  CloudIcon,
  FileTextIcon,
  FolderClosedIcon,
  LayoutDashboardIcon,
  MessageCircleIcon,
  MicIcon,
  SettingsIcon,
  UsersIcon,
  VideoIcon,
} from '#ui/icons/icons.ts';
import { useProjectStore } from './projectStore.ts';

/**
 * The order of the keys is the order of the links. Each key also serves as the tab in the route
 * and as the end of a translation key, so `files` is labelled by `projects.detail.tabs.files`. A
 * new tab needs all three.
 */
const tabs = {
  files: FileTextIcon,
  meetings: VideoIcon,
  members: UsersIcon,
  overview: LayoutDashboardIcon,
  settings: SettingsIcon,
};
/**
 * `Object.keys` is typed as `string[]`, and the cast restores the exact keys that the route and
 * the translations need.
 */
const tabNames = Object.keys(tabs) as (keyof typeof tabs)[];

/** Shows a menu with links to the pages of a project, and an item that starts a recording for the project. */
export function ProjectMenu({ projectId }: { projectId: string }) {
  const { t } = useTranslation();
  const navigate = useNavigate();
  const { projects: hasThreads } = useAssistantCapabilities();
  // Undefined as long as the store doesn't hold the project. Selecting only the role avoids a
  // render when other fields of the project change.
  const role = useProjectStore(({ projects }) => projects[projectId]?.role);
  const isRecording = useRecorderStore(isRecordingUnderWay);

  function record(): void {
    // The query names the project, while the intent to start travels in the navigation state and
    // so doesn't appear in the address.
    const query = new URLSearchParams({ project: projectId });
    void navigate(`${appRoutes.record}?${query}`, { state: startRecordingState() });
  }

  const label = t('projects.workspace.menu');
  return (
    <DropdownMenu.Root>
      <DropdownMenu.Trigger>
        <Button variant="ghost" size="icon-sm" aria-label={label} tooltip>
          <FolderClosedIcon size={18} />
        </Button>
      </DropdownMenu.Trigger>
      <DropdownMenu.Content align="end">
        <DropdownMenu.Item disabled={isRecording || role === 'viewer'} onSelect={record}>
          <MicIcon />
          {t('ui2.shell.meeting.startProject')}
        </DropdownMenu.Item>
        {hasThreads && (
          <DropdownMenu.Item asChild>
            <Link to={appRoutes.projectThreads(projectId)}>
              <MessageCircleIcon />
              {t('projects.workspace.chat')}
            </Link>
          </DropdownMenu.Item>
        )}
        <DropdownMenu.Separator />
        {tabNames.map((tab) => {
          // JSX treats a lowercase tag as an HTML element, so the icon needs a capitalized
          // variable.
          const Icon = tabs[tab];
          return (
            <DropdownMenu.Item key={tab} asChild>
              <Link to={appRoutes.project(projectId, tab)}>
                <Icon />
                {t(`projects.detail.tabs.${tab}`)}
              </Link>
            </DropdownMenu.Item>
          );
        })}
        <DropdownMenu.Separator />
        <DropdownMenu.Item asChild>
          <Link to={`${appRoutes.project(projectId, 'files')}?source=cloud`}>
            <CloudIcon />
            {t('projects.workspace.cloudSync')}
          </Link>
        </DropdownMenu.Item>
      </DropdownMenu.Content>
    </DropdownMenu.Root>
  );
}
