import { createPortal } from 'react-dom';
import { AnnouncementNotice } from '#features/announcements/AnnouncementNotice.tsx';
import { isConferencePath } from '#features/conference/navigation.ts';
import { GrowthFeedbackHost } from '#features/growth/feedback/GrowthFeedbackHost.tsx';
import { useMomentStore } from '#features/moments/momentStore.ts';
import { FolderSyncNotice } from '#features/projects/device/FolderSyncNotice.tsx';
import { RecordingProjectLinkNotice } from '#features/projects/RecordingProjectLinkNotice.tsx';
import { isRecorderBusy } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { InterruptedRecordingResumeNotice } from '#features/recording/recovery/InterruptedRecordingResumeNotice.tsx';
import { LongPauseNotice } from '#features/recording/recovery/LongPauseNotice.tsx';
import {
  ReminderFailureNotice,
  ScheduleReminderNotice,
} from '#features/schedules/reminders/ScheduleReminderNotice.tsx';
import { VoiceprintHistoryNotice } from '#features/speakers/voiceprints/VoiceprintHistoryNotice.tsx';
import { RecordingUploadRecoveryNotice } from '#features/upload/ui/RecordingUploadRecoveryNotice.tsx';
import { useCurrentPath } from '#routing/navigation.ts';
import { cn } from '#ui/base/cn.ts';
import { useShellLayoutStore } from '../layout/shellLayoutStore.ts';
import { BundleReadyPrompt } from '../updates/BundleReadyPrompt.tsx';
import { hasMobileHeader } from './backTargets.ts';
import { makeRoomForNotices } from './noticeRoom.ts';
import { useHasRecoveryCard } from './useHasRecoveryCard.ts';

/** Shows the notices that can appear on every page, one at a time. */
export function FloatingNotices({ userId }: { userId?: number }) {
  const path = useCurrentPath();
  const onConferencePage = isConferencePath(path);
  const inWorkspace = useShellLayoutStore(({ active }) => active);
  const isBelowHeader = inWorkspace || hasMobileHeader(path);
  const hasRecoveryCard = useHasRecoveryCard();
  const holdsRecording = useRecorderStore(isRecorderBusy);
  const isOpeningMoment = useMomentStore(({ opening }) => opening.loading);
  return createPortal(
    <div
      ref={makeRoomForNotices}
      // This region must exist before a notice appears. Otherwise, some screen readers don't read the notice.
      aria-live="polite"
      className={cn(
        '[&>[data-aside]]:fixed [&>[data-aside]]:right-4 [&>[data-aside]]:w-[calc(100%-2rem)]',
        // The workspace frame has no buttons in this corner, so the notice can be lower.
        inWorkspace
          ? '[&>[data-aside]]:bottom-[calc(var(--vl-chat-composer-clearance,env(safe-area-inset-bottom))+1rem)]'
          : '[&>[data-aside]]:bottom-[calc(var(--vl-chat-composer-clearance,env(safe-area-inset-bottom)_+_5rem)+1rem)]',
        // Hides all notices after the first one that isn't `invisible`.
        'pointer-events-none fixed inset-x-4 z-80 *:pointer-events-auto md:top-6 md:right-6 md:left-auto md:w-[min(34rem,100vw-3rem)] [&>:not(.invisible)~*]:hidden',
        isBelowHeader
          ? 'top-[calc(var(--vl-native-safe-top,env(safe-area-inset-top))+4.5rem)]'
          : 'top-[calc(var(--vl-native-safe-top,env(safe-area-inset-top))+1rem)]',
      )}
    >
      {/* On phones, this empty element takes as much room as the persistent toasts, which appear in front of it. In a low
          window, the page keeps its place, because the stop button of a recording would move out of the window. */}
      <div
        className={cn(
          'invisible [@media(max-height:30em)]:hidden',
          isBelowHeader
            ? 'max-[37.5em]:h-(--vl-toast-height)'
            : 'max-[37.5em]:h-[calc(var(--vl-toast-height)+3.5rem)]',
        )}
      />
      {userId !== undefined && (
        <GrowthFeedbackHost
          key={`growth-${userId}`}
          userId={userId}
          busy={holdsRecording || isOpeningMoment}
        />
      )}
      <VoiceprintHistoryNotice />
      {userId !== undefined && <ScheduleReminderNotice key={`reminder-${userId}`} />}
      {hasRecoveryCard && <RecordingUploadRecoveryNotice />}
      <FolderSyncNotice />
      <RecordingProjectLinkNotice key={`project-link-${userId}`} />
      <BundleReadyPrompt />
      {userId !== undefined && (
        <AnnouncementNotice key={`announcement-${userId}`} userId={userId} />
      )}
      {!onConferencePage && <InterruptedRecordingResumeNotice />}
      {!onConferencePage && <LongPauseNotice />}
      {userId !== undefined && <ReminderFailureNotice />}
    </div>,
    document.body,
  );
}
