import { useState } from 'react';
import { useLocation, useNavigate } from 'react-router';
import { onboardingScreens } from '#features/onboarding/screens.ts';

/** Which screen shows. It stands in the address, so that the browser leads back through them. */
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
