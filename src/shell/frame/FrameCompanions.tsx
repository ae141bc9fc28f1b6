/*
 * Mounts the parts of the frame that outlive a change of page, and feeds them from two sources:
 * the id of the signed-in user and the facts about the page from `useFramedPage`. The id goes to
 * the two service hooks, the moment watchers and the notices. The page facts decide whether the
 * recording dock exists, when it remounts and what it is lifted for.
 */
import { useAuthStore } from '#features/account/session/authStore.ts';
import { isConferenceBroadcastRoute } from '#features/conference/navigation.ts';
import { MomentActivityWatchers } from '#features/moments/speakerReview/MomentActivityWatchers.tsx';
import { useUnsavedWords } from '#features/moments/unsaved/useUnsavedWords.ts';
import { RecordingAnnouncer } from '#features/recording/dock/RecordingAnnouncer.tsx';
import { RecordingDock } from '#features/recording/dock/RecordingDock.tsx';
import { VoiceprintEnrollmentSheet } from '#features/speakers/voiceprints/VoiceprintEnrollmentSheet.tsx';
import { appRoutes } from '#routing/paths.ts';
import { returnToRecording } from '../commands/commands.ts';
import { useCommandScope } from '../commands/commandScope.ts';
import { FloatingNotices } from './FloatingNotices.tsx';
import { TabHints } from './TabHints.tsx';
import { useFramedPage } from './useFramedPage.ts';
import { useFrameServices } from './useFrameServices.ts';

/**
 * Renders what stays when the user changes the page: background services, notices, dialogs and the running recording.
 */
export function FrameCompanions({ tabsShown = false }: { tabsShown?: boolean }) {
  // A user in the store without `authed` counts as nobody. With undefined, `FloatingNotices`
  // leaves out the notices that need an account.
  const userId = useAuthStore(({ authed, user }) => (authed && user ? user.id : undefined));
  const { path, tabletOrWider, isChat } = useFramedPage();
  const scope = useCommandScope();
  useFrameServices(userId);
  useUnsavedWords(userId);

  // The id is also the key of the watchers, so a change of account remounts them and no local
  // state passes from one user to the next.
  return (
    <>
      <MomentActivityWatchers key={userId} />
      <FloatingNotices userId={userId} />
      <RecordingAnnouncer />
      <VoiceprintEnrollmentSheet />
      <TabHints />
      {!isConferenceBroadcastRoute(path) && (
        <RecordingDock
          // Remount the dock when a phone's chat opens or closes, so that the dock returns to its default position.
          key={String(isChat && !tabletOrWider)}
          liftedForTabs={tabsShown}
          liftedForComposer={isChat}
          onRecordPage={path === appRoutes.record}
          mobile={!tabletOrWider}
          onOpen={() => returnToRecording.run(scope)}
        />
      )}
    </>
  );
}
