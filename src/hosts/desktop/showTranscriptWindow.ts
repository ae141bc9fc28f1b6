let show: (() => Promise<boolean>) | undefined;

/** Sets the function that opens the floating transcript. Undefined while there is no transcript to show. */
export function provideTranscriptWindow(opening?: () => Promise<boolean>): void {
  show = opening;
}

/** Opens the floating transcript because the user has asked for it. Returns whether it has opened. */
export const showDesktopTranscriptWindow = async (): Promise<boolean> => (await show?.()) ?? false;
