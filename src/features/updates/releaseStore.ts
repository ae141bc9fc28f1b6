/*
 * Holds the release that the update prompt shows, and decides when to look for one and whether the
 * user sees it. A check takes its result from the shared release check and offers an available
 * release to `announce`, which holds back dismissed versions. Dismissing records the version in
 * the store and under a storage key, and the next check reads both. Automatic checks take the same
 * path, but first look at the time and outcome of the last check.
 */
import { create } from 'zustand';
import { storedText } from '#base/stored.ts';
import { type AppRelease, checkLatestReleaseOnce, type ReleaseCheckResult } from './releases.ts';

const hour = 3_600_000;
const minute = 60_000;

interface ReleaseUpdates {
  /** The release that the update prompt shows, or null. */
  release: AppRelease | null;
  checking: boolean;
  /**
   * When the last check ended. While this is null, an automatic check doesn't have to wait.
   */
  checkedAt: number | null;
  checkFailed: boolean;
  /** The version that the user has dismissed last. Needed if the browser blocks local storage. */
  notified: string | null;
  /** With `manual`, the user sees a new release even if they have dismissed it before. */
  check(manual?: boolean): Promise<ReleaseCheckResult>;
  checkAutomatically(): void;
  dismiss(): void;
}

const updateNotifiedKey = ({ downloadOrigin, platform }: AppRelease): string =>
  `vorlane.update_notified.v1:${downloadOrigin}:${platform}`;

export const useReleaseUpdateStore = create<ReleaseUpdates>()((set, get) => {
  function announce(release: AppRelease, manual: boolean): void {
    const notifiedVersions = [get().notified, storedText(updateNotifiedKey(release)).read()];
    const isKnown = notifiedVersions.includes(release.version);
    if (!isKnown || manual) set({ release });
  }

  return {
    release: null,
    checking: false,
    checkedAt: null,
    checkFailed: false,
    notified: null,

    async check(manual = false) {
      set({ checking: true });
      const result = await checkLatestReleaseOnce();
      if (result.status === 'available') announce(result.release, manual);
      else if (result.status !== 'error') set({ release: null });
      set({ checking: false, checkedAt: Date.now(), checkFailed: result.status === 'error' });
      return result;
    },

    checkAutomatically() {
      const { checking, checkedAt, checkFailed, check } = get();
      const pause = checkFailed ? minute : hour;
      if (checking || (checkedAt !== null && Date.now() - checkedAt < pause)) return;
      void check();
    },

    dismiss() {
      const { release } = get();
      if (!release) return;
      storedText(updateNotifiedKey(release)).write(release.version);
      set({ release: null, notified: release.version });
    },
  };
});
