/*
 * Shows a conference guest as an avatar, alone or inside a link to the guest's page. The link
 * builds its address from the conference's slug and the guest's name, so the name serves as the
 * guest's key.
 */
import { useState } from 'react';
import { Link } from 'react-router';
import { appRoutes } from '#routing/paths.ts';
import { ChevronRightIcon } from '#ui/icons/icons.ts';
import { Avatar } from '#ui/status/Avatar.tsx';
import { useConferenceLink } from '../useConferenceLink.ts';

interface Participant {
  name: string;
  title?: string;
  organization?: string;
  avatar_url?: string;
}

/**
 * Shows the picture of a guest, or coloured initials. Hidden from screen readers, because the name stands beside the
 * picture.
 */
export function ConferenceParticipantAvatar({
  participant: { name, avatar_url },
  size = 40,
}: {
  participant: Pick<Participant, 'name' | 'avatar_url'>;
  size?: number;
}) {
  // Holds the address that failed, not a flag, so a different avatar_url gets a new attempt. The
  // initials are rendered in any case and remain when the picture is missing or broken.
  const [failed, setFailed] = useState<string>();
  return (
    <span className="vl-conference-avatar" aria-hidden>
      <Avatar name={name} size={size} />
      {avatar_url && avatar_url !== failed && (
        <img
          src={avatar_url}
          alt=""
          loading="lazy"
          decoding="async"
          onError={() => setFailed(avatar_url)}
        />
      )}
    </span>
  );
}

export function ConferenceParticipantLink({
  slug,
  participant,
}: {
  slug: string;
  participant: Participant;
}) {
  const linkTo = useConferenceLink();
  const { name, title, organization } = participant;
  // The organization appears only if the title is missing or empty.
  const role = title || organization;
  return (
    <Link {...linkTo(appRoutes.conferenceGuest(slug, name))} className="vl-conference-guest">
      <ConferenceParticipantAvatar participant={participant} />
      <span className="min-w-0 flex-1">
        <b>{name}</b>
        {role && <small>{role}</small>}
      </span>
      <ChevronRightIcon size={16} />
    </Link>
  );
}
