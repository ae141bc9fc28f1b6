import type { ReactNode } from 'react';
import { useOnboardingCopy } from './useOnboardingCopy.ts';

/** Explains the purpose of a voiceprint, above the recorder. */
export function OnboardingVoiceIntro({ children }: { children: ReactNode }) {
  const { voiceLead } = useOnboardingCopy();
  return (
    <>
      <p className="text-base text-pretty text-muted">{voiceLead}</p>
      {children}
    </>
  );
}
