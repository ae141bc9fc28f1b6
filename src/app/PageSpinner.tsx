import { Spinner } from '#ui/base/Spinner.tsx';

/** Holds the place of a page that is loading. */
export const PageSpinner = () => (
  <div className="grid h-full min-h-dvh place-items-center text-muted">
    <Spinner size={32} />
  </div>
);
