import type { ReactNode } from 'react';
import { Spinner } from '#ui/base/Spinner.tsx';

/** Shown while a page is loading. The spinner appears with a delay, so that a page that loads fast shows no spinner. */
export const PageSpinner = ({ children }: { children?: ReactNode }) => (
  <div className="grid h-full min-h-dvh place-items-center [.vl-main_&]:min-h-[70dvh] text-muted transition-opacity delay-150 starting:opacity-0">
    <div className="grid justify-items-center gap-4 px-6 text-center text-sm">
      <Spinner size={32} />
      {children}
    </div>
  </div>
);
