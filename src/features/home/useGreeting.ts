import { getUserDisplayName } from '#features/account/user/displayName.ts';
import { useTimelyText } from '#ui/environment/useTimelyText.ts';
import { greetingFor } from './greeting.ts';
import type { RecordHomeModel } from './useRecordHome.ts';

/** Greets the user, also in the evening on a page that was opened in the morning. */
export const useGreeting = ({ user }: RecordHomeModel): string =>
  useTimelyText(() => greetingFor(getUserDisplayName(user)));
