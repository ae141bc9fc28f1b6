/*
 * Maps each kind of review item to its icon; the `Record` type makes a kind without an icon a
 * compile error.
 */
import {
  BookOpenTextIcon,
  CalendarDaysIcon,
  FileTextIcon,
  FolderOpenIcon,
  GitCompareArrowsIcon,
  type IconComponent,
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
