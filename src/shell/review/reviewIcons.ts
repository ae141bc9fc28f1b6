import type { ProfileChatReference } from '#features/assistant/chat/records.ts';
import {
  BookOpenTextIcon,
  CalendarDaysIcon,
  DatabaseIcon,
  FileTextIcon,
  FlagIcon,
  FolderOpenIcon,
  GitCompareArrowsIcon,
  GlobeIcon,
  type IconComponent,
  ListTodoIcon,
  MessageSquareTextIcon,
  NotebookPenIcon,
  NotebookTextIcon,
  UsersRoundIcon,
} from '#ui/icons/icons.ts';
import type { ReviewItem } from '../layout/reviewItems.ts';

export const reviewKindIcons: Record<ReviewItem['kind'], IconComponent> = {
  liveRecording: CalendarDaysIcon,
  artifact: FileTextIcon,
  moment: CalendarDaysIcon,
  file: FolderOpenIcon,
  diff: GitCompareArrowsIcon,
  sources: BookOpenTextIcon,
};

export const referenceSourceIcons: Record<ProfileChatReference['source'], IconComponent> = {
  chat: MessageSquareTextIcon,
  vorlane_moment: NotebookTextIcon,
  pellumo_reading: BookOpenTextIcon,
  manual: NotebookPenIcon,
  vorlane_profile_goal: FlagIcon,
  vorlane_user_todo: ListTodoIcon,
  vorlane_profile_relation: UsersRoundIcon,
  open_web: GlobeIcon,
  unknown: DatabaseIcon,
};
