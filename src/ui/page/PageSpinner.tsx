import { Spinner } from '#ui/base/Spinner.tsx';

/** Holds the place of a page that is loading. What is there at once needs no spinner before it. */
export const PageSpinner = () => (
  <div className="grid h-full min-h-dvh place-items-center [.vl-main_&]:min-h-[70dvh] text-muted transition-opacity delay-150 starting:opacity-0">
    <Spinner size={32} />
  </div>
);
