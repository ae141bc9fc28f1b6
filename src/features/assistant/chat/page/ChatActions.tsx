import { useState } from 'react';
import { useNavigate } from 'react-router';
import {
  hasAssistantSettings,
  useAssistantCapabilities,
} from '#features/account/assistant/assistantCapabilities.ts';
import { appRoutes } from '#routing/paths.ts';
import { useTranslation } from '#texts/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import {
  FolderIcon,
  HistoryIcon,
  type IconComponent,
  SettingsIcon,
  SquarePenIcon,
} from '#ui/icons/icons.ts';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import type { ChatWorkspace } from '../workspace.ts';
import { SaveAsMomentButton } from './SaveAsMomentButton.tsx';
import { ThreadList } from './ThreadList.tsx';
import { beginThread } from './beginThread.ts';

interface ActionProps {
  icon: IconComponent;
  label: string;
  disabled?: boolean;
  onClick: () => void;
}

const Action = ({ icon: Icon, label, disabled, onClick }: ActionProps) => (
  <Button
    variant="ghost"
    size="icon-sm"
    aria-label={label}
    tooltip={label}
    disabled={disabled}
    onClick={onClick}
  >
    <Icon size={17} />
  </Button>
);

interface ChatActionsProps {
  workspace: ChatWorkspace;
  /** The threads are listed beside the page. */
  railed: boolean;
}

/** What can be done from a chat outside the workspace. */
export function ChatActions({ workspace, railed }: ChatActionsProps) {
  const { t } = useTranslation();
  const navigate = useNavigate();
  const capabilities = useAssistantCapabilities();
  const [listOpen, setListOpen] = useState(false);
  const { kind, projectId } = workspace.place;
  return (
    <>
      {!railed && (
        <>
          <Action
            icon={HistoryIcon}
            label={t('chat.sessionHistory')}
            onClick={() => setListOpen(true)}
          />
          <Action
            icon={SquarePenIcon}
            label={t('chat.newSession')}
            onClick={() => beginThread(projectId)}
          />
        </>
      )}
      <SaveAsMomentButton workspace={workspace} />
      {hasAssistantSettings(capabilities) && (
        <Action
          icon={SettingsIcon}
          label={t('assistant.settings.title')}
          onClick={() => void navigate(appRoutes.assistantSettings)}
        />
      )}
      {kind === 'page' && !projectId && (
        <Action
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
        <ThreadList projectId={projectId} onChosen={() => setListOpen(false)} />
      </FloatingSheet>
    </>
  );
}
