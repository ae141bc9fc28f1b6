import { useState } from 'react';
import { useLocation, useNavigate } from 'react-router';
import { onboardingScreens } from '#features/onboarding/screens.ts';

/**
 * Returns the current screen of the onboarding. The URL contains the screen, so that the browser's back button returns
 * to the previous screen.
 */
export function useDemoScreen() {
  const { hash, search } = useLocation();
  const navigate = useNavigate();
  const screen = Math.max(
    0,
    onboardingScreens.findIndex((key) => `#${key}` === hash),
  );
  const [furthest, setFurthest] = useState(screen);
  if (screen > furthest) setFurthest(screen);
  return {
    screen,
    furthest: Math.max(screen, furthest),
    show: (next: number) => void navigate({ search, hash: `#${onboardingScreens[next]}` }),
  };
}
