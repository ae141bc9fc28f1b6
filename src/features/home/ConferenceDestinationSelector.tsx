/*
 * Switches the next recording between an ordinary one and one for a conference session. No choice
 * is kept here: the tabs and the session list call methods of `home`, and what is shown is derived
 * again from the `home` that comes back through the props. Once a target is set, its titles and
 * the audience QR code appear below the choice.
 */
import { ConferenceAudienceQr } from '#features/sharing/ConferenceAudienceQr.tsx';
import { useTranslation } from '#i18n/texts.ts';
import type { ConferenceRecordingTarget } from '#models/conferences/target.ts';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import { openOnArrowKey } from '#ui/form/openOnArrowKey.ts';
import { SegmentedTabs } from '#ui/form/SegmentedTabs.tsx';
import { PageSection } from '#ui/page/PageSection.tsx';
import { ErrorNotice } from '#ui/status/ErrorNotice.tsx';
import type { RecordHomeModel } from './useRecordHome.ts';

/**
 * An option's value is a string, so a session is found again by this key. Conference 7 with
 * session 12 gives `7:12`.
 */
const keyOf = ({ conference_id, session_id }: ConferenceRecordingTarget): string =>
  `${conference_id}:${session_id}`;

/** Lets the organizer choose between the sessions that can be recorded now. */
function SessionSelect({ home }: { home: RecordHomeModel }) {
  const { t } = useTranslation();
  // Without a chosen session, the value is '' and selects the disabled placeholder, which is
  // rendered only in that case. If the picked key is no longer in the list, `find` returns
  // undefined, and the call is then the same as the one from the conference tab.
  const { conferenceTarget: chosen, conferenceTargets, selectConferenceRecording } = home;
  const label = t('conference.record.selectSession');
  return (
    <select
      className="vl-input mt-4 text-sm"
      aria-label={label}
      value={chosen ? keyOf(chosen) : ''}
      onKeyDown={openOnArrowKey}
      onChange={({ target: { value } }) =>
        selectConferenceRecording(conferenceTargets.find((each) => keyOf(each) === value))
      }
    >
      {!chosen && (
        <option value="" disabled>
          {label}
        </option>
      )}
      {conferenceTargets.map((each) => (
        <option key={keyOf(each)} value={keyOf(each)}>
          {each.conference_name} · {each.session_title}
        </option>
      ))}
    </select>
  );
}

function ChosenSession({ target }: { target: ConferenceRecordingTarget }) {
  const { t } = useTranslation();
  // `broadcast_sequence` is compared with undefined further down, so a sequence of 0 would still
  // show the hint.
  const { conference_name, conference_slug, session_id, session_title } = target;
  return (
    <div className="mt-3 flex flex-wrap items-end justify-between gap-3 text-sm">
      <div className="min-w-0">
        <p className="text-xs text-accent">{t('conference.record.kicker')}</p>
        <p className="font-semibold">{session_title}</p>
        <p className="text-muted">{conference_name}</p>
        {target.broadcast_sequence !== undefined && (
          <p className="text-muted">
            {t('conference.record.newBroadcastHint', { n: target.broadcast_sequence })}
          </p>
        )}
      </div>
      <ConferenceAudienceQr
        conferenceSlug={conference_slug}
        sessionId={session_id}
        sessionTitle={session_title}
      />
    </div>
  );
}

/** Lets the user choose whether the next recording is their own or belongs to a conference session. */
export function ConferenceDestinationSelector({ home }: { home: RecordHomeModel }) {
  const { t } = useTranslation();
  const { conferenceTarget: target, isChoosingSession, targetError, reloadTargets } = home;
  // A conference slug alone selects the conference tab but doesn't show the session list. With two
  // targets and `isChoosingSession` set, the list appears with its placeholder and no details.
  // With a single target there is nothing to choose, so the list is left out.
  const isForSession = target !== undefined || isChoosingSession;
  return (
    <PageSection title={t('conference.record.destination')}>
      {targetError !== undefined && (
        <ErrorNotice className="mb-3" message={errorMessage(targetError)} onRetry={reloadTargets} />
      )}
      <SegmentedTabs
        label={t('conference.record.destination')}
        value={isForSession || home.conferenceSlug ? 'conference' : 'ordinary'}
        onChange={(value) =>
          value === 'conference' ? home.selectConferenceRecording() : home.selectOrdinaryRecording()
        }
        tabs={[
          { value: 'ordinary', label: t('conference.record.ordinaryRecording') },
          { value: 'conference', label: t('conference.record.conferenceRecording') },
        ]}
      />
      {isForSession && home.conferenceTargets.length > 1 && <SessionSelect home={home} />}
      {target && <ChosenSession target={target} />}
    </PageSection>
  );
}
