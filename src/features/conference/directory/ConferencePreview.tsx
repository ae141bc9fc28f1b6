/*
 * Previews one conference beside the directory: its identity and actions, its story, the start of
 * its agenda and its participants. Most of it comes from the record passed in; the agenda loads
 * its own data by slug. The description is read in two ways, as a digest with a short summary and
 * the participants, and as a full text for the expanded story.
 */
import { useId, useMemo, useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import type { ConferenceRecord } from '#models/conferences/conference.ts';
import { appRoutes } from '#routing/paths.ts';
import { Button } from '#ui/base/Button.tsx';
import { PersonToneProvider } from '#ui/environment/PersonToneProvider.tsx';
import { ArrowRightIcon } from '#ui/icons/icons.ts';
import { PageSection } from '#ui/page/PageSection.tsx';
import { conferenceDescriptionDigest } from '../descriptionDigest.ts';
import { conferenceDescriptionExcerpt } from '../descriptionExcerpt.ts';
import { ConferenceAction } from '../frame/ConferenceAction.tsx';
import { ConferenceIdentity } from '../frame/ConferenceIdentity.tsx';
import { ConferenceOrganizerAction } from '../frame/ConferenceOrganizerAction.tsx';
import { ConferenceParticipantLink } from '../frame/ConferenceParticipant.tsx';
import { ConferenceShareMenu } from '../sharing/ConferenceShareMenu.tsx';
import { useConferenceLink } from '../useConferenceLink.ts';
import { AgendaPreview } from './AgendaPreview.tsx';

/**
 * Length limit handed to the digest for the collapsed story. As a constant outside the component,
 * it needn't be a dependency of the memo below.
 */
const shortSummary = 160;

/** Shows a short description of a conference, which the user can expand. */
function ConferenceStory({ short, full }: { short: string; full: string }) {
  const { t } = useTranslation();
  const id = useId();
  // Belongs to this instance, so an expanded story stays expanded when its texts change. It
  // collapses again only when the preview is mounted anew, as the directory does with a key for
  // each conference.
  const [expanded, setExpanded] = useState(false);
  // A conference without description text gets no section, not even a title.
  if (!full) return null;
  // The button appears only if the full text differs from the short one, since expanding would
  // otherwise change nothing. Its `aria-controls` points to the paragraph, whose text is swapped
  // in place, so the id stays valid in both states.
  return (
    <PageSection title={t('conference.overview')}>
      {short && (
        <p id={id} className="vl-conference-story">
          {expanded ? full : short}
        </p>
      )}
      {full !== short && (
        <Button
          variant="link"
          size="sm"
          className="self-start"
          aria-expanded={expanded}
          aria-controls={id}
          onClick={() => setExpanded(!expanded)}
        >
          {t(expanded ? 'common.collapse' : 'conference.expandOverview')}
        </Button>
      )}
    </PageSection>
  );
}

/** Shows the conference that the user has chosen in the directory. */
export function ConferencePreview({ conference }: { conference: ConferenceRecord }) {
  const { t } = useTranslation();
  // Links inside the conference pages go through this hook, which turns a route into the props of
  // a link.
  const linkTo = useConferenceLink();
  const { conference_id, slug, name, description } = conference;
  // Parse the description only once, because each letter in the search field renders this component again.
  const { summary, participants, participantsLabel } = useMemo(
    () => conferenceDescriptionDigest(description, shortSummary),
    [description],
  );
  // Infinity lifts the length limit, so the excerpt isn't cut. The story compares this text with
  // the summary to decide whether there is more to show.
  const full = conferenceDescriptionExcerpt(description, Infinity);
  // The participants' section is left out if the digest finds none. Participants use their index
  // as key, because two of them may share a name, and a label from the description replaces the
  // translated title.
  return (
    <>
      <PageSection title={name}>
        <ConferenceIdentity conference={conference} />
        <div className="flex flex-wrap items-center gap-2 pt-2">
          <ConferenceAction {...linkTo(appRoutes.conference(slug))} emphasis="primary">
            {t('conference.openConference')}
            <ArrowRightIcon size={14} />
          </ConferenceAction>
          <ConferenceOrganizerAction
            conferenceId={conference_id}
            slug={slug}
            emphasis="secondary"
          />
          <ConferenceShareMenu conference={conference} />
        </div>
      </PageSection>
      <ConferenceStory short={summary} full={full} />
      <AgendaPreview slug={slug} />
      {participants.length > 0 && (
        <PageSection
          title={participantsLabel ?? t('conference.participants')}
          meta={t('conference.participantCount', { n: participants.length })}
        >
          <PersonToneProvider names={participants.map((participant) => participant.name)}>
            <div className="vl-conference-guests">
              {participants.map((participant, index) => (
                <ConferenceParticipantLink key={index} slug={slug} participant={participant} />
              ))}
            </div>
          </PersonToneProvider>
        </PageSection>
      )}
    </>
  );
}
