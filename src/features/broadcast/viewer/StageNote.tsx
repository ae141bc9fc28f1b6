import type { ReactNode } from 'react';

/** Shows the status of the broadcast over the picture, or in its place. */
export const StageNote = ({ children }: { children: ReactNode }) => (
  <output className="absolute inset-0 flex flex-col items-center justify-center gap-3 p-4 text-center text-sm in-data-active:bg-black/60">
    {children}
  </output>
);
