/*
 * Keeps a GrowthHome in React state and answers the actions of the page with timers instead of
 * requests. A check-in or a claim goes through simulate, which names the running action at once,
 * and later applies the change, clears the name and shows a toast. A refresh only switches its
 * flag on and off and leaves the data as it is.
 */
import { useEffect, useRef, useState } from 'react';
import { checkInAction, type GrowthActionToken } from '#features/growth/growthAction.ts';
import type { GrowthHome } from '#features/growth/home.ts';
import { useTranslation } from '#i18n/texts.ts';
import { useToast } from '#ui/toast/useToast.ts';

/** The simulated response time of the service. */
const answerTimeMs = 320;

interface SampleGrowth {
  build: () => GrowthHome;
  checkIn: (home: GrowthHome) => GrowthHome;
  /** The XP for a check-in. */
  xp: number;
}

/**
 * Other claims stay the same objects. An unknown claimId changes no claim.
 */
const withClaimed = (home: GrowthHome, claimId: string): GrowthHome => ({
  ...home,
  rewards: home.rewards.map((claim) =>
    claim.reward_claim_id === claimId
      ? { ...claim, status: 'granted', granted_at: new Date().toISOString() }
      : claim,
  ),
});

/** Simulates the service for the growth demos. All changes are lost when the page is closed. */
export function useSampleGrowth({ build, checkIn, xp }: SampleGrowth) {
  const { t } = useTranslation();
  const showToast = useToast();
  // The function itself is passed, so React calls build for the initial state and not again on
  // every render.
  const [home, setHome] = useState(build);
  const [refreshing, setRefreshing] = useState(false);
  const [action, setAction] = useState<GrowthActionToken>();
  // Ids of timers that have run stay in the list, which is harmless because clearTimeout ignores
  // them.
  const timers = useRef<ReturnType<typeof setTimeout>[]>([]);
  // Stops pending answers on unmount, so no toast appears after the user has left the page.
  useEffect(() => () => timers.current.forEach(clearTimeout), []);
  const later = (work: () => void) => void timers.current.push(setTimeout(work, answerTimeMs));

  function simulate(
    name: string,
    change: (home: GrowthHome) => GrowthHome,
    successMessage: string,
  ) {
    setAction(name);
    // The change is passed to setHome as a function, so it works on the home at the time of the
    // answer, not at the time of the click.
    later(() => {
      setHome(change);
      setAction(undefined);
      showToast(successMessage, 'success');
    });
  }

  return {
    home,
    error: '',
    refreshing,
    action,
    onRefresh() {
      setRefreshing(true);
      later(() => setRefreshing(false));
    },
    // Builds the home anew without a delay, which discards earlier check-ins and claims.
    onRetry: () => setHome(build()),
    onCheckIn: () => simulate(checkInAction, checkIn, t('growth.checkInToast', { xp })),
    onClaim: (claimId: string) =>
      simulate(claimId, (now) => withClaimed(now, claimId), t('growth.claimToast')),
  };
}
