import { useState } from 'react';
import { useProfileStore } from '#features/profile/profileStore.ts';

/**
 * Returns whether the questionnaire for the persona is open, and a function that opens or closes it. It opens
 * automatically if the user hasn't completed it.
 */
export function useColdStart(): [isOpen: boolean, setOpen: (open: boolean) => void] {
  const status = useProfileStore((store) => store.onboarding?.status);
  const isUnfinished = status !== undefined && status !== 'completed';
  const [isOpen, setOpen] = useState(false);
  const [wasUnfinished, setWasUnfinished] = useState(false);
  if (isUnfinished !== wasUnfinished) {
    setWasUnfinished(isUnfinished);
    if (isUnfinished) setOpen(true);
  }
  return [isOpen, setOpen];
}
