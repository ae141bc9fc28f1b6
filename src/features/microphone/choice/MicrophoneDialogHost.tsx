import { type ReactElement, useState } from 'react';
import { lazyPart } from '#ui/page/lazyPart.tsx';
import { useMicrophoneSelectionStore } from '../devices/selection.ts';

const MicrophoneDialog = lazyPart(
  'microphone-dialog',
  async () => (await import('./MicrophoneDialog.tsx')).MicrophoneDialog,
);

/** Stands in the root: loads the microphone's dialogs when one is first asked for, and keeps them. */
export function MicrophoneDialogHost(): ReactElement | null {
  const asked = useMicrophoneSelectionStore(({ prompt, settingsOpen }) => !!prompt || settingsOpen);
  const [wasAsked, setWasAsked] = useState(false);
  if (asked && !wasAsked) setWasAsked(true);
  return wasAsked ? <MicrophoneDialog /> : null;
}
