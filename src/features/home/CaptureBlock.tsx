import type { ReactNode } from 'react';
import { QuickNoteEntry } from '#features/moments/compose/QuickNoteEntry.tsx';
import { capturePhase } from '#features/recorderState/activeRecordings/capturePhase.ts';
import { MiniProgramRecordingNotice } from '#features/recording/guide/MiniProgramRecordingNotice.tsx';
import { useTranslation } from '#i18n/texts.ts';
import { accessTokenUserId } from '#transport/session/tokens.ts';
import { Button } from '#ui/base/Button.tsx';
import { Notice } from '#ui/base/Notice.tsx';
import { RadioIcon } from '#ui/icons/icons.ts';
import { ConferenceDestinationSelector } from './ConferenceDestinationSelector.tsx';
import { RecordBar } from './RecordBar.tsx';
import type { RecordHomeModel } from './useRecordHome.ts';
import { useSubmitCompose } from './useSubmitCompose.ts';

/** Shows notices about the limits of the mini program and about a recording on another device. */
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
          {t(
            capturePhase(dismissedSession.recording?.state) === 'paused'
              ? 'record.remoteSessionPaused'
              : 'record.remoteSessionTitle',
          )}
        </Notice>
      )}
    </>
  );
}

interface CaptureBlockProps {
  home: RecordHomeModel;
  /** Shown above the record button. */
  heading?: ReactNode;
  notePlaceholder: string;
}

/** Lets the user record or write a note. Notes are hidden if the recording is for a conference session. */
export function CaptureBlock({ home, heading, notePlaceholder }: CaptureBlockProps) {
  const { conferenceTarget, conferenceTargets } = home;
  // Notes are saved in the background, so that the user can save a link at the same time.
  const { submitCompose } = useSubmitCompose();
  const hasDestinations =
    conferenceTarget !== undefined ||
    conferenceTargets.length > 0 ||
    home.targetLoading ||
    home.conferenceSlug !== '';
  // `accessTokenUserId` knows the user's id even before the account has loaded.
  const owner = String(accessTokenUserId() ?? '');
  return (
    <div className="grid grid-cols-1 gap-4">
      <HomeNotices home={home} />
      {hasDestinations && <ConferenceDestinationSelector home={home} />}
      {heading}
      <RecordBar home={home} />
      {!conferenceTarget && (
        <QuickNoteEntry
          // Remount for another user, because each user has a separate draft.
          key={owner}
          owner={owner}
          onSubmit={submitCompose}
          placeholder={notePlaceholder}
        />
      )}
    </div>
  );
}
