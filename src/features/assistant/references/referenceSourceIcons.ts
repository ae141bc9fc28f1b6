/*
 * Maps each kind of chat reference to the icon that represents it.
 */
import {
  BookOpenTextIcon,
  DatabaseIcon,
  FlagIcon,
  GlobeIcon,
  type IconComponent,
  ListTodoIcon,
  MessageSquareTextIcon,
  NotebookPenIcon,
  NotebookTextIcon,
  UsersRoundIcon,
} from '#ui/icons/icons.ts';
import type { ProfileChatReference } from '../chat/records.ts';

/**
 * The `Record` type demands an entry for every source kind, so adding a kind without an icon fails
 * type checking.
 */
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
