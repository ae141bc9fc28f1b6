/*
 * Stacks the notices that belong above the recording controls. The first two components are given
 * little or nothing and the third depends on `home.remoteRecording`, so it appears only while
 * there is a dismissed session.
 */
import { useTranslation } from '#texts/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { Notice } from '#ui/base/Notice.tsx';
import { RadioIcon } from '#ui/icons/icons.ts';
import { MiniProgramRecordingNotice } from '#features/recording/guide/MiniProgramRecordingNotice.tsx';
import { SavedRecordingNotice } from '#features/recording/SavedRecordingNotice.tsx';
import type { RecordHomeModel } from './useRecordHome.ts';

/** What the user should know before the next recording. */
export function HomeNotices({ home }: { home: RecordHomeModel }) {
  const { t } = useTranslation();
  // The notice is the way back to a dismissed session: its button calls `reopen`. The download
  // hint is held back while `home` is recording or busy.
  const { dismissedSession, reopen } = home.remoteRecording;
  return (
    <>
      <SavedRecordingNotice />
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
