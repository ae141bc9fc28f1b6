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
import type { AssistantCapabilities } from '#features/account/capabilities/capabilityStore.ts';

export interface QuickStart {
  key: (typeof quickStarts)[number]['key'];
  icon: IconComponent;
  /** Sent as it is, sent about the latest meeting, or only begun, for the user to complete. */
  kind: 'send' | 'latestMeeting' | 'template';
  /** It can be done before anything was recorded. */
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

/** What the user may begin with, as far as the assistant can do it and there is anything that it is about. */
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
