import { randomUuid } from '#base/random.ts';

/** The look that a user sees: the generation of the interface, and its theme. */
export interface UiExperience {
  uiVersion: number;
  themeId: string;
}

export const uiExperienceRepeatWindow = 300_000;
export const uiExperienceRetryWindow = 60_000;

/** Whether an earlier moment lies less than `length` ago. A clock that went backwards is never within. */
export const withinWindow = (now: number, earlier: number, length: number): boolean =>
  now >= earlier && now - earlier < length;

/** Reads the look from the marks on the root element; nothing for the first generation or an odd theme. */
export function readUiExperienceAttributes({
  uiVersion,
  ui2Theme: themeId = '',
}: DOMStringMap): UiExperience | undefined {
  if (uiVersion !== '2' || !/^[a-z0-9][a-z0-9._-]{0,63}$/.test(themeId)) return undefined;
  return { uiVersion: 2, themeId };
}

/** A report that is still to be made. It keeps its id and time, however often it is tried. */
export interface UiExperienceReport extends UiExperience {
  account: string;
  eventId: string;
  occurredAt: number;
}

interface Pending {
  report: UiExperienceReport;
  triedAt?: number;
  isUnderWay: boolean;
}

/** Lets a look be reported once in a while, and a failed report be tried again a little later. */
export function createUiExperienceDeduper(
  send: (report: UiExperienceReport) => Promise<unknown>,
  clock: () => number = Date.now,
) {
  let account: string | undefined;
  let reported: { look: string; at: number } | undefined;
  let pending: Pending | undefined;

  const lookOf = ({ uiVersion, themeId }: UiExperience) => `${uiVersion}:${themeId}`;

  function reset(nextAccount?: string): void {
    account = nextAccount;
    reported = undefined;
    pending = undefined;
  }

  async function attempt(current: Pending, now: number): Promise<void> {
    current.triedAt = now;
    current.isUnderWay = true;
    try {
      await send(current.report);
      if (pending !== current) return;
      reported = { look: lookOf(current.report), at: now };
      pending = undefined;
    } catch {
      // It stays pending for a later look at it.
    } finally {
      current.isUnderWay = false;
    }
  }

  return {
    reset,
    /** Forgets what was reported, so that the next look of the same account is reported anew. */
    suspend: () => reset(account),
    observe(observedAccount: string, experience: UiExperience): void {
      if (observedAccount !== account) reset(observedAccount);
      const now = clock();
      const look = lookOf(experience);
      if (
        !pending &&
        reported?.look === look &&
        withinWindow(now, reported.at, uiExperienceRepeatWindow)
      )
        return;
      if (!pending || lookOf(pending.report) !== look || pending.report.occurredAt > now) {
        const event = { account: observedAccount, eventId: randomUuid(), occurredAt: now };
        pending = { report: { ...experience, ...event }, isUnderWay: false };
      }
      const { triedAt, isUnderWay } = pending;
      if (isUnderWay) return;
      if (triedAt !== undefined && withinWindow(now, triedAt, uiExperienceRetryWindow)) return;
      void attempt(pending, now);
    },
  };
}
