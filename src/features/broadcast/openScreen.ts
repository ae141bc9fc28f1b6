import { stopStreamTracks } from '#features/microphone/devices/devices.ts';

/** Options of `getDisplayMedia`, including some that TypeScript's types lack. */
type ScreenOptions = Omit<DisplayMediaStreamOptions, 'audio' | 'video'> & {
  audio: true;
  selfBrowserSurface: 'exclude';
  surfaceSwitching: 'include';
  systemAudio: 'include';
};

/**
 * Options for sharing a screen with its sound. The page itself can't be chosen, because it would show itself endlessly.
 */
export const screenOptions: ScreenOptions = {
  audio: true,
  selfBrowserSurface: 'exclude',
  surfaceSwitching: 'include',
  systemAudio: 'include',
};

/**
 * While `open` runs, `getDisplayMedia` returns the given screen, so that the browser doesn't ask the organizer again.
 */
export async function shareAgain(screen: MediaStream, open: () => Promise<unknown>): Promise<void> {
  const { mediaDevices } = navigator;
  const { getDisplayMedia } = mediaDevices;
  let isTaken = false;
  mediaDevices.getDisplayMedia = async () => {
    isTaken = true;
    return screen;
  };
  try {
    await open();
  } finally {
    mediaDevices.getDisplayMedia = getDisplayMedia;
    if (!isTaken) stopStreamTracks(screen);
  }
}

export const canShareScreen = (): boolean =>
  typeof navigator.mediaDevices?.getDisplayMedia === 'function';
