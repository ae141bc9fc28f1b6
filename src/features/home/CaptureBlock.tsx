import type { ReactNode } from 'react';
import { currentUserId } from '#transport/session/currentUser.ts';
import { QuickNoteEntry } from '#features/moments/compose/QuickNoteEntry.tsx';
import { MiniProgramRecordingNotice } from '#features/recording/guide/MiniProgramRecordingNotice.tsx';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { Notice } from '#ui/base/Notice.tsx';
import { RadioIcon } from '#ui/icons/icons.ts';
import { lazyPart, type StandInProps } from '#ui/page/lazyPart.tsx';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import { RecordBar } from './RecordBar.tsx';
import type { RecordHomeModel } from './useRecordHome.ts';

/** What the user should know before the next recording. */
function HomeNotices({ home }: { home: RecordHomeModel }) {
  const { t } = useTranslation();
  const { dismissedSession, reopen } = home.remoteRecording;
  return (
    <>
      <MiniProgramRecordingNotice showDownload={!home.recording && !home.busy} />
      {dismissedSession && (
        <Notice
          icon={<RadioIcon size={16} />}
          action={
            <Button variant="ghost" size="sm" onClick={reopen}>
              {t('record.viewRemoteRecording')}
            </Button>
          }
        >
          {t('record.remoteSessionTitle')}
        </Notice>
      )}
    </>
  );
}

/** Only for organizers, who must not record for the wrong audience because it could not be fetched. */
const ConferenceDestinationSelector = lazyPart(
  'conference-destination',
  async () => (await import('./ConferenceDestinationSelector.tsx')).ConferenceDestinationSelector,
  ({ failure, onRetry }: StandInProps) =>
    failure !== undefined && <LoadFailedView variant="inline" cause={failure} onRetry={onRetry} />,
);

interface CaptureBlockProps {
  home: RecordHomeModel;
  /** Stands above the bar. */
  heading?: ReactNode;
  /** Invites to write a note. */
  notePlaceholder: string;
}

/** Everything that can be kept here: a recording, and unless it belongs to a conference, a note. */
export function CaptureBlock({ home, heading, notePlaceholder }: CaptureBlockProps) {
  const { busy, submitCompose, conferenceTarget, conferenceTargets } = home;
  const hasDestinations =
    conferenceTarget !== undefined ||
    conferenceTargets.length > 0 ||
    home.targetLoading ||
    home.conferenceSlug !== '';
  // The session knows whose it is before the account has been loaded.
  const owner = String(currentUserId() ?? '');
  return (
    <div className="grid grid-cols-1 gap-4">
      <HomeNotices home={home} />
      {hasDestinations && <ConferenceDestinationSelector home={home} />}
      {heading}
      <RecordBar home={home} />
      {!conferenceTarget && (
        <QuickNoteEntry
          // Everybody has a draft of their own.
          key={owner}
          owner={owner}
          busy={busy}
          onSubmit={submitCompose}
          placeholder={notePlaceholder}
        />
      )}
    </div>
  );
}
