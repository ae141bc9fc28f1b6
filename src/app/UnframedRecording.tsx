/*
 * Gives pages outside the application frame the recording dock and its announcements. Opening the
 * dock leads back to the record page with the live recording in view.
 */
import { isConferenceBroadcastRoute } from '#features/conference/navigation.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { RecordingAnnouncer } from '#features/recording/dock/RecordingAnnouncer.tsx';
import { RecordingDock } from '#features/recording/dock/RecordingDock.tsx';
import { useRecorderMessages } from '#features/recording/useRecorderMessages.ts';
import { useRecordingTitle } from '#features/recording/useRecordingTitle.ts';
import { openAppPath, useCurrentPath } from '#routing/navigation.ts';
import { appRoutes } from '#routing/paths.ts';
import { useTabletOrWider } from '#ui/environment/tabletOrWider.ts';

function returnToRecording(): void {
  // The store is switched to the live recording before navigating, so the record page already
  // finds it when it opens.
  useRecorderStore.getState().returnToLive();
  void openAppPath(appRoutes.record);
}

function Recording() {
  const isWide = useTabletOrWider();
  useRecorderMessages(false);
  useRecordingTitle();
  return (
    <>
      <RecordingAnnouncer />
      <RecordingDock
        liftedForTabs={false}
        liftedForComposer={false}
        onRecordPage={false}
        mobile={!isWide}
        onOpen={returnToRecording}
      />
    </>
  );
}

/** Shows the running recording on pages without the frame. The broadcast console has recording controls of its own. */
export function UnframedRecording() {
  // Recording is a component of its own, so that on the broadcast route its hooks for messages and
  // title don't run either.
  return !isConferenceBroadcastRoute(useCurrentPath()) && <Recording />;
}
