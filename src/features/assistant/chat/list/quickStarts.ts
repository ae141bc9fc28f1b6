import type { AssistantCapabilities } from '#features/account/capabilities/capabilityStore.ts';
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

export interface QuickStart {
  key: (typeof quickStarts)[number]['key'];
  icon: IconComponent;
  /**
   * `send` sends the prompt, `latestMeeting` attaches the latest meeting first, and `template` only puts the prompt
   * into the text field.
   */
  kind: 'send' | 'latestMeeting' | 'template';
  /** Set for tasks that need no recordings. */
  forNewcomers?: boolean;
  needsAgent?: boolean;
  needsConnector?: string;
}

const quickStarts = [
  { key: 'weekly', icon: FileTextIcon, kind: 'send', needsAgent: true },
  { key: 'followUp', icon: MailIcon, kind: 'latestMeeting' },
  { key: 'prep', icon: NotebookPenIcon, kind: 'send' },
  { key: 'agenda', icon: CalendarCheckIcon, kind: 'send', forNewcomers: true },
  { key: 'person', icon: CircleUserRoundIcon, kind: 'template' },
  { key: 'slides', icon: PresentationIcon, kind: 'latestMeeting', needsAgent: true },
  { key: 'todos', icon: ListTodoIcon, kind: 'latestMeeting', needsAgent: true },
  { key: 'web', icon: GlobeIcon, kind: 'template', forNewcomers: true, needsAgent: true },
  {
    key: 'feishu',
    icon: SendIcon,
    kind: 'latestMeeting',
    needsAgent: true,
    needsConnector: 'feishu',
  },
] as const;

/** Returns the tasks that the assistant can do for this user. Most tasks need a recording. */
export const offeredQuickStarts = (
  { agent, connectors }: AssistantCapabilities,
  hasRecordings: boolean,
): QuickStart[] =>
  (quickStarts as readonly QuickStart[]).filter(
    ({ forNewcomers, needsAgent, needsConnector }) =>
      (forNewcomers || hasRecordings) &&
      (!needsAgent || agent) &&
      (!needsConnector || connectors.includes(needsConnector)),
  );
