import { createPortal } from 'react-dom';
import { useCurrentPath } from '#routing/navigation.ts';
import { isConferencePath } from '#features/conference/navigation.ts';
import { AnnouncementNotice } from '#features/personal/announcements/AnnouncementNotice.tsx';
import { ScheduleReminderNotice } from '#features/personal/schedules/ScheduleReminderNotice.tsx';
import { RecordingProjectLinkNotice } from '#features/projects/RecordingProjectLinkNotice.tsx';
import { isRecordingUnderWay } from '#features/recorder/recorderActivity.ts';
import { useRecorderStore } from '#features/recorder/recorderStore.ts';
import { InterruptedRecordingResumeNotice } from '#features/recording/recovery/InterruptedRecordingResumeNotice.tsx';
import { VoiceprintHistoryNotice } from '#features/speakers/voiceprints/VoiceprintHistoryNotice.tsx';
import { RecordingUploadRecoveryNotice } from '#features/upload/ui/RecordingUploadRecoveryNotice.tsx';
import { BundleReadyPrompt } from '../updates/BundleReadyPrompt.tsx';

/** What the application has to say on every page, one card below the other. */
export function FloatingNotices({ userId }: { userId?: number }) {
  const onConferencePage = isConferencePath(useCurrentPath());
  // An earlier recording can wait; its notice would lie over the button that ends this one.
  const isRecording = useRecorderStore(isRecordingUnderWay);
  return createPortal(
    <div className="pointer-events-none fixed inset-x-4 top-[calc(env(safe-area-inset-top)+24px)] z-80 flex flex-col gap-3 *:pointer-events-auto md:right-6 md:left-auto md:w-[min(34rem,100vw-3rem)]">
      <BundleReadyPrompt />
      {!onConferencePage && !isRecording && <RecordingUploadRecoveryNotice />}
      <RecordingProjectLinkNotice key={`project-link-${userId}`} />
      {!onConferencePage && <InterruptedRecordingResumeNotice />}
      <VoiceprintHistoryNotice />
      {userId !== undefined && <ScheduleReminderNotice key={`reminder-${userId}`} />}
      {userId !== undefined && (
        <AnnouncementNotice key={`announcement-${userId}`} userId={userId} />
      )}
    </div>,
    document.body,
  );
}
