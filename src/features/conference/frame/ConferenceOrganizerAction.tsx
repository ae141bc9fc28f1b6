import { useEffect } from 'react';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { useTranslation } from '#i18n/texts.ts';
import { besideThisPage } from '#routing/newWindow.ts';
import { appRoutes } from '#routing/paths.ts';
import { SettingsIcon } from '#ui/icons/icons.ts';
import { useOwnConferences } from '../ownConferences.ts';
import { useConferenceLink } from '../useConferenceLink.ts';
import { ConferenceAction } from './ConferenceAction.tsx';

interface ConferenceOrganizerActionProps {
  conferenceId: number;
  slug: string;
  emphasis?: 'primary' | 'secondary';
}

/** Whether the user organizes a conference. False until the user's conferences have loaded. */
function useIsOrganizer(conferenceId: number): boolean {
  const signedIn = useAuthStore(({ authed }) => authed);
  const { items, load } = useOwnConferences();
  useEffect(() => {
    // Load the list again, because the user may have become an organizer since the last request.
    if (signedIn) void load({ force: true });
  }, [signedIn, load]);
  return items?.some(({ conference_id }) => conference_id === conferenceId) ?? false;
}

/** Links to the management of a conference. Only its organizers see this link. */
export function ConferenceOrganizerAction({
  conferenceId,
  slug,
  emphasis = 'primary',
}: ConferenceOrganizerActionProps) {
  const { t } = useTranslation();
  const linkTo = useConferenceLink();
  if (!useIsOrganizer(conferenceId)) return null;
  const label = t('conference.sharing.manageView');
  return (
    <ConferenceAction
      emphasis={emphasis}
      data-tooltip={label}
      {...linkTo(appRoutes.conferenceManage(slug))}
      {...besideThisPage()}
    >
      <SettingsIcon size={14} />
      {label}
    </ConferenceAction>
  );
}
