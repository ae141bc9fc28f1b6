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

export const canShareScreen = (): boolean =>
  typeof navigator.mediaDevices?.getDisplayMedia === 'function';
