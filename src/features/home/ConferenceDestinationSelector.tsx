import { ConferenceAudienceQr } from '#features/sharing/ConferenceAudienceQr.tsx';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import { useTranslation } from '#i18n/texts.ts';
import { SegmentedTabs } from '#ui/form/SegmentedTabs.tsx';
import { PageSection } from '#ui/page/PageSection.tsx';
import { ErrorNotice } from '#ui/status/ErrorNotice.tsx';
import type { ConferenceRecordingTarget } from '#models/conferences/target.ts';
import type { RecordHomeModel } from './useRecordHome.ts';

const keyOf = ({ conference_id, session_id }: ConferenceRecordingTarget): string =>
  `${conference_id}:${session_id}`;

function ChosenSession({
  home,
  target,
}: {
  home: RecordHomeModel;
  target: ConferenceRecordingTarget;
}) {
  const { t } = useTranslation();
  const { conferenceTargets, selectConferenceRecording } = home;
  const { conference_name, conference_slug, session_id, session_title } = target;
  return (
    <div className="mt-4 grid grid-cols-1 gap-3 text-sm">
      {conferenceTargets.length > 1 && (
        <select
          className="vl-input"
          aria-label={t('conference.record.selectSession')}
          value={keyOf(target)}
          onChange={({ target: { value } }) =>
            selectConferenceRecording(conferenceTargets.find((each) => keyOf(each) === value))
          }
        >
          {conferenceTargets.map((each) => (
            <option key={keyOf(each)} value={keyOf(each)}>
              {each.conference_name} · {each.session_title}
            </option>
          ))}
        </select>
      )}
      <div className="flex flex-wrap items-end justify-between gap-3">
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
    </div>
  );
}

/** Whether the next recording is the user's own, or that of a conference session. */
export function ConferenceDestinationSelector({ home }: { home: RecordHomeModel }) {
  const { t } = useTranslation();
  const { conferenceTarget: target, conferenceSlug, targetError, reloadTargets } = home;
  return (
    <PageSection title={t('conference.record.destination')}>
      {targetError !== undefined && (
        <ErrorNotice className="mb-3" message={errorMessage(targetError)} onRetry={reloadTargets} />
      )}
      <SegmentedTabs
        label={t('conference.record.destination')}
        value={target || conferenceSlug ? 'conference' : 'ordinary'}
        onChange={(value) =>
          value === 'conference' ? home.selectConferenceRecording() : home.selectOrdinaryRecording()
        }
        tabs={[
          { value: 'ordinary', label: t('conference.record.ordinaryRecording') },
          { value: 'conference', label: t('conference.record.conferenceRecording') },
        ]}
      />
      {target && <ChosenSession home={home} target={target} />}
    </PageSection>
  );
}
