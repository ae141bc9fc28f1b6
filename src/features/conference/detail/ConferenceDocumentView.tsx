import { useMemo } from 'react';
import { ConferenceParticipantAvatar } from '../frame/ConferenceParticipant.tsx';
import { type ConferenceParticipant, readConferenceParticipants } from '../guests/participants.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Badge } from '#ui/common/Badge.tsx';
import { PersonToneProvider } from '#ui/environment/PersonToneProvider.tsx';
import { ExternalLinkIcon } from '#ui/icons/icons.ts';
import { markdownPlainText } from '#ui/markdown/markdownPlainText.ts';
import { MarkdownView } from '#ui/markdown/MarkdownView.tsx';

function ParticipantCard({ participant }: { participant: ConferenceParticipant }) {
  const { t } = useTranslation();
  const { name, role, title, organization, bio, topics, links } = participant;
  return (
    <li data-participant="" className="vl-card flex gap-3 p-4">
      <ConferenceParticipantAvatar participant={participant} size={44} />
      <div className="grid min-w-0 flex-1 gap-1.5 wrap-anywhere">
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
  /** Stands on the page already: a description that says no more is not repeated. */
  said?: string;
}

/** A description as its readers see it. */
export function ConferenceDocumentView({ markdown, said }: ConferenceDocumentViewProps) {
  const { t } = useTranslation();
  const { body, participants, participantsLabel } = useMemo(
    () => readConferenceParticipants(markdown),
    [markdown],
  );
  const saysMore = body && markdownPlainText(body.replaceAll(/^#.*$/gm, '')) !== said;
  if (participants.length === 0 && !saysMore) return null;
  const heading = participantsLabel ?? t('conference.participants');
  return (
    <div className="grid gap-6">
      {saysMore && <MarkdownView label={t('conference.conferenceInfo')} markdown={body} />}
      {participants.length > 0 && (
        <section aria-label={heading} className="grid gap-3">
          <div>
            <small className="text-xs text-muted">{t('conference.conferenceInfo')}</small>
            <h3 className="font-semibold">{heading}</h3>
            <small className="text-xs text-muted">
              {t('conference.participantCount', { n: participants.length })}
            </small>
          </div>
          <PersonToneProvider names={participants.map(({ name }) => name)}>
            <ul className="grid gap-2">
              {participants.map((participant, index) => (
                <ParticipantCard key={index} participant={participant} />
              ))}
            </ul>
          </PersonToneProvider>
        </section>
      )}
    </div>
  );
}
