import type { ReactNode } from 'react';
import { useOnboardingCopy } from './useOnboardingCopy.ts';

/** Says what a voiceprint is good for, above what records it. */
export function OnboardingVoiceIntro({ children }: { children: ReactNode }) {
  const { voiceLead } = useOnboardingCopy();
  return (
    <>
      <p className="text-base text-pretty text-muted">{voiceLead}</p>
      {children}
    </>
  );
}
