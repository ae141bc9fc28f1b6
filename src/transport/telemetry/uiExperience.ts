import { randomUuid } from '#base/random.ts';

/** What the user sees: the version of the interface, and its theme. */
export interface UiExperience {
  uiVersion: number;
  themeId: string;
}

export const uiExperienceRepeatWindow = 300_000;
export const uiExperienceRetryWindow = 60_000;

/** Whether `earlier` is less than `length` before `now`. False if the clock was set back. */
export const withinWindow = (now: number, earlier: number, length: number): boolean =>
  now >= earlier && now - earlier < length;

/**
 * Reads the interface's version and theme from the attributes of the root element. Returns undefined as long as these are
 * missing, and for an invalid theme.
 */
export function readUiExperienceAttributes({
  uiVersion,
  ui2Theme: themeId = '',
}: DOMStringMap): UiExperience | undefined {
  if (uiVersion !== '2' || !/^[a-z0-9][a-z0-9._-]{0,63}$/.test(themeId)) return undefined;
  return { uiVersion: 2, themeId };
}

/** A report that hasn't been sent yet. Its id and time stay the same for every attempt. */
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

/**
 * Creates a filter that reports the same theme only once in five minutes, and retries a failed report after a minute.
 */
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
      // The report stays pending, and a later call of `observe` sends it again.
    } finally {
      current.isUnderWay = false;
    }
  }

  const isReported = (look: string, now: number): boolean =>
    reported?.look === look && withinWindow(now, reported.at, uiExperienceRepeatWindow);

  /** Whether a report is about another theme, or seems to come from the future because the clock was set back. */
  const isOutdated = ({ report }: Pending, look: string, now: number): boolean =>
    lookOf(report) !== look || report.occurredAt > now;

  const mayTry = ({ triedAt, isUnderWay }: Pending, now: number): boolean =>
    !isUnderWay && (triedAt === undefined || !withinWindow(now, triedAt, uiExperienceRetryWindow));

  return {
    reset,
    /** Makes the next call of `observe` send a report, even if the theme hasn't changed. */
    forgetReported: () => reset(account),
    observe(observedAccount: string, experience: UiExperience): void {
      if (observedAccount !== account) reset(observedAccount);
      const now = clock();
      const look = lookOf(experience);
      if (!pending && isReported(look, now)) return;
      if (!pending || isOutdated(pending, look, now)) {
        const event = { account: observedAccount, eventId: randomUuid(), occurredAt: now };
        pending = { report: { ...experience, ...event }, isUnderWay: false };
      }
      if (mayTry(pending, now)) void attempt(pending, now);
    },
  };
}
