let show: (() => Promise<boolean>) | undefined;

/** Whoever has a transcript to show says here how the window opens; without one it no longer does. */
export function provideTranscriptWindow(opening?: () => Promise<boolean>): void {
  show = opening;
}

/** Opens the floating transcript because the user asks for it. False when it does not open. */
export const showDesktopTranscriptWindow = async (): Promise<boolean> => (await show?.()) ?? false;
