/*
 * Renders the buttons that list, start and save threads and lead to the assistant's settings or
 * the projects. The chat's place decides the look and the choice: kind `page` gets text labels and
 * a project button, other kinds get bare icons. The history button opens a sheet with the same
 * `ThreadList` that can stand beside the chat, so `railed` hides it together with the button for a
 * new thread. Choosing a thread in the sheet closes it.
 */
import { useState } from 'react';
import { useNavigate } from 'react-router';
import {
  hasAssistantSettings,
  useAssistantCapabilities,
} from '#features/account/capabilities/assistantCapabilities.ts';
import { useTranslation } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
import { Button } from '#ui/base/Button.tsx';
import {
  FolderIcon,
  HistoryIcon,
  type IconComponent,
  SettingsIcon,
  SquarePenIcon,
} from '#ui/icons/icons.ts';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { useChatStore } from '../chatStore.ts';
import type { ChatPlace } from '../place.ts';
import { threadsOfProject, visibleThreads } from '../threads/threadLists.ts';
import { useActiveThread } from '../threads/useActiveThread.ts';
import { SaveAsMomentButton } from './SaveAsMomentButton.tsx';
import { ThreadList } from './ThreadList.tsx';
import { ThreadProjectMenu } from './ThreadProjectMenu.tsx';
import { useThreadChoice } from './useThreadChoice.ts';

interface ActionProps {
  icon: IconComponent;
  /**
   * Also serves as the accessible name, because the visible text is missing without `labelled` and
   * hidden on narrow screens.
   */
  label: string;
  /** Shows the label beside the icon on wide screens. */
  labelled: boolean;
  disabled?: boolean;
  onClick: () => void;
}

const Action = ({ icon: Icon, label, labelled, disabled, onClick }: ActionProps) => (
  <Button
    variant="ghost"
    size={labelled ? 'sm' : 'icon-sm'}
    aria-label={label}
    tooltip
    disabled={disabled}
    onClick={onClick}
  >
    <Icon size={17} />
    {labelled && <span className="max-lg:hidden">{label}</span>}
  </Button>
);

interface ChatActionsProps {
  place: ChatPlace;
  /** Set when the list of threads is shown beside the chat. */
  railed: boolean;
}

/** Shows the buttons of a chat outside the workspace. */
export function ChatActions({ place, railed }: ChatActionsProps) {
  const { t } = useTranslation();
  const navigate = useNavigate();
  const capabilities = useAssistantCapabilities();
  const [listOpen, setListOpen] = useState(false);
  const { kind, projectId } = place;
  // Also selects the project button further down: a page with a project gets its menu, and a page
  // without one gets a link to the projects.
  const labelled = kind === 'page';
  const choice = useThreadChoice(place);
  // The selector returns a boolean, so a new message or title doesn't render the buttons again.
  // They change when the list turns from empty to filled or back.
  const hasThreads = useChatStore(
    (state) => threadsOfProject(visibleThreads(state), projectId).length > 0,
  );
  // Blocks the button for a new thread while the active thread is being prepared. The history
  // stays usable meanwhile.
  const { preparing } = useActiveThread();
  return (
    <>
      {!railed && hasThreads && (
        <Action
          labelled={labelled}
          icon={HistoryIcon}
          label={t('chat.sessionHistory')}
          onClick={() => setListOpen(true)}
        />
      )}
      {!railed && (
        <Action
          labelled={labelled}
          icon={SquarePenIcon}
          label={t('chat.newSession')}
          disabled={preparing}
          onClick={choice.begin}
        />
      )}
      <SaveAsMomentButton labelled={labelled} />
      {hasAssistantSettings(capabilities) && (
        <Action
          labelled={labelled}
          icon={SettingsIcon}
          label={t('assistant.settings.title')}
          onClick={() => void navigate(appRoutes.assistantSettings)}
        />
      )}
      {labelled && projectId && <ThreadProjectMenu key={projectId} projectId={projectId} />}
      {labelled && !projectId && (
        <Action
          labelled={labelled}
          icon={FolderIcon}
          label={t('projects.title')}
          onClick={() => void navigate(appRoutes.projects)}
        />
      )}
      <FloatingSheet
        open={listOpen}
        title={t('chat.sessions')}
        width={440}
        onClose={() => setListOpen(false)}
      >
        <ThreadList place={place} onChosen={() => setListOpen(false)} />
      </FloatingSheet>
    </>
  );
}
