/*
 * Mounts the microphone dialogs lazily: a store flag decides when their chunk is fetched, and a
 * local latch keeps them mounted afterwards.
 */
import { lazy, type ReactElement, Suspense, useState } from 'react';
import { loadWithChunkReload } from '#app/chunkReload.ts';
import { useMicrophoneSelectionStore } from '#shell/hosts/microphone/selection.ts';
import './connectMicrophoneEngine.ts';

const MicrophoneDialog = lazy(async () => {
  const load = () => import('#recording/controls/MicrophoneSelector.tsx');
  return { default: (await loadWithChunkReload('microphone-dialog', load)).MicrophoneDialog };
});

/** Stands in the root: loads the microphone's dialogs when one is first asked for, and keeps them. */
export function MicrophoneDialogHost(): ReactElement | null {
  const asked = useMicrophoneSelectionStore(({ prompt, settingsOpen }) => !!prompt || settingsOpen);
  const [wasAsked, setWasAsked] = useState(false);
  // Set during the render, so React renders again at once; the check on wasAsked keeps this from
  // looping.
  if (asked && !wasAsked) setWasAsked(true);
  if (!wasAsked) return null;
  return (
    <Suspense fallback={null}>
      <MicrophoneDialog />
    </Suspense>
  );
}
