import { useEffect, useRef } from 'react';

export interface StartupIntroProps {
  onFinished?: () => void;
  /** Shown alone on the start-up screen. */
  standalone?: boolean;
  /** Whether the caller is ready to continue. */
  ready?: boolean;
}

/** The place of a brand intro. None plays: it draws nothing and reports at once that it has finished. */
export function StartupIntro({ onFinished }: StartupIntroProps) {
  const finished = useRef(false);
  useEffect(() => {
    if (finished.current) return;
    finished.current = true;
    onFinished?.();
  }, [onFinished]);
  return null;
}
