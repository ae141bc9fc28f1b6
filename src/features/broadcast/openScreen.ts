import { stopStreamTracks } from '#features/microphone/devices/devices.ts';

/** What the types of the browser do not know yet. */
type ScreenOptions = Omit<DisplayMediaStreamOptions, 'audio' | 'video'> & {
  audio: true;
  selfBrowserSurface: 'exclude';
  surfaceSwitching: 'include';
  systemAudio: 'include';
};

/** The organizer chooses what the audience sees of their screen, with its sound; the page itself would show no end. */
export const screenOptions: ScreenOptions = {
  audio: true,
  selfBrowserSurface: 'exclude',
  surfaceSwitching: 'include',
  systemAudio: 'include',
};

/**
 * The organizer has chosen it already: whoever asks for a screen meanwhile gets this one, and closes it. Media clients open
 * their screens themselves, and take none from others.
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
