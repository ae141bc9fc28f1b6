import { useAuthStore } from '#features/account/session/authStore.ts';
import { organizerApi } from '#records/conferences/api.ts';
import { appRoutes } from '#routing/paths.ts';
import { useTranslation } from '#texts/texts.ts';
import { collectAllPages } from '#transport/calls/pages.ts';
import { SettingsIcon } from '#ui/icons/icons.ts';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { ConferenceAction } from './ConferenceAction.tsx';

interface ConferenceOrganizerActionProps {
  conferenceId: number;
  slug: string;
  emphasis?: 'primary' | 'secondary';
}

/** Whether the user organizes a conference. Until that is known, and when it cannot be found out, they do not. */
function useIsOrganizer(conferenceId: number): boolean {
  const userId = useAuthStore(({ authed, user }) => (authed ? user?.id : undefined));
  const { value } = useLoaded(userId && `${userId} ${conferenceId}`, async () => {
    const mine = await collectAllPages((page_token) =>
      organizerApi.listMyConferences({ limit: 100, page_token }),
    );
    return mine.some(({ conference_id }) => conference_id === conferenceId);
  });
  return value === true;
}

/** Leads the organizers of a conference to its management; nobody else sees it. */
export function ConferenceOrganizerAction({
  conferenceId,
  slug,
  emphasis = 'primary',
}: ConferenceOrganizerActionProps) {
  const { t } = useTranslation();
  const label = t('conference.sharing.manageView');
  if (!useIsOrganizer(conferenceId)) return null;
  return (
    <ConferenceAction
      emphasis={emphasis}
      to={appRoutes.conferenceManage(slug)}
      target="_blank"
      rel="noopener noreferrer"
      aria-label={label}
    >
      <SettingsIcon size={14} />
      <span className="max-lg:hidden">{label}</span>
    </ConferenceAction>
  );
}
