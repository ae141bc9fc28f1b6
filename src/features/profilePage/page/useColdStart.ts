import { useState } from 'react';
import { useProfileStore } from '#features/profile/profileStore.ts';

/** Whether the questions of the persona are shown. They open by themselves until they are answered. */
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
