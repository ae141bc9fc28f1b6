/*
 * Combines a speaker's button with a popover card that opens on hover or on click. Whether it is
 * open, and how it was opened, is kept in useSpeakerCard; this component wires the hook's handlers
 * to the button and the card.
 */
import { useId } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import type { ConferenceSessionSpeakerRecord } from '#models/conferences/session.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { Popover } from '#ui/base/Popover.tsx';
import {
  BriefcaseBusinessIcon,
  Building2Icon,
  type IconComponent,
  XIcon,
} from '#ui/icons/icons.ts';
import { Avatar } from '#ui/status/Avatar.tsx';
import { useSpeakerCard } from './useSpeakerCard.ts';

/**
 * Renders no row when the text is missing or empty, so a speaker with only an affiliation gets a
 * card with a single fact.
 */
function Fact({
  icon: Icon,
  label,
  children,
}: {
  icon: IconComponent;
  label: string;
  children?: string;
}) {
  if (!children) return null;
  return (
    <div>
      <dt>
        <Icon size={14} />
        {label}
      </dt>
      <dd>{children}</dd>
    </div>
  );
}

/** Shows a speaker's name, and a card with more details. */
export function ConferenceSpeakerCard({ speaker }: { speaker: ConferenceSessionSpeakerRecord }) {
  const { t } = useTranslation();
  const headingId = useId();
  // The popover may only ask to close: its requests to open are ignored, because opening is left
  // to press and to the hover timer. The card gets pointer handlers too, so reaching it within the
  // 180 ms after leaving the button cancels the pending close.
  const { open, press, close, trigger, card } = useSpeakerCard();
  const { name, title, affiliation } = speaker;
  return (
    <Popover.Root open={open} onOpenChange={(next) => next || close()}>
      <Popover.Trigger
        {...trigger}
        aria-label={name}
        className="vl-conference-speaker"
        onClick={(event) => {
          // Keeps the popover's own toggling out of the click. A card already opened by hover
          // would otherwise be closed by the click that is meant to pin it.
          event.preventDefault();
          // Pins a card that is closed or open by hover, and closes one that is already pinned.
          press();
        }}
      >
        <span aria-hidden>
          <Avatar name={name} size={28} />
        </span>
        <span className="min-w-0">
          <b>{name}</b>
          {(title || affiliation) && <small>{title || affiliation}</small>}
        </span>
      </Popover.Trigger>
      <Popover.Content {...card} align="end" aria-labelledby={headingId} className="w-72">
        <div className="flex items-center gap-3">
          <span aria-hidden>
            <Avatar name={name} size={44} />
          </span>
          <h3 id={headingId} className="min-w-0 flex-1 text-base font-semibold wrap-anywhere">
            {name}
          </h3>
          <Popover.Close asChild>
            <IconButton aria-label={t('common.close')} className="text-muted hover:text-ink">
              <XIcon size={16} />
            </IconButton>
          </Popover.Close>
        </div>
        {(title || affiliation) && (
          <dl className="vl-conference-speaker-facts">
            <Fact icon={BriefcaseBusinessIcon} label={t('conference.manage.speakerTitle')}>
              {title}
            </Fact>
            <Fact icon={Building2Icon} label={t('conference.manage.speakerAffiliation')}>
              {affiliation}
            </Fact>
          </dl>
        )}
      </Popover.Content>
    </Popover.Root>
  );
}
