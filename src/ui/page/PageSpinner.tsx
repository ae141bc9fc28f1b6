import type { ReactNode } from 'react';
import { Spinner } from '#ui/base/Spinner.tsx';

/** Holds the place of a page that is loading. What is there at once needs no spinner before it. */
export const PageSpinner = ({ children }: { children?: ReactNode }) => (
  <div className="grid h-full min-h-dvh place-items-center [.vl-main_&]:min-h-[70dvh] text-muted transition-opacity delay-150 starting:opacity-0">
    <div className="grid justify-items-center gap-4 px-6 text-center text-sm">
      <Spinner size={32} />
      {children}
    </div>
  </div>
);
