/*
 * Renders up to three optional blocks for one guest: the biography, the topics as badges, and the
 * links. A block without data is left out together with its heading, so a guest with none of the
 * three gives an empty fragment. The component keeps no state and shows texts and addresses as it
 * gets them, so trimming and checking have to happen earlier, as in readConferenceParticipants.
 */
import { useTranslation } from '#i18n/texts.ts';
import { Badge } from '#ui/common/Badge.tsx';
import { ExternalLinkIcon } from '#ui/icons/icons.ts';
import { PageSection } from '#ui/page/PageSection.tsx';
import type { ConferenceParticipant } from './participants.ts';

/** Shows a guest's biography, topics and links. */
export function GuestDetails({ guest: { bio, topics, links } }: { guest: ConferenceParticipant }) {
  const { t } = useTranslation();
  // A topic is its own React key, so the Set must drop repeats first: Looms, Looms gives one
  // badge. Links may repeat, so they are keyed by position.
  return (
    <>
      {bio && (
        <PageSection title={t('conference.manage.description')}>
          <p className="leading-relaxed whitespace-pre-line">{bio}</p>
        </PageSection>
      )}
      {topics.length > 0 && (
        <PageSection title={t('conference.participantTopics')}>
          <ul className="flex flex-wrap gap-2 [&_span]:whitespace-normal">
            {[...new Set(topics)].map((topic) => (
              <li key={topic} className="flex">
                <Badge>{topic}</Badge>
              </li>
            ))}
          </ul>
        </PageSection>
      )}
      {links.length > 0 && (
        <ul className="flex flex-wrap gap-2">
          {links.map(({ label, url }, index) => (
            <li key={index}>
              <a
                href={url}
                target="_blank"
                rel="noreferrer"
                className="inline-flex items-center gap-1.5 rounded-full border border-line px-3 py-1.5 text-sm transition-colors hover:bg-surface"
              >
                {label}
                <ExternalLinkIcon size={13} />
              </a>
            </li>
          ))}
        </ul>
      )}
    </>
  );
}
