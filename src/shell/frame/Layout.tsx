/*
 * Chooses the frame from the layout mode: a defined mode gives the workspace, undefined the
 * classic frame. The choice travels down in two ways, as `FrameContext` and as `active` in the
 * shell layout store, which other parts of the frame read. The recorder messages and the recording
 * title are hooked up above both frames, so they keep running when the mode changes.
 */
import { useLayoutEffect } from 'react';
import { useRecorderMessages } from '#features/recording/useRecorderMessages.ts';
import { useRecordingTitle } from '#features/recording/useRecordingTitle.ts';
import { FrameContext } from '#ui/page/frameContext.ts';
import { SkinSlot } from '#ui/slots/SkinSlot.tsx';
import { CommandScopeProvider } from '../commands/CommandScopeProvider.tsx';
import { useLayoutMode } from '../layout/layoutMode.ts';
import { openInShellReview, useShellLayoutStore } from '../layout/shellLayoutStore.ts';
import { AccountDrawerTrigger } from './AccountDrawerTrigger.tsx';
import { ClassicFrame } from './lazyParts.ts';
import { useHasRecoveryCard } from './useHasRecoveryCard.ts';
import { WorkspaceFrame } from './WorkspaceFrame.tsx';

/**
 * This value and the classic one are constants of the module, so a render of `Layout` alone
 * doesn't update the readers of the context.
 */
const inWorkspace = {
  framed: true,
  inWorkspace: true,
  openMomentBeside(momentId: number, title: string) {
    openInShellReview({ kind: 'moment', momentId, title });
  },
  searchEverything: (words: string) => useShellLayoutStore.getState().setPaletteOpen(true, words),
};
const inClassicFrame = { framed: true, inWorkspace: false, AccountButton: AccountDrawerTrigger };

/** Shows the pages of a signed-in user in the frame for this device. */
export default function Layout() {
  const mode = useLayoutMode();
  useRecorderMessages(useHasRecoveryCard());
  useRecordingTitle();
  // Set this before the first paint. Otherwise, a narrow screen would show the open sidebar for a moment.
  useLayoutEffect(() => {
    const { setActive } = useShellLayoutStore.getState();
    // For example, `wide` gives (true, false), another defined mode (true, true), and undefined
    // (false, true).
    setActive(mode !== undefined, mode !== 'wide');
    // Runs on unmount and also before each change of mode, so `active` can't stay true after the
    // frame is gone.
    return () => setActive(false);
  }, [mode]);
  return (
    <FrameContext value={mode ? inWorkspace : inClassicFrame}>
      <SkinSlot name="chrome.ambience" />
      <CommandScopeProvider>
        {mode ? <WorkspaceFrame mode={mode} /> : <ClassicFrame />}
      </CommandScopeProvider>
    </FrameContext>
  );
}
