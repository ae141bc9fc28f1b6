import { getUserDisplayName } from '#features/account/user/displayName.ts';
import { useTimelyText } from '#ui/environment/useTimelyText.ts';
import { greetingFor } from './greeting.ts';
import type { RecordHomeModel } from './useRecordHome.ts';

/** Returns a greeting for the time of day. It is updated while the page stays open. */
export const useGreeting = ({ user }: RecordHomeModel): string =>
  useTimelyText(() => greetingFor(getUserDisplayName(user)));
