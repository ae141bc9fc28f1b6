/*
 * Splits the Markdown description of a conference into running text and participants, and shows
 * each in its own way. The text loses the excerpt that the page already shows, and the
 * participants become cards in a grid. Either half can be missing, and without both the view
 * renders nothing.
 */
import './detail.css';
import { useId, useMemo } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { Badge } from '#ui/common/Badge.tsx';
import { PersonToneProvider } from '#ui/environment/PersonToneProvider.tsx';
import { ExternalLinkIcon } from '#ui/icons/icons.ts';
import { MarkdownView } from '#ui/markdown/MarkdownView.tsx';
import { PageSection } from '#ui/page/PageSection.tsx';
import { withoutExcerpt } from '../descriptionExcerpt.ts';
import { ConferenceParticipantAvatar } from '../frame/ConferenceParticipant.tsx';
import { type ConferenceParticipant, readConferenceParticipants } from '../guests/participants.ts';

/**
 * Only the name is shown in any case. The other fields leave no element behind when they are
 * empty, so a card can shrink to an avatar and a name.
 */
function ParticipantCard({ participant }: { participant: ConferenceParticipant }) {
  const { t } = useTranslation();
  const { name, role, title, organization, bio, topics, links } = participant;
  // Title and organization share one line: `Curator` and `City Museum` give `Curator · City
  // Museum`, and a single one appears without the dot. The topics are tested with `> 0`, because
  // React would print a bare 0. Topics and links use their index as key, since two of them may
  // have the same text.
  return (
    <li data-participant="" className="vl-card flex gap-3 p-4">
      <ConferenceParticipantAvatar participant={participant} size={44} />
      <div className="grid min-w-0 flex-1 content-start gap-1.5 wrap-anywhere">
        {role && <small className="text-xs text-accent">{role}</small>}
        <b className="font-semibold">{name}</b>
        {(title || organization) && (
          <span className="text-sm text-muted">
            {[title, organization].filter(Boolean).join(' · ')}
          </span>
        )}
        {bio && <p className="text-sm whitespace-pre-line">{bio}</p>}
        {topics.length > 0 && (
          <ul
            aria-label={t('conference.participantTopics')}
            className="flex flex-wrap gap-1.5 [&_span]:whitespace-normal"
          >
            {topics.map((topic, index) => (
              <li key={index} className="flex">
                <Badge>{topic}</Badge>
              </li>
            ))}
          </ul>
        )}
        {links.map(({ label, url }, index) => (
          <a
            key={index}
            href={url}
            target="_blank"
            rel="noreferrer"
            className="inline-flex items-center gap-1 text-sm text-accent hover:underline"
          >
            {label}
            <ExternalLinkIcon size={12} />
          </a>
        ))}
      </div>
    </li>
  );
}

interface ConferenceDocumentViewProps {
  markdown: string;
  /** Part of the description that the page already shows at another place. */
  excerpt?: string;
}

/** Shows the description of a conference, followed by its participants. */
export function ConferenceDocumentView({ markdown, excerpt }: ConferenceDocumentViewProps) {
  const { t } = useTranslation();
  const guestsId = useId();
  // Reading the participants depends on the Markdown alone, so a new excerpt or another render
  // doesn't parse the description again.
  const { body, participants, participantsLabel } = useMemo(
    () => readConferenceParticipants(markdown),
    [markdown],
  );
  // The excerpt is taken out of the body, after the participants have been split off. Without an
  // excerpt, the body stays as it is.
  const text = excerpt ? withoutExcerpt(body, excerpt) : body;
  // This check must use the shortened text: a description that consists of nothing but its excerpt
  // leaves an empty string. Returning null then lets the surrounding section of the page stay
  // empty, which its `empty:hidden` class relies on.
  if (participants.length === 0 && !text) return null;
  // A label found in the description wins over the translated title. The tone provider gets the
  // names of all participants together, not one card at a time.
  return (
    <div className="vl-conference-document grid gap-8">
      {text && <MarkdownView label={t('conference.conferenceInfo')} markdown={text} />}
      {participants.length > 0 && (
        <PageSection
          title={participantsLabel ?? t('conference.participants')}
          labelledBy={guestsId}
          meta={t('conference.participantCount', { n: participants.length })}
        >
          <PersonToneProvider names={participants.map(({ name }) => name)}>
            <ul className="grid grid-cols-[repeat(auto-fill,minmax(min(18rem,100%),1fr))] gap-2">
              {participants.map((participant, index) => (
                <ParticipantCard key={index} participant={participant} />
              ))}
            </ul>
          </PersonToneProvider>
        </PageSection>
      )}
    </div>
  );
}
