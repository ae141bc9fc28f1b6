import { createListeners } from './listeners.ts';

/** The reasons for a delayed reload that the page shows to the user. */
type HoldReason = 'recording';

interface Hold {
  /** Whether a reload would lose something now. */
  isNeeded(): boolean;
  untilFree(): Promise<void>;
  reason?: HoldReason;
}

const holds = new Set<Hold>();

/**
 * Delays the automatic reload after a new deployment while it would lose something, such as a recording. Returns a
 * function that removes the hold.
 */
export function holdReloads(hold: Hold): () => void {
  holds.add(hold);
  return () => void holds.delete(hold);
}

/** Whether a reload would have to wait for the end of a recording. */
export const isHeldByRecording = (): boolean =>
  [...holds].some((hold) => hold.reason === 'recording' && hold.isNeeded());

let waitReason: HoldReason | undefined;
const waitListeners = createListeners();

/** Why a pending reload is delayed. */
export const reloadWait = { reason: () => waitReason, follow: waitListeners.add };

function setWaitReason(reason?: HoldReason): void {
  waitReason = reason;
  waitListeners.tell();
}

/**
 * Waits until no hold delays the reload. All holds are checked again after each wait, because another hold may have
 * become necessary.
 */
export async function untilReloadAllowed(): Promise<void> {
  // The hold that has just allowed the reload. It may still be needed, such as when the user agrees to lose typed text.
  let allowingHold: Hold | undefined;
  const nextHold = () => [...holds].find((hold) => hold !== allowingHold && hold.isNeeded());
  for (let hold = nextHold(); hold; hold = nextHold()) {
    allowingHold = hold;
    setWaitReason(hold.reason);
    await hold.untilFree();
  }
  setWaitReason();
}
