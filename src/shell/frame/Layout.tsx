import { useLayoutEffect } from 'react';
import { SkinSlot } from '#ui/slots/SkinSlot.tsx';
import { useLayoutMode } from '../layout/layoutMode.ts';
import { useShellLayoutStore } from '../layout/shellLayoutStore.ts';
import { ClassicFrame } from './lazyParts.ts';
import { WorkspaceFrame } from './WorkspaceFrame.tsx';

/** The frame around the pages of a signed-in user. */
export default function Layout() {
  const mode = useLayoutMode();
  // Before the first paint, or a narrow frame would flash its open sidebar.
  useLayoutEffect(() => {
    const { setActive } = useShellLayoutStore.getState();
    setActive(mode !== undefined, mode !== 'wide');
    return () => setActive(false);
  }, [mode]);
  return (
    <>
      <SkinSlot name="chrome.ambience" />
      {mode ? <WorkspaceFrame mode={mode} /> : <ClassicFrame />}
    </>
  );
}
