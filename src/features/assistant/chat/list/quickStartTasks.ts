import {
  CalendarCheckIcon,
  CircleUserRoundIcon,
  FileTextIcon,
  GlobeIcon,
  type IconComponent,
  ListTodoIcon,
  MailIcon,
  NotebookPenIcon,
  PresentationIcon,
  SendIcon,
} from '#ui/icons/icons.ts';
import type { AssistantCapabilities } from '#features/account/assistant/capabilityStore.ts';

export interface QuickStartTask {
  key: (typeof tasks)[number]['key'];
  icon: IconComponent;
  /** Sent as it is, sent about the latest meeting, or only begun, for the user to complete. */
  kind: 'send' | 'latestMeeting' | 'template';
  needsAgent?: boolean;
  needsConnector?: string;
}

const tasks = [
  { key: 'weekly', icon: FileTextIcon, kind: 'send', needsAgent: true },
  { key: 'followUp', icon: MailIcon, kind: 'latestMeeting' },
  { key: 'prep', icon: NotebookPenIcon, kind: 'send' },
  { key: 'agenda', icon: CalendarCheckIcon, kind: 'send' },
  { key: 'person', icon: CircleUserRoundIcon, kind: 'template' },
  { key: 'slides', icon: PresentationIcon, kind: 'latestMeeting', needsAgent: true },
  { key: 'todos', icon: ListTodoIcon, kind: 'latestMeeting', needsAgent: true },
  { key: 'web', icon: GlobeIcon, kind: 'template', needsAgent: true },
  {
    key: 'feishu',
    icon: SendIcon,
    kind: 'latestMeeting',
    needsAgent: true,
    needsConnector: 'feishu',
  },
] as const;

/** What the user may begin with, as far as the assistant can do it. */
export const quickStartTasks = ({ agent, connectors }: AssistantCapabilities): QuickStartTask[] =>
  (tasks as readonly QuickStartTask[]).filter(
    ({ needsAgent, needsConnector }) =>
      (!needsAgent || agent) && (!needsConnector || connectors.includes(needsConnector)),
  );
