import { useShellLayoutStore } from '../layout/shellLayoutStore.ts';

/** Closes the pane where it lies over the page, so that the user sees the page that opens. */
export function uncoverPage(): void {
  const { tablet, setReviewOpen } = useShellLayoutStore.getState();
  if (tablet) setReviewOpen(false);
}
